namespace Vesk.Hear;

/// <summary>Counts how often the judge takes one thing that learners do for another.</summary>
static class TrialMeasurement
{
    const int Trials = 60;

    [Flags]
    enum Who
    {
        Strings = 1,
        Keys = 2,
        All = 3,
    }

    static readonly (string Name, Who Players, double Cents, Action<Trial> Play)[] Kinds =
    [
        ("all strings at once", Who.Strings, 0, trial => trial.SweepAll()),
        ("all strings, slowly", Who.Strings, 0, trial => trial.SweepSlowly()),
        ("another string brushed", Who.Strings, 0, trial => trial.BrushAnother()),
        ("chords in tune", Who.All, 0, trial => trial.PlayChords()),
        ("37 cents off", Who.All, 37, trial => trial.PlayChords()),
        ("45 cents off", Who.All, 45, trial => trial.PlayChords()),
        ("melody, 45 cents off", Who.All, 45, trial => trial.PlayMelody()),
        ("a string stopped", Who.All, 0, trial => trial.StopString()),
        ("a softer repeat", Who.All, 0, trial => trial.RepeatSoftly()),
        ("a finger a fret off", Who.Strings, 0, trial => trial.Misfinger(doubled: false)),
        ("the same, name doubled", Who.Strings, 0, trial => trial.Misfinger(doubled: true)),
        ("a finger lifted", Who.Strings, 0, trial => trial.LiftFingers(all: false)),
        ("all fingers lifted", Who.Strings, 0, trial => trial.LiftFingers(all: true)),
        ("a chord much like it", Who.Strings, 0, trial => trial.MistakeChord()),
        ("open strings struck too", Who.Strings, 0, trial => trial.StrumWide()),
        ("a string forgotten", Who.Strings, 0, trial => trial.ForgetString(doubled: false)),
        ("forgotten, name doubled", Who.Strings, 0, trial => trial.ForgetString(doubled: true)),
        ("rolled chords", Who.Strings, 0, trial => trial.Roll().PlayChords()),
        ("rolled, a string forgotten", Who.Strings, 0, trial => trial.Roll().ForgetString(doubled: false)),
        ("rolled, a fret off", Who.Strings, 0, trial => trial.Roll().Misfinger(doubled: false)),
        ("rolled, a finger lifted", Who.Strings, 0, trial => trial.Roll().LiftFingers(all: false)),
        ("a key forgotten", Who.Keys, 0, trial => trial.ForgetKey()),
        ("another string grazed", Who.Strings, 0, trial => trial.GrazeAnother()),
        ("with the other hand", Who.All, 0, trial => trial.PlayWithOtherHand()),
        ("a hand on five keys", Who.Keys, 0, trial => trial.LayHandOnKeys()),
        ("over a chord", Who.Keys, 0, trial => trial.PlayOverChord()),
        ("between two slots", Who.All, 0, trial => trial.PlayBetween()),
    ];

    public static void Print(List<Instrument> instruments, string rows, bool listErrors)
    {
        Console.WriteLine("\ntrial                        missed   wrongly heard     F1");
        foreach (var (name, who, cents, play) in Kinds.Where(kind => kind.Name.Contains(rows)))
        {
            var players = instruments.FindAll(one => who.HasFlag(one.Family == Family.Piano ? Who.Keys : Who.Strings));
            var answers = Enumerable.Range(0, Trials).AsParallel().AsOrdered()
                .SelectMany(seed => Judge(players[seed % players.Count], cents, play, seed)).ToArray();
            foreach (var answer in answers.Where(answer => listErrors && answer.IsHeard != answer.IsPlayed))
                Console.WriteLine($"    {answer.Description}");
            var hits = Count(true, true);
            var missed = Count(true, false);
            var wrong = Count(false, true);
            Console.WriteLine($"{name,-26}{$"{missed}/{hits + missed}",9}{$"{wrong}/{wrong + Count(false, false)}",16}"
                + $"{2.0 * hits / Math.Max(1, 2 * hits + missed + wrong),7:0.000}");

            int Count(bool isPlayed, bool isHeard) =>
                answers.Count(answer => answer.IsPlayed == isPlayed && answer.IsHeard == isHeard);
        }
    }

    static IEnumerable<(bool IsPlayed, bool IsHeard, string Description)> Judge(
        Instrument instrument, double cents, Action<Trial> play, int seed)
    {
        var random = new Random(seed);
        var trial = new Trial(instrument, random) { Cents = random.Sometimes(0.5) ? cents : -cents };
        play(trial);
        var verdicts = Offline.Judge(trial.Notes, trial.Record(), accompanied: instrument.Family == Family.Piano);
        return verdicts.Zip(trial.Notes, trial.ArePlayed).Select(one =>
            (one.Third, one.First.Matched,
                $"{instrument.Name} {seed} at {one.Second.Time:0.00} s: {string.Join(' ', one.Second.Pitches)}, "
                + (one.First.Matched ? $"accepted at {one.First.OnsetMs:0} ms" : "missed")));
    }
}
