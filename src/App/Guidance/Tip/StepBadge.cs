namespace Vesk.App.Guidance;

/// <summary>The number of a guide's step on its discs, with two turning stars.</summary>
public sealed class StepBadge : Component
{
    const double frame = GuidanceTip.frame;
    const float StarTurnSeconds = 3.1f;

    public CanvasGroup Numbers => Node["Num"].Require<CanvasGroup>();

    public Node[] Stars => [Node["Star1"], Node["Star2"]];

    /// <summary>All that grows and shrinks.</summary>
    public Node[] Parts => [.. Layers, .. Stars];

    static Color themeColor => Color.Rgb(GlobalData.StringInstrument == Instrument.Ukulele ? 0x729D39 : 0x5782BB);

    Node[] Layers => [Node["Circle"], Node["HaloLarge"], Node["HaloSmall"]];

    /// <summary>Beyond the last number, the badge keeps that.</summary>
    public void SetNumber(int number)
    {
        Node.Require<Image>("Circle").Color = Node.Require<Image>("HaloSmall").Color = themeColor;
        if (number <= Numbers.Node.ChildCount)
            Numbers.Node.ActiveOnly($"{number}")!.Require<Image>("NumBackground").Color = themeColor;
    }

    public void Pose(bool isShown)
    {
        Numbers.Alpha = isShown ? 1 : 0;
        foreach (var part in Parts)
        {
            part.Scale = isShown ? Vector2.One : Vector2.Zero;
            part.Rotation = 0;
        }
    }

    /// <summary>The discs grow, and the number appears on them.</summary>
    public Sequence ShowNumber()
    {
        Numbers.Alpha = 0;
        var steps = Node.Sequence().Insert(4 * frame, Numbers.TweenAlpha(1, 2 * frame));
        foreach (var (index, layer) in Layers.Index())
        {
            layer.SetScale(0);
            steps.Insert(2 * index * frame, layer.TweenScale(1, 3 * frame));
        }
        return steps;
    }

    /// <summary>The stars come with the number. The sequence ends when they begin to turn.</summary>
    public Sequence Enter()
    {
        var steps = ShowNumber().Insert(16 * frame, SpinStars);
        foreach (var star in Stars)
        {
            star.Scale = Vector2.Zero;
            star.Rotation = 0;
            steps.Insert(8 * frame, star.TweenScale(1.1f, 0.1));
        }
        return steps;
    }

    public void SpinStars()
    {
        foreach (var star in Stars)
            star.TweenRotation(-360, StarTurnSeconds).Linear().Loop();
    }
}
