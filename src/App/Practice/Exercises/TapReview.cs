using System.Runtime.InteropServices;
using Vesk.Hearing;

namespace Vesk.App.Practice;

/// <summary>
/// Tells a script whether the beats that were missed were tapped after all, but too late or too early, as the engine tells of what it
/// hears. Keys that are clicked are told apart by their number. Times are in seconds.
/// </summary>
[Scriptable]
public sealed class TapReview
{
    const int Drum = 1;

    readonly List<(int Key, double Time)> taps = [];
    readonly MissedNotes missed = new();
    readonly MissedNotes asked = new();

    /// <summary>What is further off belongs to another beat.</summary>
    public double MostOff { get; set; } = MissedNotes.MostOff;

    /// <summary>
    /// Null while nothing was tapped. What the missed beats tell must be true of all that were asked for: plain beats through another
    /// rhythm miss just those between them.
    /// </summary>
    public MissReason? Reason
    {
        get
        {
            if (taps.Count == 0)
                return null;
            var reason = missed.Conclude(areKeys: false, MostOff);
            return asked.Conclude(areKeys: false, MostOff) == reason ? reason : MissReason.Various;
        }
    }

    public void Tap(double time, int key = Drum) => taps.Add((key, time));

    /// <summary>To be called when all is tapped that may have been meant.</summary>
    public void Miss(double time, int key = Drum)
    {
        missed.Add([key], time, CollectionsMarshal.AsSpan(taps));
        Hit(time, key);
    }

    /// <summary>To be called for a beat that was tapped in time.</summary>
    public void Hit(double time, int key = Drum) => asked.Add([key], time, CollectionsMarshal.AsSpan(taps));
}
