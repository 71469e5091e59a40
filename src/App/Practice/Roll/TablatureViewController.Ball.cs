namespace Vesk.App.Practice;

// The ball bounces from note to note on half a sine wave, and the trail shows its way.
public sealed partial class TablatureViewController
{
    const float locusBallMinY = 295;
    const float locusBallMaxY = 377.5f;

    /// <summary>The gap, in sixteenths, at which an arc has its full height.</summary>
    const float multiple = 8;

    static float ArcY(int sixteenths, float heightScale) =>
        locusBallMinY + (locusBallMaxY - locusBallMinY) * Math.Min(multiple, sixteenths) / multiple * heightScale;

    int SixteenthsIn(float gap) => (int)MathF.Round(gap / quarterNoteWidth * 4);

    /// <summary>The start of the next note, or the end of the last one.</summary>
    float TrailEndOf(int noteId) =>
        noteId + 1 < noteStarts.Length ? noteStarts[noteId + 1] : noteStarts[noteId] + WidthOf(musicData.GetNote(noteId));

    /// <summary>A block owns the trail that leaves it, and the first block of a loop also the one that leads to it.</summary>
    void LayTrails(Roll roll)
    {
        var noteId = roll.note.noteId;
        if (noteId > 0 && !IsInLoop(noteStarts[noteId - 1]))
            CreatLocusBall(roll, noteStarts[noteId - 1], noteStarts[noteId], isLast: false);
        CreatLocusBall(roll, noteStarts[noteId], TrailEndOf(noteId), isLast: noteId == noteStarts.Length - 1);
    }

    void CreatLocusBall(Roll owner, float startX, float endX, bool isLast)
    {
        var sixteenths = SixteenthsIn(endX - startX);
        var segments = 2 * sixteenths + 2;
        for (var i = 0; i < (isLast ? segments + 1 : segments); i++)
        {
            var share = (float)i / segments;
            var position = new Vector2(float.Lerp(startX, endX, share), ArcY(sixteenths, float.SinPi(share)));
            if (!IsInLoop(position.X))
                continue;
            var ball = Parts.Take(trailLayer, LocusBall.Template).Require<LocusBall>();
            ball.Init(position, isLanding: i == 0 || i == segments);
            owner.Trail.Add(ball);
        }
    }

    void UpdateNoteBallPosAndShowHarmony()
    {
        var behind = FirstAbove(noteStarts, timeLineToRollPosX) - 1;
        if (noteStarts.Length == 0)
            return;
        var (from, to) = behind < 0 ? (timeLinePosX, noteStarts[0]) : (noteStarts[behind], TrailEndOf(behind));
        var isFlying = rollList.Count > 0 && timeLineToRollPosX >= from && timeLineToRollPosX < to;
        var heightScale = isFlying ? float.SinPi((to - timeLineToRollPosX) / (to - from)) : 0;
        var isPassLastNote = behind == noteStarts.Length - 1 && timeLineToRollPosX > to;
        noteBall.SetPos(new Vector2(0, ArcY(SixteenthsIn(to - from), heightScale)), heightScale, isPassLastNote);
        OfferChords();
    }
}
