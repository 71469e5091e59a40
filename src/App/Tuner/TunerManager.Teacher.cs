namespace Vesk.App.Tuner;

// The teacher's button draws attention to itself: a speech bubble bobs while circles ripple.
public sealed partial class TunerManager
{
    internal const float frame = 1 / 30f;
    internal const float TeacherAnimLength = 83 * frame;
    const float RippleScale = 1.805f;

    static readonly Color yellowInitColor = Color.Parse("#F3C6412E");
    static readonly Color yellowColor = Color.Parse("#F3C64133");
    static readonly Color yellowTransparentColor = Color.Parse("#F3C64100");
    static readonly int[] RippleFrames = [21, 37, 51];
    static readonly int[] BobFrames = [21, 31, 41, 51, 61];

    Sequence? teacherSequence;

    public void TeacherAnimStart()
    {
        var (root, up, down) = TunerPanel.needProgressGuide
            ? (Node["ShowTeacher/Anim_Blue"], new Vector2(-3.7f, -201.1f), new Vector2(-3.7f, -191.1f))
            : (Node["ShowTeacher/Anim"], new Vector2(3.6f, 176.5f), new Vector2(3.6f, 166.3f));
        var dialog = root.Require<CanvasGroup>("Dialog");
        root.Active = true;
        dialog.Alpha = 0;

        teacherSequence?.Kill();
        teacherSequence = Node.Sequence()
            .Insert(14 * frame, dialog.TweenAlpha(1, 6 * frame))
            .Insert(73 * frame, dialog.TweenAlpha(0, 5 * frame))
            .Insert(TeacherAnimLength, () => root.Active = false);
        foreach (var (index, start) in BobFrames.Index())
            teacherSequence.Insert(start * frame, dialog.Node.TweenAnchored(index % 2 == 0 ? down : up, 10 * frame));
        foreach (var (index, start) in RippleFrames.Index())
            CircleAnim(teacherSequence, start * frame, root.Require<Image>($"Circle/{index}"));
    }

    static void CircleAnim(Sequence sequence, float time, Image circle)
    {
        circle.Color = yellowInitColor;
        circle.Node.SetScale(1);
        sequence
            .Insert(time, circle.Node.TweenScale(RippleScale, 33 * frame))
            .Insert(time, circle.TweenColor(yellowColor, 9 * frame))
            .Insert(time + 9 * frame, circle.TweenColor(yellowTransparentColor, 23 * frame));
    }
}
