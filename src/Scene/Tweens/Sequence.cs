/*
 * Keeps child tweens sorted by start time and moves them itself, since the stage's runner skips a
 * tween whose Sequence is set. The base class turns elapsed time into a time within one pass, and
 * Show hands each child that time less its own start.
 */
namespace Vesk.Scene;

/// <summary>Tweens and calls on one time line, played, looped and killed as one.</summary>
public sealed class Sequence : Tween
{
    readonly List<(double At, Tween Tween)> entries = [];
    double duration;
    double lastAppendedAt;
    double shown;

    internal Sequence(Node owner) : base(owner) { }

    public override double Duration => duration;

    public Sequence Insert(double at, Tween tween)
    {
        tween.Sequence = this;
        // Goes behind entries with the same start, so those run in the order they were added.
        entries.Insert(entries.FindLastIndex(entry => entry.At <= at) + 1, (at, tween));
        // Read only now: a delay or loop set on the tween later does not lengthen the sequence.
        duration = Math.Max(duration, at + tween.TotalDuration);
        return this;
    }

    /// <summary>
    /// An empty sequence lasts 0 seconds, so it completes, and calls, once time reaches it.
    /// </summary>
    public Sequence Insert(double at, Action call) => Insert(at, new Sequence(Owner).OnComplete(call));

    /// <summary>Plays it after all that is there so far.</summary>
    public Sequence Append(Tween tween) => Insert(lastAppendedAt = duration, tween);

    public Sequence Append(Action call) => Insert(lastAppendedAt = duration, call);

    /// <summary>Plays it together with what was appended last.</summary>
    public Sequence Join(Tween tween) => Insert(lastAppendedAt, tween);

    public Sequence AppendInterval(double seconds)
    {
        // A Join after this starts together with the pause, not after it.
        lastAppendedAt = duration;
        duration += seconds;
        return this;
    }

    private protected override void Show(double time)
    {
        if (time < shown)
        {
            // Latest first, so that of tweens sharing a property the earliest writes last.
            for (var i = entries.Count - 1; i >= 0; i--)
                entries[i].Tween.GoBackTo(time - entries[i].At);
        }
        else
        {
            for (var i = 0; i < entries.Count; i++)
                entries[i].Tween.GoTo(time - entries[i].At);
        }
        shown = time;
    }

    private protected override void ShowStart()
    {
        for (var i = entries.Count - 1; i >= 0; i--)
            entries[i].Tween.Reset();
        // Makes the next pass count as forward.
        shown = 0;
    }
}
