namespace Vesk.App.Guidance;

// The player strums in a loop; the notes fly to the phone, whose strings light up, or onto the music sheet.
public sealed partial class NewMoviePanel
{
    const int LoopFrames = 140;

    static readonly (int Frame, int Pose)[] Strokes =
    [
        (1, 0), (5, 1), (9, 2), (13, 3), (17, 4), (42, 2), (51, 0), (55, 1), (59, 2), (63, 3), (67, 4),
        (76, 2), (84, 0), (88, 1), (92, 2), (96, 3), (100, 4), (125, 2),
    ];

    static readonly int[] PhoneNoteFrames = [16, 66, 97];
    static readonly int[] SheetNoteFrames = [24, 80, 105];
    static readonly Vector2[] SheetPlaces = [new(779.4f, 192.9f), new(913.5f, 168.7f), new(1087.4f, 172.1f)];
    static readonly Vector2 UkuleleSoundHole = new(-65, -107);

    Image phoneLine => Node.Require<Image>($"Phone/{instrument}/line");

    public void ArmShow(int index)
    {
        var arm = Node[$"People/{instrument}/Arm"];
        foreach (var pose in arm.Children)
            pose.Active = pose == arm[index];
    }

    void RestartPeopleAnim()
    {
        var loop = Node.Sequence()
            .Insert(15 * frame, String1Anim)
            .Insert(34 * frame, String2Anim)
            .Insert(98 * frame, String1Anim)
            .Insert(LoopFrames * frame, RestartPeopleAnim);
        foreach (var (at, pose) in Strokes)
            loop.Insert(at * frame, () => ArmShow(pose));
        foreach (var (index, at) in (needTunerGuide ? SheetNoteFrames : PhoneNoteFrames).Index())
            loop.Insert(at * frame, () => NoteShow(index));
    }

    Image Launch(string group, int index, Vector2 from, Color color)
    {
        var image = Node[group][index].Require<Image>();
        image.Node.AnchoredPosition = from;
        image.Node.Active = true;
        image.Color = color.WithAlpha(0);
        return image;
    }

    void String1Anim()
    {
        var bar = Launch("Phone/Bar", 0, new(326.4f, 70.2f), colorGray);
        Node.Sequence()
            .Insert(0, bar.Node.TweenAnchored(new(-120, 130.6f), 24 * frame))
            .Insert(0, bar.TweenColor(colorGray, 3 * frame))
            .Insert(10 * frame, bar.TweenColor(colorYellow, 3 * frame))
            .Insert(10 * frame, phoneLine.TweenColor(colorYellow, 4 * frame))
            .Insert(20 * frame, bar.TweenColor(colorGray.WithAlpha(0), 3 * frame))
            .Insert(21 * frame, phoneLine.TweenColor(colorGray, 5 * frame));
    }

    void String2Anim()
    {
        var (from, to) = GlobalData.IsUkulele
            ? (new Vector2(274, 8), new Vector2(-102, 57))
            : (new Vector2(275.6f, 27.7f), new Vector2(-96.5f, 76));
        var bar = Launch("Phone/Bar", 1, from, colorGray);
        Node.Sequence()
            .Insert(0, bar.TweenColor(colorGray, 4 * frame))
            .Insert(4 * frame, bar.Node.TweenAnchored(to, 39 * frame))
            .Insert(40 * frame, bar.TweenColor(colorYellow, 2 * frame))
            .Insert(40 * frame, phoneLine.TweenColor(colorYellow, 4 * frame))
            .Insert(45 * frame, bar.TweenColor(colorGray.WithAlpha(0), 10 * frame))
            .Insert(46 * frame, phoneLine.TweenColor(colorGray, 4 * frame));
    }

    void NoteShow(int index)
    {
        if (needTunerGuide)
            NoteShowReady(index);
        else if (index == 1)
            FlyToPhone(1, new(832, 343), grow: 4, start: 1, swell: (At: 10, Scale: 3.5f, Frames: 9), fade: (At: 10, Frames: 9));
        else
            FlyToPhone(0, new(818, 364), grow: 6, start: 4, swell: (At: 16, Scale: 3.6f, Frames: 13), fade: (At: 19, Frames: 10));
    }

    void FlyToPhone(
        int index, Vector2 to, int grow, int start, (int At, float Scale, int Frames) swell, (int At, int Frames) fade)
    {
        var note = Launch("People/Note", index, GlobalData.IsUkulele ? UkuleleSoundHole : new(-34, -170), colorYellow);
        note.Node.SetScale(0);
        Node.Sequence()
            .Insert(0, note.TweenAlpha(1, grow * frame))
            .Insert(0, note.Node.TweenScale(1, grow * frame))
            .Insert(start * frame, note.Node.TweenAnchored(to, 16 * frame))
            .Insert(swell.At * frame, note.Node.TweenScale(swell.Scale, swell.Frames * frame))
            .Insert(fade.At * frame, note.TweenAlpha(0, fade.Frames * frame));
    }

    void NoteShowReady(int index)
    {
        var note = Launch("People/Note", index, GlobalData.IsUkulele ? UkuleleSoundHole : new(-73, -208), colorYellow);
        var written = Node.Require<Image>($"MusicSheet/Note{index + 1}");
        Node.Sequence()
            .Insert(0, note.TweenAlpha(1, 4 * doubleFrame))
            .Insert(2 * doubleFrame, note.Node.TweenAnchored(SheetPlaces[index], 17 * doubleFrame))
            .Insert(14 * doubleFrame, note.TweenAlpha(0, 5 * doubleFrame))
            .Insert(14 * doubleFrame, written.TweenColor(colorYellow, 2 * doubleFrame))
            .Insert(25 * doubleFrame, written.TweenColor(noteColor, 2 * doubleFrame));
    }
}
