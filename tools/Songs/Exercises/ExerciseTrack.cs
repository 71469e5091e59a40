using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Songs;

/// <summary>Lays an exercise with a tempo of its own out as one track, with cues that say what is to be done when.</summary>
public sealed class ExerciseTrack(WantedExercise exercise, SongSources sources)
{
    const string Hear = "hear";
    const string Try = "try";
    const int Tries = 2;
    const int BarsOfRow = 2;
    const int BarsWithDrum = 4;
    const double TailSeconds = 1.2;

    readonly List<Part> parts = [];
    readonly List<(string Do, int Row, int At, Phrase Phrase)> cues = [];

    /// <summary>The tune, or for rounds a tune without notes that stands for their metre.</summary>
    Tune tune = new();
    int length;

    JsonObject Play => exercise.Play;

    int Tempo => (int?)Play["tempo"] ?? throw new ContentException("a track needs a \"tempo\"");

    double Guide => (double?)Play["guide"] ?? 0;

    public static bool Suits(WantedExercise exercise) =>
        exercise.Panel is "RhythmPanel" or "SingPanel" || exercise.Mode == "follow";

    /// <summary>Adds metre and cues to the exercise's data, and returns the track.</summary>
    public Recording Arrange()
    {
        if (Play["tune"] is { } text)
            ArrangeTune(Excerpt.Read($"{text}", sources));
        else
            ArrangeRounds();
        Put("bpm", Tempo);
        Put("beats", tune.Beats);
        Put("beatType", tune.BeatType);
        Put("bars", (length + tune.Bar - 1) / tune.Bar);
        Put("tonic", cues.FirstOrDefault().Phrase?.Tonic ?? "C");
        Put("cues", cues.OrderBy(cue => cue.At).Select(cue => new
        {
            @do = cue.Do, row = cue.Row, at = Seconds(cue.At), beats = Phrase.Quarters(cue.Phrase.Length),
            notes = cue.Phrase.Attacks.Select(attack => attack.Describe()),
        }));
        return new Recording($"exercises/{exercise.Clip}.mp3", parts.FindAll(part => part.Hits.Count > 0), Tempo,
            Seconds(length) + TailSeconds);
    }

    void Put(string member, object value) => Play[member] = JsonSerializer.SerializeToNode(value);

    double Seconds(int ticks) => Math.Round(Ticks.ToSeconds(ticks, Tempo), 3);

    IEnumerable<Attack> AttacksOf(string kind) => cues.Where(cue => cue.Do == kind).SelectMany(cue => cue.Phrase.At(cue.At));

    void ArrangeRounds()
    {
        var metre = $"{Play["metre"]}".Split('/');
        tune = new Tune { Beats = int.Parse(metre[0]), BeatType = int.Parse(metre[1]) };
        length = tune.Bar;
        foreach (var (row, text) in Play["rounds"]!.AsArray().Index())
        {
            var phrase = PhraseReader.Read($"{text}");
            if (phrase.Length != tune.Bar)
                throw new ContentException($"\"{text}\" is not one bar of {Play["metre"]}");
            foreach (var kind in Enumerable.Repeat(Try, Tries).Prepend(exercise.Mode == "read" ? "look" : Hear))
            {
                cues.Add((kind, row, length, phrase));
                length += tune.Bar;
            }
        }
        if (Play["left"] is { } left)
            Put("left", PhraseReader.Read($"{left}").Attacks.Select(attack => attack.Describe()));
        parts.AddRange(Ensemble.CountIn(tune.Bar, tune.Beat, tune.Bar), Ensemble.Shaker(tune.Bar, length, tune.Pulse, tune.Bar));
        parts.AddRange(exercise.Panel == "SingPanel" ? [SungMelody()] : Ensemble.Rhythm([.. AttacksOf(Hear)]));
    }

    Part SungMelody()
    {
        var firstNotes = cues.Where(cue => cue.Do == "look")
            .Select(cue => cue.Phrase.At(cue.At).First() with { Length = Ticks.Half });
        return Ensemble.Notes(Voice.Piano,
            [.. Ensemble.Hits([.. AttacksOf(Hear), .. firstNotes]), .. Ensemble.Hits(AttacksOf(Try), Guide)]);
    }

    void ArrangeTune(Excerpt excerpt)
    {
        tune = excerpt.Tune;
        var spans = Spans(excerpt, "listen", Hear).Concat(Spans(excerpt, "sing", Try)).ToList();
        if (spans.Count > 0)
            excerpt = excerpt with { From = spans.Min(span => span.Bars.From), To = spans.Max(span => span.Bars.To) };

        // The counting goes on up to a pickup, so that the bars of the track are those of the tune.
        var start = tune.LongBar + excerpt.From % tune.Bar;
        length = start + excerpt.To - excerpt.From;
        parts.Add(Ensemble.CountIn(start, tune.Beat, tune.Bar));
        switch (exercise.Mode)
        {
            case "line":
                foreach (var (kind, bars) in spans)
                    AddRows(kind, bars.Melody, start + bars.From - excerpt.From, BarsOfRow * tune.LongBar);
                parts.AddRange(excerpt.Band(0, start).Where(part => !part.IsLead));
                parts.Add(SungMelody() with { Level = 3 });
                break;
            case "follow":
                parts.AddRange(excerpt.Band(melodyLevel: -5, start));
                AddChanges(excerpt, start);
                break;
            default:
                AddRows(Try, new Phrase(length - tune.LongBar, [.. Strokes(excerpt)]), tune.LongBar, BarsOfRow * tune.Bar);
                parts.AddRange(excerpt.Band(melodyLevel: 1, start));
                var helped = AttacksOf(Try).Where(attack => attack.Start < start + BarsWithDrum * tune.Bar);
                parts.Add(Ensemble.Drummer(helped) with { Level = 3 });
                break;
        }
    }

    IEnumerable<(string Kind, Excerpt Bars)> Spans(Excerpt excerpt, string member, string kind) =>
        $"{Play[member]}".Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(range => (kind, excerpt.Bars(range)));

    void AddRows(string kind, Phrase phrase, int at, int rowLength)
    {
        foreach (var from in Ticks.Steps(0, phrase.Length, rowLength))
            cues.Add((kind, cues.Count, at + from, phrase.Slice(from, Math.Min(from + rowLength, phrase.Length))));
    }

    /// <summary>What is to be tapped, from the bar line before the excerpt: some beats, a pattern, or the melody.</summary>
    IEnumerable<Attack> Strokes(Excerpt excerpt)
    {
        var pickup = excerpt.From % tune.Bar;
        var bar = Play["on"] is JsonArray beats
            ? new Phrase(tune.Bar, [.. beats.Select(beat => Attack.Stroke(((int)beat! - 1) * tune.Beat, tune.Beat))])
            : Play["pattern"] is { } pattern ? PhraseReader.Read($"{pattern}") : null;
        return bar == null
            ? excerpt.Melody.At(pickup).Select(attack => Attack.Stroke(attack.Start, attack.Length))
            : Ticks.Steps(0, pickup + excerpt.To - excerpt.From, tune.Bar).SelectMany(bar.At)
                .Where(attack => attack.Start >= pickup);
    }

    void AddChanges(Excerpt excerpt, int start)
    {
        var shown = excerpt.Bars($"{Play["shown"]}");
        var choices = Play["choices"]!.AsArray().Select(choice => $"{choice}").ToList();
        var beats = Ticks.Steps(Math.Max(excerpt.From, tune.CountIn), excerpt.To, tune.Beat)
            .Select(tick => (Tick: tick, At: tick - excerpt.From + start, Name: PlainName(tune.ChordAt(tick)))).ToList();
        var changes = beats.Where((beat, index) => index == 0 || beats[index - 1].Name != beat.Name).ToList();
        if (changes.Find(change => !choices.Contains(change.Name)).Name is { } missing)
            throw new ContentException($"the tune has the chord {missing}, which is not among the choices");
        Put("changes", changes.Select(change =>
            new { at = Seconds(change.At), chord = change.Name, shown = change.Tick >= shown.From && change.Tick < shown.To }));
        var chords = beats.Select(beat => PhraseReader.ChordAttack(beat.Name, beat.At, tune.Beat));
        parts.Add(Ensemble.Notes(Voice.Piano, Ensemble.Hits(chords)) with { Level = 5 });
    }

    static string PlainName(Chord chord) => chord.RootName + (PhraseReader.IsMinor(chord) ? "m" : "");
}
