namespace Vesk.App.Tuner;

/// <summary>Lets its children drift to the left and grow, like waves of sound, and begin again.</summary>
public sealed class MatchViewArcs : Component
{
    const float incremental = 75;
    const float HeightPerWidth = 3.9691358f;

    static readonly Vector2 StartPosition = new(120, 0);
    static readonly Vector2 StartSize = new(65.56f, 260.22f);

    protected override void Update()
    {
        var growth = incremental * Clock.DeltaTime;
        for (var i = 0; i < Node.ChildCount; i++)
        {
            var arc = Node[i];
            arc.AnchoredPosition = new(arc.X - 2 * growth, 0);
            arc.SizeDelta += new Vector2(growth, growth * HeightPerWidth);
            if (arc.X <= -2 * incremental)
            {
                arc.AnchoredPosition = StartPosition;
                arc.SizeDelta = StartSize;
            }
        }
    }
}
