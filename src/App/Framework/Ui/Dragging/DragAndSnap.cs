using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Pages up and down between set heights, for whatever isn't a <see cref="ScrollView"/>.</summary>
public sealed class DragAndSnap : Component, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    const float MoveThreasHold = 200;
    const float SnapDistance = 4;
    const float SettleRate = 10;

    /// <summary>What is moved; without one, this object.</summary>
    public Node? target;

    public SnapParam[] snaps = [];

    int _currIdx;
    float dragAmt;
    Action<int, string>? _onSnap;

    /// <summary>A height to rest at, and what the callback is told there.</summary>
    public sealed class SnapParam
    {
        public float pos;
        public string callbackargs = "";
    }

    Node Moved => target ?? Node;

    float Height { get => Moved.LocalPosition.Y; set => Moved.LocalPosition = Moved.LocalPosition with { Y = value }; }

    public DragAndSnap SetTartet(Node target)
    {
        this.target = target;
        return this;
    }

    public DragAndSnap SetOnSnap(Action<int, string> callback)
    {
        _onSnap = callback;
        return this;
    }

    public void OnBeginDrag(PointerEvent e)
    {
        dragAmt = 0;
        StopRoutine(nameof(iAutoMove));
    }

    public void OnDrag(PointerEvent e)
    {
        var step = e.WorldDelta.Y;
        if (step < 0 ? _currIdx == 0 : _currIdx == snaps.Length - 1)
            return;
        dragAmt += step;
        Height += step;
    }

    public void OnEndDrag(PointerEvent e) => StartRoutine(iAutoMove(Math.Abs(dragAmt) > MoveThreasHold ? Math.Sign(dragAmt) : 0));

    public void snap(int targetIdx)
    {
        Height = snaps[targetIdx].pos;
        _onSnap?.Invoke(targetIdx, snaps[targetIdx].callbackargs);
        _currIdx = targetIdx;
    }

    protected override void OnStart() => Height = snaps[_currIdx].pos;

    IEnumerator iAutoMove(int deltaIdx)
    {
        var index = _currIdx + deltaIdx;
        while (Math.Abs(Height - snaps[index].pos) > SnapDistance)
        {
            Height = float.Lerp(Height, snaps[index].pos, Clock.DeltaTime * SettleRate);
            yield return null;
        }
        snap(index);
    }
}
