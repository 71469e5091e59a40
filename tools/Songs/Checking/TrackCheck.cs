/*
 * Measures a decoded track of at least two channels against the length of its score, and yields a
 * message for each bound it breaks. The tests don't depend on each other, so one track can give
 * several.
 */
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Proves that a decoded backing track is as long as its score, starts at once, is level and ends in silence.</summary>
public static class TrackCheck
{
    const double LoudnessTolerance = 1;
    const double HighestPeak = -1;
    const double LargestOffset = 0.02;
    const double Audible = -40;
    const double Inaudible = -60;
    /// <summary>
    /// The frames in a hundredth of a second. Samples of all channels lie in one array, hence the
    /// multiplication by Channels below; the track must have at least this many frames.
    /// </summary>
    const int Edge = Synth.Rate / 100;

    public static IEnumerable<string> Faults(Sound track, double seconds)
    {
        if (track.Frames != Mixer.Frames(seconds))
            yield return $"the track lasts {track.Duration:0.0000} s, the score {seconds:0.0000} s";
        var loudness = Loudness.Of(track.Channel(0), track.Channel(1));
        if (Math.Abs(loudness - Mixer.TrackLoudness) > LoudnessTolerance)
            yield return $"the track's loudness is {loudness:0.0} LUFS";
        var peak = Peak(track.Samples);
        if (peak > HighestPeak)
            yield return $"the track peaks at {peak:0.0} dBFS";
        var offset = track.Samples.Average();
        if (Math.Abs(offset) > LargestOffset)
            yield return $"the track lies {offset:0.000} off zero";
        if (Peak(track.Samples.AsSpan(0, Edge * track.Channels)) < Audible)
            yield return "the track starts with a gap";
        if (Peak(track.Samples.AsSpan(^(Edge * track.Channels)..)) > Inaudible)
            yield return "the track is cut off at its end";
    }

    static double Peak(ReadOnlySpan<float> samples)
    {
        var peak = 0f;
        foreach (var sample in samples)
            peak = Math.Max(peak, Math.Abs(sample));
        // Full scale gives 0 and an amplitude of 0.5 about -6. Pure silence gives minus infinity,
        // which counts as a gap at the start and passes at the end.
        return 20 * Math.Log10(peak);
    }
}
