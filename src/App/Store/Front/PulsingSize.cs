namespace Vesk.App.Store;

/// <summary>Lets a picture grow and shrink between two sizes, to draw the eye to a small button.</summary>
public abstract class PulsingSize : Component
{
    const float zoomSpeed = 5;

    Node target = null!;
    Vector2 minSize;
    Vector2 maxSize;
    bool isMinToMax;
    long step;

    protected void Pulse(Node target, Vector2 minSize, Vector2 maxSize)
    {
        this.target = target;
        this.minSize = minSize;
        this.maxSize = maxSize;
    }

    protected override void Update()
    {
        if (step == Clock.SlowStep)
            return;
        step = Clock.SlowStep;
        var goal = isMinToMax ? maxSize : minSize;
        target.Size = Vector2.Lerp(target.Size, goal, zoomSpeed / Clock.SlowStepsPerSecond);
        if (Vector2.Distance(target.Size, goal) < 1)
            isMinToMax = !isMinToMax;
    }
}

/// <summary>The disc behind the button that copies the assistant's id.</summary>
public sealed class CopyEffect : PulsingSize
{
    protected override void OnCreate() => Pulse(Node, new(206.92f), new(267));
}

/// <summary>The ring of a button that leads to details.</summary>
public sealed class DetailEffect : PulsingSize
{
    protected override void OnCreate() => Pulse(Node["Image"], new(78), new(156));
}

/// <summary>The disc behind a mark. It grows as large as its template draws it, and shrinks to the picture before it.</summary>
public sealed class InstrumentDetailEffect : PulsingSize
{
    protected override void OnCreate() => Pulse(Node["detailImage"], Node["CoinImage"].Size, Node["detailImage"].Size);
}
