using Vesk.App.Notation;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>
/// Lets the engine judge a song's opening, played right and wrong while the backing track leaks into the microphone.
/// </summary>
public static class JudgeCheck
{
    const int Attacks = 10;
    const int ForgivenMistakes = 1;
    const double Late = 0.25;

    /// <summary>A note this near, yet not the right one, may fairly be taken for it.</summary>
    const double Doubt = 0.24;
    const double OnTimeMs = 60;
    const double Tail = 0.6;

    /// <summary>The speaker is heard 12 dB below the learner and 60 ms late.</summary>
    const double LeakLevel = -12;
    const int LeakDelay = Synth.Rate * 60 / 1000;

    static readonly (string Name, Func<ScoreNote[], IEnumerable<ScoreNote>> Play)[] Performances =
    [
        ("right", notes => notes),
        ("a semitone off", notes => notes.Select(note => note with { Pitches = [.. note.Pitches.Select(pitch => pitch + 1)] })),
        ("250 ms late", notes => notes.Select(note => note with { Time = note.Time + Late })),
        ("with gaps", notes => notes.Where((_, index) => index % 2 == 0)),
        ("silent", _ => []),
    ];

    public static IEnumerable<string> Faults(MusicXML score, Timbre timbre, Sound track)
    {
        var notes = ScoreCheck.Attacks(score).Take(Attacks).Select(attack => new ScoreNote(
            score.OnsetSeconds(attack[0]),
            [.. attack.Where(note => !note.isPercussive).Select(note => note.Midi!.Value)],
            attack[0].GetNoteWidth() * score.BeatSeconds)).ToArray();
        var frames = Math.Min(track.Frames, Mixer.Frames(notes[^1].Time + Tail));
        var backing = track with { Samples = track.Samples[..(frames * track.Channels)] };
        var learnerLoudness = Loudness.Of(SynthPlayer.Render(timbre, notes).ToMono().Samples);
        var leak = new float[LeakDelay].Concat(backing.ToMono().Samples).ToArray();
        var leakGain = Loudness.Gain(learnerLoudness - Mixer.TrackLoudness + LeakLevel);

        foreach (var (name, play) in Performances)
        {
            var played = play(notes).ToArray();
            var microphone = SynthPlayer.Render(timbre, played).ToMono().Samples;
            Array.Resize(ref microphone, leak.Length);
            Mixer.Add(microphone, leak, leakGain);
            var verdicts = Offline.Judge(notes, new Sound(microphone, 1, Synth.Rate), backing);
            var mistakes = notes.Zip(verdicts).Where(pair => IsMistake(pair.First, pair.Second, played))
                .Select(pair =>
                    $"{pair.First.Time:0.00} s " + (pair.Second.Matched ? $"heard {pair.Second.OnsetMs:0} ms off" : "missed"))
                .ToList();
            if (mistakes.Count > Math.Min(ForgivenMistakes, notes.Length / 4))
                yield return $"played {name}, notes are misjudged: {string.Join(", ", mistakes)}";
        }
    }

    static bool IsMistake(ScoreNote note, Verdict verdict, ScoreNote[] played)
    {
        if (played.Contains(note))
            return !verdict.Matched || Math.Abs(verdict.OnsetMs) > OnTimeMs;
        // One string of a strum may stay silent.
        var forgiven = note.Pitches.Count > 2 ? 1 : 0;
        var isDoubtful = played.Any(other => Math.Abs(other.Time - note.Time) < Doubt
            && note.Pitches.Count(pitch => other.Pitches.All(near => (near - pitch) % 12 != 0)) <= forgiven);
        return verdict.Matched && !isDoubtful;
    }
}
