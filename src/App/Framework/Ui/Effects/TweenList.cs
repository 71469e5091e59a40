namespace Vesk.App.Framework;

/// <summary>Tweens that are stopped together.</summary>
public sealed class TweenList
{
    readonly List<Tween> tweenList = [];

    public void Add(Tween tween) => tweenList.Add(tween);

    /// <summary>Stops each where it stands, without completing it.</summary>
    public void KillAll()
    {
        foreach (var tween in tweenList.ToArray())
            tween.Kill();
    }

    public void Clear()
    {
        KillAll();
        tweenList.Clear();
    }
}
