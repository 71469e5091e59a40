using System.Collections;

namespace Vesk.App.Framework;

/// <summary>A row of stars that shows a result, at once or star by star.</summary>
[Scriptable]
public sealed class StarController : VeskElement
{
    public float intervalTime = 0.15f;

    // Found on first use, since a list fills in its cards before it shows them.
    StarItem[] stars => field ??= [.. Node.GetAllBelow<StarItem>().Where(star => IsShownInRow(star.Node))];

    public void SetViewImmediate(int positiveStarCount)
    {
        if (!Accepts(positiveStarCount))
            return;
        foreach (var (index, star) in stars.Index())
            star.SetViewImmediate(index < positiveStarCount);
    }

    public void SetViewWithAnim(float startWaitTime, float endWaitTime, int positiveStarCount, Action? endCallback = null)
    {
        ResetAllStars();
        StartRoutine(LightUp(startWaitTime, endWaitTime, positiveStarCount, endCallback));
    }

    public void ResetAllStars() => SetViewImmediate(0);

    IEnumerator LightUp(float startWaitTime, float endWaitTime, int count, Action? endCallback)
    {
        yield return Wait.Seconds(startWaitTime);
        if (!Accepts(count))
            yield break;
        foreach (var (index, star) in stars.Index())
        {
            star.SetViewWithAnim(index < count);
            yield return Wait.Seconds(intervalTime);
        }
        if (endCallback is null)
            yield break;
        yield return Wait.Seconds(endWaitTime);
        endCallback();
    }

    bool Accepts(int count)
    {
        if (count <= stars.Length + 1)
            return true;
        Logger.Warn("star counts error");
        return false;
    }

    bool IsShownInRow(Node node) => node == Node || (node.Active && IsShownInRow(node.Parent!));
}
