/*
 * Mixes a film's sound in two layers. Render first adds the tones, sung words, clicks and knocks
 * of the shots into one mono track, brings it to a set loudness and spreads it with room sound
 * over two channels. Then it adds the effects and the song at their own levels and limits the
 * peaks. Single notes are rendered on first use and kept in a cache, from which AddTone reads them
 * at varying speed.
 */
using System.Collections.Concurrent;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Plays a film's examples from single notes of the sound font, which it can bend, slide, damp and detune.</summary>
public sealed class Soundtrack(Workspace workspace, Synth synth)
{
    const double ExampleLoudness = -19;
    const double BandLoudness = -23;
    const int NoteSeconds = 5;
    const double ReleaseSeconds = 0.05;
    const double PluckSeconds = 0.05;
    const float Ceiling = 0.85f;
    const float RoomShare = 0.16f;

    readonly ConcurrentDictionary<(int Program, bool IsDrums, int Key), float[]> notes = new();

    public static string FileOf(string effect) => $"content/sounds/{effect}.sound";

    /// <summary>
    /// VideoBuilder also makes its cache key from this score, so a changed effect leads to a new
    /// video.
    /// </summary>
    public SoundScore ScoreOf(string effect) =>
        SoundReader.Read(workspace.Read(FileOf(effect)), FileOf(effect), new(workspace));

    public Sound Render(Film film)
    {
        var dry = new float[Mixer.Frames(film.Seconds)];
        foreach (var shot in film.Shots)
            AddShot(dry, shot);
        // One gain for the whole film keeps the shots' levels relative to each other. Effects and
        // song are added later, so they do not shift it.
        var gain = Loudness.Gain(ExampleLoudness - Loudness.Of(dry, dry));

        float[][] channels = [new float[dry.Length], new float[dry.Length]];
        var sent = Array.ConvertAll(dry, sample => sample * gain * RoomShare);
        foreach (var (index, channel) in channels.Index())
        {
            Mixer.Add(channel, dry, gain);
            Room.AddTo(channel, sent, index * Mixer.RoomSpread);
        }
        foreach (var (time, sound) in Accompaniment(film))
        {
            foreach (var (index, channel) in channels.Index())
                Add(channel, sound.Channel(index), time, 1);
        }
        return Sound.FromChannels(Synth.Rate, [.. channels.Select(channel => Array.ConvertAll(channel, Soften))]);
    }

    /// <summary>
    /// Keeps peaks below the ceiling without a hard edge: 0.1 stays near 0.1, while 0.85 becomes
    /// about 0.65.
    /// </summary>
    static float Soften(float sample) => Ceiling * MathF.Tanh(sample / Ceiling);

    IEnumerable<(double Time, Sound Sound)> Accompaniment(Film film)
    {
        foreach (var (time, name) in film.Effects)
            yield return (time, new SoundRenderer(synth).Render(ScoreOf(name)));
        if (film.Song is { Time: var start, Song: var song })
            yield return (start, new Mixer(synth).Mix(song.Backing(), song.Tune.Tempo, song.Tune.Seconds, BandLoudness));
    }

    void AddShot(float[] track, Shot shot)
    {
        foreach (var tone in shot.Tones)
            AddTone(track, InstrumentSounds.VoiceOf(shot.Film.Strings), tone);
        // AddTone fades for 0.15 seconds after a tone's end, so ending 0.05 early lets a word run
        // only 0.1 into the next.
        foreach (var word in shot.Sung)
            AddTone(track, Voice.Oohs, new Tone(word.Time, word.End - ReleaseSeconds, word.Stops[0], word));
        foreach (var beat in shot.Beats.Where(beat => beat.Click > 0))
            Add(track, DrumNote(Drum.LowBlock), beat.Time, beat.Click);
        // This goes through the touches, not the tones, so a knock sounds even in the Air manner,
        // which Tones leaves out.
        foreach (var touch in shot.Touches.Where(touch => touch.Has(Marks.Knock | Marks.Chop)))
        {
            var drum = touch.Has(Marks.ThumbKnock) ? Drum.LowConga : touch.Has(Marks.Chop) ? Drum.Maracas : Drum.Rim;
            Add(track, DrumNote(drum), touch.Time, 1);
        }
    }

    void AddTone(float[] track, Voice voice, Tone tone)
    {
        var touch = tone.Touch;
        var note = Note((int)voice, false, tone.Stop.Pitch);
        var (gain, openness) = ColourOf(touch);

        // A note that the left hand makes has no sound of plucking.
        var read = touch.Has(Marks.Joined) ? PluckSeconds * Synth.Rate : 0;
        var first = Mixer.Frames(tone.Time);
        // Leaves time for the fade, whose level reaches 0 three releases after the tone's end.
        var last = Math.Min(track.Length, Mixer.Frames(tone.End + 3 * ReleaseSeconds));
        var dull = 0f;
        var speed = 1.0;
        var level = 0f;
        // Stops before the note's last sample, because each step also reads the one after it.
        for (var frame = first; frame < last && read < note.Length - 1; frame++, read += speed)
        {
            var time = (double)frame / Synth.Rate;
            // Speed and level are renewed every 32 frames. Semitones become a ratio of speed: a
            // full bend of 2 gives 2^(2/12), about 1.12, so the note sounds higher and is used up
            // sooner.
            if ((frame - first) % 32 == 0)
            {
                // A finger that slides is at one fret or at the next.
                speed = Math.Pow(2, (touch.BendAt(time) + Math.Round(touch.SlideAt(time)) + touch.CentsAt(time) / 100) / 12);
                level = gain * (1 - Motion.Ease((time - tone.End) / (3 * ReleaseSeconds)));
            }
            var sample = float.Lerp(note[(int)read], note[(int)read + 1], (float)(read % 1));
            // A one-pole low-pass: dull moves towards the sample by the share openness, so 1
            // passes it unchanged and 0.07 leaves mostly the lows.
            dull += openness * (sample - dull);
            // The first 96 frames rise from 0, which avoids a click. The switch binds tighter than
            // the product: Buzz turns a sample of 0.4 into -0.2, and Bright and Harsh take most of
            // the lows away.
            track[frame] += Math.Min(1, (frame - first) / 96f) * level * touch.Manner switch
            {
                Manner.Buzz => sample > 0.01f ? -0.5f * sample : sample,
                Manner.Bright or Manner.Harsh => 2.2f * (sample - 0.8f * dull),
                _ => dull,
            };
        }
    }

    /// <summary>A touch's loudness, and the share of each sample that a low-pass lets through.</summary>
    static (float Gain, float Openness) ColourOf(Touch touch)
    {
        // Each string of a strum is quieter because they add up: an accented upstroke gives 0.42 *
        // 1.5 = 0.63.
        var gain = (touch.IsStrum ? touch.Has(Marks.Up) ? 0.42f : 0.55f : 1) * (touch.Has(Marks.Accent) ? 1.5f : 1);
        // The arms are tried in order, so a palm mute or chop sets gain and openness whatever the
        // manner.
        return touch.Manner switch
        {
            _ when touch.Has(Marks.PalmMute | Marks.Chop) => (gain * 1.2f, 0.07f),
            Manner.Soft or Manner.Dies => (gain * 0.55f, 0.3f),
            Manner.Warm => (gain * 1.1f, 0.09f),
            Manner.Bright => (gain, 0.15f),
            Manner.Harsh => (gain * 1.6f, 0.25f),
            _ => (gain, 1),
        };
    }

    float[] DrumNote(Drum drum) => Note((int)DrumKit.Standard, true, (int)drum);

    /// <summary>
    /// Tones share the cached arrays, so callers must only read them.
    /// </summary>
    float[] Note(int program, bool isDrums, int key) => notes.GetOrAdd((program, isDrums, key), _ =>
    {
        var seconds = isDrums ? 1 : NoteSeconds;
        var samples = synth.Render(new Part(program, isDrums, [new Hit(0, (seconds - 0.5) * Ticks.Quarter, key, 88)]), 60,
            seconds * Synth.Rate);
        // Levels notes by their first half second, however fast they die away: to -28, or -33 for
        // drums.
        var gain = Loudness.Gain(-28 - Loudness.Of(samples[..(Synth.Rate / 2)]) - (isDrums ? 5 : 0));
        return Array.ConvertAll(samples, sample => sample * gain);
    });

    /// <summary>
    /// What reaches beyond the track's end is cut off.
    /// </summary>
    static void Add(float[] track, float[] sound, double time, float gain)
    {
        var first = Mixer.Frames(time);
        for (var frame = 0; frame < sound.Length && first + frame < track.Length; frame++)
            track[first + frame] += sound[frame] * gain;
    }
}
