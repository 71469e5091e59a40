/*
 * Renders a SoundScore into samples and gives them a fitting end. Render mixes the parts with some
 * spare time for the last notes to die away, then passes the mix to Wrapped if the score has a
 * loop length and to Faded if not. Both fill a new array and leave the mix as it was.
 */
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Mixes a sound and shapes its end: an effect fades into silence, a loop rings on into its own beginning.</summary>
public sealed class SoundRenderer(Synth synth)
{
    const double TailSeconds = 3;
    const double FadeShare = 0.3;

    /// <summary>What lies 42 dB below a sound's peak is over.</summary>
    const float Inaudible = 0.008f;

    public Sound Render(SoundScore score)
    {
        var ticks = Math.Max(score.LoopTicks, score.Parts.SelectMany(part => part.Hits).Max(hit => hit.Start + hit.Length));
        var mix = new Mixer(synth)
            .Mix(score.Parts, score.Tempo, Ticks.ToSeconds(ticks, score.Tempo) + TailSeconds, score.Loudness);
        return score.LoopTicks > 0
            ? Wrapped(mix, Mixer.Frames(Ticks.ToSeconds(score.LoopTicks, score.Tempo)))
            : Faded(mix, score.Seconds > 0 ? Mixer.Frames(score.Seconds) : mix.Frames);
    }

    static Sound Wrapped(Sound sound, int frames)
    {
        // The loop keeps its exact length, and what sounds beyond it is added to the beginning,
        // several times round if need be.
        var samples = new float[frames * sound.Channels];
        for (var index = 0; index < sound.Samples.Length; index++)
            samples[index % samples.Length] += sound.Samples[index];
        return sound with { Samples = samples };
    }

    static Sound Faded(Sound sound, int mostFrames)
    {
        var floor = sound.Samples.Max(Math.Abs) * Inaudible;
        var frames = Math.Min(mostFrames,
            Array.FindLastIndex(sound.Samples, sample => Math.Abs(sample) > floor) / sound.Channels + 1);
        var samples = sound.Samples[..(frames * sound.Channels)];
        // Index 0 is the last sample and gets the factor 0; halfway into the fade it is 0.5.
        var fade = (int)(samples.Length * FadeShare);
        for (var index = 0; index < fade; index++)
            samples[^(index + 1)] *= 0.5f - 0.5f * MathF.Cos(MathF.PI * index / fade);
        return sound with { Samples = samples };
    }
}
