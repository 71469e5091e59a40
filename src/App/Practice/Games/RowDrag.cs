namespace Vesk.App.Practice;

/// <summary>A sounding tile of a row of chords, or one of the choices that are dragged into its gaps.</summary>
public abstract class RowDrag : Drag
{
    /// <summary>For a gap: the outline that marks its place.</summary>
    public Node? slot;

    public string Label => childText!.Value;

    /// <summary>For a gap: the choice that was dropped into it.</summary>
    public RowDrag? HeldChoice { get; private set; }

    protected RowGamePanel Game => Node.GetAbove<RowGamePanel>()!;

    protected virtual bool CanBeDragged => isCanMove && !Game.IsAnswered;

    public void Show(AudioClip? clip, string label)
    {
        audioPlay!.SetAudioClip(clip);
        childText!.Value = label;
        SetActive(clip is not null);
        slot?.Active = clip is null;
    }

    public void Hold(RowDrag choice)
    {
        HeldChoice = choice;
        Show(choice.audioPlay!.GetAudioClip(), choice.Label);
        choice.SetActive(false);
    }

    public void Empty()
    {
        HeldChoice = null;
        Show(null, "");
        ResetAchoredPosition();
    }

    public void Tint(Color frame, Color mark)
    {
        Node[1].Require<Image>().Color = frame;
        Node[1][0].Require<Image>().Color = mark;
    }

    public void GlideHomeFrom(Vector2 worldPosition)
    {
        Node.Position = worldPosition;
        isEndDrag = true;
        SetActive(true);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (!CanBeDragged)
            return;
        parentRTF.MoveToFront();
        base.OnDrag(e);
        Highlight(GapInReach());
    }

    public override void OnEndDrag(PointerEvent e)
    {
        if (!CanBeDragged)
            return;
        Highlight(null);
        Drop(GapInReach());
    }

    /// <param name="gap">Null when the piece was let go elsewhere.</param>
    protected virtual void Drop(RowDrag? gap)
    {
        if (gap is not null)
            Game.SetSelectedResultNum(this, gap);
    }

    /// <summary>The nearest gap that this piece touches; of two that are equally near, the later one.</summary>
    RowDrag? GapInReach() =>
        Enumerable.Reverse(Game.Gaps).Where(gap => DistanceTo(gap) <= (gap.Node.Width + Node.Width) / 2).MinBy(DistanceTo);

    float DistanceTo(RowDrag gap) => Vector2.Distance(Node.LocalPosition, parentRTF.ToLocal(gap.slot!.Position));

    void Highlight(RowDrag? target)
    {
        foreach (var gap in Game.Gaps.Where(gap => gap != this))
            gap.Node.Scale = gap.slot!.Scale = gap == target ? imgReduceScale : imgNormalScale;
    }
}

/// <summary>A piece of the game whose gap is in the middle.</summary>
public sealed class SecondGameDrag : RowDrag;

/// <summary>A piece of the game whose gap is at the end.</summary>
public sealed class ThirdGameDrag : RowDrag;
