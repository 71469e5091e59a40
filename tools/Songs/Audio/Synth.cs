using System.Collections.Concurrent;
using MeltySynth;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Plays parts with the General MIDI sound font, dry and in mono; threads may share it.</summary>
public sealed class Synth
{
    public const int Rate = Sound.DeviceRate;
    const string FontFile = "/usr/share/sounds/sf2/FluidR3_GM.sf2";
    const int DrumChannel = 9;
    const int ProgramChange = 0xC0;
    const double LongestHeadStart = 0.06;
    const int ShortestNote = Rate / 50;

    readonly Lazy<SoundFont> font = new(() => File.Exists(FontFile)
        ? new SoundFont(FontFile)
        : throw new ContentException($"{FontFile} is missing: install the package fluid-soundfont-gm"));

    readonly ConcurrentDictionary<(int Program, int Key), (double Attack, double Loudness)> measured = new();

    public float[] Render(Part part, double tempo, int frames)
    {
        var samples = Play(part, Events(part, tempo), frames);
        if (part.LowCut is { } hertz)
        {
            CutLows(samples, hertz);
            CutLows(samples, hertz);
        }
        return samples;
    }

    static void CutLows(float[] samples, float hertz)
    {
        var pace = MathF.Tau * hertz / Rate;
        var lows = 0f;
        foreach (ref var sample in samples.AsSpan())
        {
            lows += pace * (sample - lows);
            sample -= lows;
        }
    }

    /// <summary>Slow attacks start early so as not to sound late, and the font's uneven samples are evened out.</summary>
    List<(int Frame, int Key, int Velocity)> Events(Part part, double tempo)
    {
        var usual = part.IsDrums ? 0 : part.Hits.Average(hit => Measure(part.Program, hit.Key).Loudness);
        var chance = new Random(part.Program * 1000 + part.Hits.Count);
        var events = new List<(int, int, int)>();
        var nextOnset = new Dictionary<int, int>();
        foreach (var hit in part.Hits.OrderByDescending(hit => hit.Start))
        {
            var (attack, loudness) = part.IsDrums ? (0, 0) : Measure(part.Program, hit.Key);
            var seconds = Ticks.ToSeconds(hit.Start, tempo) + part.Wobble / 1000 * Stray() - Math.Min(LongestHeadStart, attack);
            var velocity = hit.Velocity * Math.Pow(10, Math.Clamp(usual - loudness, -6, 6) / 40)
                + (part.Wobble > 0 ? 6 * Stray() : 0);
            var on = Math.Max(0, (int)(seconds * Rate));
            var off = Math.Max(on + ShortestNote, (int)(Ticks.ToSeconds(hit.Start + hit.Length, tempo) * Rate));

            // Releasing a key after it was struck again would cut the new note off.
            events.Add((Math.Min(off, nextOnset.GetValueOrDefault(hit.Key, off)), hit.Key, 0));
            events.Add((on, hit.Key, Math.Clamp((int)velocity, 1, 127)));
            nextOnset[hit.Key] = on;
        }
        return events;

        double Stray() => chance.NextDouble() + chance.NextDouble() - 1;
    }

    /// <summary>Seconds until a note reaches about a third of its first peak, and its loudness.</summary>
    (double Attack, double Loudness) Measure(int program, int key) => measured.GetOrAdd((program, key), _ =>
    {
        var samples = Play(new Part(program, false, []), [(0, key, 90)], Rate);
        var peak = samples.Take(Rate * 15 / 100).Max(Math.Abs);
        return ((double)Array.FindIndex(samples, sample => Math.Abs(sample) >= 0.35 * peak) / Rate, Loudness.Of(samples));
    });

    float[] Play(Part part, List<(int Frame, int Key, int Velocity)> events, int frames)
    {
        var synthesizer = new Synthesizer(font.Value, new SynthesizerSettings(Rate) { EnableReverbAndChorus = false });
        var channel = part.IsDrums ? DrumChannel : 0;
        synthesizer.ProcessMidiMessage(channel, ProgramChange, part.Program, 0);

        var samples = new float[frames];
        var now = 0;
        foreach (var (frame, key, velocity) in events.OrderBy(item => item.Frame).ThenBy(item => item.Velocity))
        {
            RenderUntil(Math.Min(frame, frames));
            synthesizer.NoteOn(channel, key, velocity);
        }
        RenderUntil(frames);
        return samples;

        void RenderUntil(int end)
        {
            const int Block = 4096;
            for (; now < end; now = Math.Min(end, now + Block))
                synthesizer.RenderMono(samples.AsSpan(now, Math.Min(Block, end - now)));
        }
    }
}
