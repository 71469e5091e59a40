/*
 * Counts seconds from its own creation on the stopwatch, which ignores changes of the system's
 * date.
 */
using System.Diagnostics;

namespace Vesk.Hearing;

/// <summary>Real time, for real devices.</summary>
public sealed class SystemAudioClock : IAudioClock
{
    readonly long start = Stopwatch.GetTimestamp();

    public double Seconds => Stopwatch.GetElapsedTime(start).TotalSeconds;
}
