using System.Collections;

namespace Vesk.App.Tuner;

// The badge with the step's number and its two stars.
public sealed partial class TunerGuideHint
{
    const float frame = TunerManager.frame;
    const float StarTurnTime = 3.1f;

    static readonly string[] BadgeLayers = ["Circle", "HaloLarge", "HaloSmall"];

    int step;

    static Color themeColor => Color.Rgb(TunerManager.TunesGuitar ? 0x5782BB : 0x729D39);

    Node[] Stars => [numberRect["Star1"], numberRect["Star2"]];

    public void SetNumber(int index)
    {
        step = index;
        var number = numberRect["Num"].ActiveOnly($"{index}")!;
        var (background, digit) = (number.Require<Graphic>("NumBackground"), number.Require<Graphic>("Num"));
        numberRect.Require<Image>("Circle").Color = numberRect.Require<Image>("HaloSmall").Color = themeColor;
        (background.Color, digit.Color) = (themeColor.WithAlpha(0), Color.White.WithAlpha(0));

        var sequence = numberRect.Sequence()
            .Insert(4 * frame, background.TweenAlpha(1, 2 * frame))
            .Insert(4 * frame, digit.TweenAlpha(1, 2 * frame));
        foreach (var (order, name) in BadgeLayers.Index())
        {
            numberRect[name].SetScale(0);
            sequence.Insert(2 * order * frame, numberRect[name].TweenScale(1, 3 * frame));
        }
    }

    // A string that is already in tune ends its step before the overlay is fully in, so this may be the second number.
    IEnumerator ShowFirstNumber()
    {
        numberRect.Active = true;
        SetNumber(step);
        foreach (var star in Stars)
        {
            (star.Rotation, star.Scale) = (0, Vector2.Zero);
            star.TweenScale(1.1f, 0.1).Delay(8 * frame);
        }
        yield return Wait.Seconds(16 * frame);
        foreach (var star in Stars)
            star.TweenRotation(-360, StarTurnTime).Linear().Loop();
    }
}
