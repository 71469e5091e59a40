namespace Vesk.Hear;

/// <summary>Lets the whole engine judge made recordings of each kind, and compares its verdicts with the truth.</summary>
static class JudgeMeasurement
{
    // Far from the seeds that training uses.
    const int FirstSeed = 5_000_000;

    static readonly (string Name, Setting Setting)[] Kinds =
    [
        ("melody, studio", new(Style.Melody, Surroundings.Studio)),
        ("melody, noisy", new(Style.Melody, Surroundings.Noisy)),
        ("melody, household", new(Style.Melody, Surroundings.Household)),
        ("fast notes", new(Style.Fast, Surroundings.Quiet)),
        ("picked chords", new(Style.Picked, Surroundings.Quiet)),
        ("strums", new(Style.Strummed, Surroundings.Quiet)),
        ("strums, noisy", new(Style.Strummed, Surroundings.Noisy)),
        ("melody, band -10 dB", new(Style.Melody, Surroundings.Quiet, -10)),
        ("melody, band 0 dB", new(Style.Melody, Surroundings.Quiet, 0)),
        ("strums, band -6 dB", new(Style.Strummed, Surroundings.Quiet, -6)),
        ("band alone", new(Style.Mixed, Surroundings.Quiet, 0, Silent: true)),
        ("slurs and bends", new(Style.Legato, Surroundings.Quiet)),
        ("band alone, clipping", new(Style.Mixed, Surroundings.Quiet, 0, Silent: true) { Clipping = true }),
        ("soft strums, band", new(Style.Strummed, Surroundings.Quiet, -6) { Uneven = true }),
        ("strums, laptop", new(Style.Strummed, Surroundings.Quiet) { Thin = true }),
    ];

    public static void Print(List<Instrument> instruments, Backdrop backdrop, int scenes, string rows, bool listErrors)
    {
        Console.WriteLine(
            "recording            notes     F1 missed  false: left out semitone   other string  onset ms  answer ms  in 60 ms"
            + "  and F1");
        var all = new List<Result>();
        foreach (var (index, (name, setting)) in Kinds.Index().Where(kind => kind.Item.Name.Contains(rows)))
        {
            var firstSeed = FirstSeed + 1000 * index;
            var results = Enumerable.Range(0, scenes).AsParallel().AsOrdered()
                .SelectMany(scene => Judge(setting, instruments[scene % instruments.Count], backdrop, firstSeed + scene))
                .ToList();
            PrintRow(name, results);
            foreach (var result in results.Where(result => listErrors && result.IsFaulty))
                Console.WriteLine($"    {result}");
            all.AddRange(results);
        }
        PrintRow("all", all);
        Console.WriteLine("Onset error and time to the answer: median / 95 %. The 60 ms count from the last string;");
        Console.WriteLine("the F1 beside them takes every later hit for a miss.");
    }

    static IEnumerable<Result> Judge(Setting setting, Instrument instrument, Backdrop backdrop, int seed)
    {
        var scene = Scene.Make(setting, instrument, backdrop, new Random(seed));
        var notes = scene.Notes.ConvertAll(note => new ScoreNote(note.Written.Time, note.Written.Pitches, note.Written.Duration));
        var answeredAt = new double[notes.Count];
        var track = scene.Track is null ? null : new Sound(scene.Track, 1, Listener.Rate);
        var microphone = new Sound(scene.Microphone, 1, Listener.Rate);
        return Offline.Judge(notes, microphone, track, accompanied: instrument.Family == Family.Piano,
                answered: (verdict, time) => answeredAt[verdict.Slot] = time)
            .Select((verdict, index) => new Result($"{instrument.Name} {seed}", scene.Notes[index], verdict, answeredAt[index]));
    }

    static void PrintRow(string name, List<Result> results)
    {
        var hits = results.FindAll(result => result.IsRight && result.Verdict.Matched);
        var missed = results.Count(result => result.IsRight) - hits.Count;
        var wrongly = results.Count(result => result.Verdict.Matched) - hits.Count;
        string Accepted(Outcome outcome) =>
            $"{results.Count(result => result.Played.Outcome == outcome && result.Verdict.Matched)}"
            + $"/{results.Count(result => result.Played.Outcome == outcome)}";

        var prompt = hits.Count(hit => hit.IsPrompt);
        var f1 = hits.Count == 0 ? "-" : $"{2.0 * hits.Count / (2 * hits.Count + missed + wrongly):0.0000}";
        Console.WriteLine(
            $"{name,-20}{results.Count,6}{f1,7}{missed,7}{Accepted(Outcome.LeftOut),17}{Accepted(Outcome.Semitone),9}"
            + $"{Accepted(Outcome.OtherNote),8}{Accepted(Outcome.OneWrongString),7}"
            + $"{Spread(hits.Select(hit => Math.Abs(hit.OnsetErrorMs)), "0.0"),10}"
            + $"{Spread(hits.Select(hit => hit.AnswerMs), "0"),11}"
            + $"{(double)prompt / Math.Max(1, hits.Count),10:0.0%}"
            + $"{2.0 * prompt / Math.Max(1, prompt + hits.Count + missed + wrongly),8:0.0000}");
    }

    public static string Spread(IEnumerable<double> values, string format) =>
        values.Order().ToArray() is { Length: > 0 } sorted
            ? $"{sorted[sorted.Length / 2].ToString(format)}/{sorted[sorted.Length * 95 / 100].ToString(format)}"
            : "-";

    sealed record Result(string Scene, Played Played, Verdict Verdict, double AnsweredAt)
    {
        public bool IsRight => Played.Outcome == Outcome.Right;

        public double LateMs => 1000 * (Played.Onset - Played.Written.Time);

        public double OnsetErrorMs => Verdict.OnsetMs - LateMs;

        public double AnswerMs => 1000 * (AnsweredAt - Played.Onset);

        public bool IsPrompt => AnsweredAt - Played.LastOnset <= 0.06;

        public bool IsFaulty => Verdict.Matched != IsRight || IsRight && !IsPrompt;

        public override string ToString() =>
            $"{Scene} at {Played.Written.Time:0.00} s: {string.Join(' ', Played.Written.Pitches)} {Played.Outcome}"
            + $" ({string.Join(' ', Played.Pitches)}), "
            + (Verdict.Matched ? $"accepted at {Verdict.OnsetMs:0} ms" : $"missed at {LateMs:0} ms")
            + (IsRight ? $", answered after {1000 * (AnsweredAt - Played.LastOnset):0} ms" : "");
    }
}
