using System.Numerics;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Balances parts by their measured loudness and masters them into one stereo track.</summary>
public sealed class Mixer(Synth synth)
{
    public const double TrackLoudness = -18;

    /// <summary>-3.7 dBFS, because MP3 adds up to 2 dB to the peaks.</summary>
    const float Ceiling = 0.65f;
    const double PartLoudness = -24;
    const int FadeFrames = Synth.Rate * 4 / 10;
    public const int RoomSpread = 26;
    const int LimiterBlock = Synth.Rate / 1000;
    const int LimiterReach = 6;

    /// <summary>Told how much of the parts has been played, from 0 to 1.</summary>
    public Action<double>? OnProgress { get; init; }

    public static int Frames(double seconds) => (int)Math.Round(seconds * Synth.Rate);

    public Sound Mix(IEnumerable<Part> parts, double tempo, double seconds, double loudness = TrackLoudness)
    {
        var frames = Frames(seconds);
        float[] left = new float[frames], right = new float[frames], sent = new float[frames];
        var inOrder = parts.OrderBy(part => part.IsLead).ToList();
        foreach (var (index, part) in inOrder.Index())
        {
            OnProgress?.Invoke((double)index / inOrder.Count);
            var samples = synth.Render(part, tempo, frames);
            var reference = part.IsLead ? Math.Max(PartLoudness - 12, Loudness.Of(left, right)) : PartLoudness;
            var gain = Loudness.Gain(reference + part.Level - Loudness.Of(samples));
            var (toRight, toLeft) = MathF.SinCos((part.Pan + 1) * MathF.PI / 4);
            Add(left, samples, gain * toLeft);
            Add(right, samples, gain * toRight);
            Add(sent, samples, gain * part.Reverb * MathF.Sqrt(0.5f));
        }
        Room.AddTo(left, sent, 0);
        Room.AddTo(right, sent, RoomSpread);
        FadeOut(left);
        FadeOut(right);

        // Limiting takes a little loudness away, which the second round gives back.
        for (var round = 0; round < 2; round++)
            Limit(left, right, Loudness.Gain(loudness - Loudness.Of(left, right)));
        return Sound.FromChannels(Synth.Rate, left, right);
    }

    public static void Add(float[] target, float[] source, float gain)
    {
        var frame = 0;
        for (; frame <= target.Length - Vector<float>.Count; frame += Vector<float>.Count)
            (new Vector<float>(target, frame) + new Vector<float>(source, frame) * gain).CopyTo(target, frame);
        for (; frame < target.Length; frame++)
            target[frame] += source[frame] * gain;
    }

    static void FadeOut(float[] samples)
    {
        var length = Math.Min(FadeFrames, samples.Length / 2);
        for (var frame = 0; frame < length; frame++)
            samples[^(frame + 1)] *= 0.5f - 0.5f * MathF.Cos(MathF.PI * frame / length);
    }

    /// <summary>Applies the gain, and dips smoothly below it around each peak that would pass the ceiling.</summary>
    static void Limit(float[] left, float[] right, float gain)
    {
        var allowed = new float[left.Length / LimiterBlock + 2];
        Array.Fill(allowed, gain);
        for (var frame = 0; frame < left.Length; frame++)
        {
            var peak = Math.Max(Math.Abs(left[frame]), Math.Abs(right[frame]));
            if (peak * gain > Ceiling)
                allowed[frame / LimiterBlock] = Math.Min(allowed[frame / LimiterBlock], Ceiling / peak);
        }

        var held = Slide(allowed, LimiterReach, window => window.Min());
        var smooth = Slide(held, LimiterReach - 1, window => window.Average());
        for (var frame = 0; frame < left.Length; frame++)
        {
            var (block, within) = Math.DivRem(frame, LimiterBlock);
            var factor = float.Lerp(smooth[block], smooth[block + 1], (float)within / LimiterBlock);
            left[frame] *= factor;
            right[frame] *= factor;
        }
    }

    static float[] Slide(float[] values, int reach, Func<float[], float> combine) =>
        [.. values.Select((_, index) => combine(values[Math.Max(0, index - reach)..Math.Min(values.Length, index + reach + 1)]))];
}
