namespace Vesk.App.Guidance;

// The badge that counts the tips, and its two stars.
public sealed partial class GuidanceTip
{
    const float StarTurnSeconds = 3.1f;

    public Node numberRect = null!;

    int tempNumberIndex = -1;

    /// <summary>The number that the next tip will bear.</summary>
    public int NumberIndex { get; private set; } = 1;

    static Color themeColor => Color.Rgb(GlobalData.IsUkulele ? 0x729D39 : 0x5782BB);

    CanvasGroup Numbers => numberRect.Find("Num")!.Require<CanvasGroup>();

    Node[] Layers => [numberRect["Circle"], numberRect["HaloLarge"], numberRect["HaloSmall"]];

    Node[] Stars => [numberRect["Star1"], numberRect["Star2"]];

    // Beyond the last number, the badge keeps that.
    void SetNumber()
    {
        numberRect.Require<Image>("Circle").Color = numberRect.Require<Image>("HaloSmall").Color = themeColor;
        if (NumberIndex <= Numbers.Node.ChildCount)
            Numbers.Node.ActiveOnly($"{NumberIndex}")!.Require<Image>("NumBackground").Color = themeColor;
        NumberIndex++;
    }

    // After a pause the band waits for the same note again, which keeps its number.
    void PlayToggleValueChange(ToggleValueChangeMessage message)
    {
        if (!message.isValue)
            tempNumberIndex = Node.Active ? NumberIndex : -1;
        else if (tempNumberIndex > 1)
            NumberIndex = tempNumberIndex - 1;
    }

    void PoseBadge(bool isShown)
    {
        (numberRect.Active, Numbers.Alpha) = (true, isShown ? 1 : 0);
        foreach (var part in Layers.Concat(Stars))
            (part.Scale, part.Rotation) = (isShown ? Vector2.One : Vector2.Zero, 0);
    }

    void ShowNumberSequence()
    {
        var steps = Node.Sequence().Insert(4 * frame, Numbers.TweenAlpha(1, 2 * frame)).Insert(16 * frame, SpinStars);
        foreach (var (index, layer) in Layers.Index())
            steps.Insert(2 * index * frame, layer.TweenScale(1, 3 * frame));
        foreach (var star in Stars)
            steps.Insert(8 * frame, star.TweenScale(1.1f, 0.1));
    }

    void SpinStars()
    {
        foreach (var star in Stars)
            star.TweenRotation(-360, StarTurnSeconds).Linear().Loop();
    }
}
