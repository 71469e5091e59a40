namespace Vesk.Scene;

/// <summary>All tweens of a stage, in the order in which they were made.</summary>
sealed class TweenRunner
{
    readonly List<Tween> tweens = [];

    public IEnumerable<Tween> Unfinished => tweens.Where(tween => !tween.IsDone);

    public void Add(Tween tween) => tweens.Add(tween);

    public void Revive(Tween tween)
    {
        if (!tweens.Contains(tween))
            tweens.Add(tween);
    }

    public void TakeOver(ValueTween successor)
    {
        if (successor.Property is not (var target, var name))
            return;
        foreach (var tween in tweens)
        {
            if (tween != successor && tween is ValueTween { Property: { } other } older
                && other.Target == target && other.Name == name)
            {
                older.Yield(successor);
            }
        }
    }

    public void Run(double seconds)
    {
        for (int i = 0, count = tweens.Count; i < count; i++)
        {
            var tween = tweens[i];
            if (tween.Sequence != null || !tween.IsPlaying)
                continue;
            try
            {
                tween.GoTo(tween.Elapsed + seconds);
            }
            catch (Exception failure)
            {
                tween.Owner.Stage.Report(failure, tween.Owner);
                tween.Kill();
            }
        }
        tweens.RemoveAll(IsOver);
    }

    // The parts of a sequence stay as long as it does: it may come round to them again.
    static bool IsOver(Tween tween) => tween.Sequence is { } sequence ? IsOver(sequence) : tween.IsDone;
}
