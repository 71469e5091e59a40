namespace Vesk.App.Practice;

/// <summary>A piece of the ordering game, where a filled gap can be dragged too: onto the other to swap them, or away.</summary>
public sealed class FourthGameDrag : RowDrag
{
    public bool isChoice;

    public bool isHasAudio => HeldChoice is not null;

    protected override bool CanBeDragged => base.CanBeDragged && (isChoice || isHasAudio);

    public override void OnDrag(PointerEvent e)
    {
        base.OnDrag(e);
        if (CanBeDragged)
            slot?.Active = true;
    }

    protected override void Drop(RowDrag? gap)
    {
        if (HeldChoice is not { } choice)
        {
            base.Drop(gap);
            return;
        }
        var displaced = gap?.HeldChoice;
        Game.TakeBack(this);
        if (gap is null)
            return;
        Game.SetSelectedResultNum(choice, gap);
        if (displaced is not null && gap != this)
            Game.SetSelectedResultNum(displaced, this);
    }
}
