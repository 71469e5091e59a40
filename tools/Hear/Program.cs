using Vesk.Hear;

const string Usage = """
    usage: Hear tuner FILE                  seconds,midi (0 = no pitch)
           Hear judge NOTES.csv FILE        index,matched,onsetMs; NOTES.csv has rows "seconds,midi[ midi...],duration"
                [--backing TRACK]           what the speaker played from second 0 on while FILE was recorded
                [--speed 0.75]              the speed of the song clock
                [--sung] [--rolled]         the notes are sung; the chords are rolled
           Hear measure SAMPLES GROUP       how right it hears the group "train", "check" or "unseen"
                [--scenes 10] [--errors]    scenes for each kind of recording; list every mistake
                [--only judge|trials|tuner|chords]
                [--rows strums]             of all but the tuner only the rows with this in their name
           Hear train SAMPLES FOLDER        makes judge.net for src/Hearing/Judging, in an hour with 15 GB
                [--scenes 42000]
                [--further]                 learns on from the nets there are; 10000 scenes do
           Hear train-chords SAMPLES FOLDER makes chord.net, in a quarter of an hour with 8 GB
                [--strums 110000] [--steps 16000] [--further]
    SAMPLES is a folder filled by tools/Hear/fetch-samples.
    """;

try
{
    string[] withValue = ["--backing", "--speed", "--scenes", "--strums", "--steps", "--only", "--rows"];
    var options = new Options(args, withValue, switches: ["--sung", "--rolled", "--errors", "--further"]);
    switch (options.Words)
    {
        case ["tuner", var file]:
            foreach (var (seconds, reading) in Offline.Tune(SoundFile.Read(file)))
                Console.WriteLine($"{seconds:0.000},{reading.Midi:0.####}");
            return 0;
        case ["judge", var notes, var file]:
            var backing = options["--backing"] is { } track ? SoundFile.Read(track) : null;
            var speed = options.Positive("--speed", 1);
            var asked = NotesFile.Read(notes).ConvertAll(note => note with { Rolled = options.Has("--rolled") });
            var verdicts = Offline.Judge(asked, SoundFile.Read(file), backing, speed, options.Has("--sung"));
            foreach (var verdict in verdicts)
                Console.WriteLine($"{verdict.Slot},{(verdict.Matched ? 1 : 0)},{verdict.OnsetMs:0.0}");
            return 0;
        case ["measure", var samples, var group and ("train" or "check" or "unseen")]:
            Measure(new InstrumentLibrary(samples), group, options);
            return 0;
        case ["train", var samples, var folder]:
            var start = options.Has("--further") ? Nets.Trained : null;
            new Training(new InstrumentLibrary(samples), folder, start).Run((int)options.Positive("--scenes", 42000));
            return 0;
        case ["train-chords", var samples, var folder]:
            new ChordTraining(new InstrumentLibrary(samples), folder, options.Has("--further") ? ChordNets.Trained : null)
                .Run((int)options.Positive("--strums", 110000), (int)options.Positive("--steps", 16000));
            return 0;
        default:
            Console.Error.WriteLine(Usage);
            return 2;
    }
}
catch (Exception error) when (error is IOException or FormatException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}

static void Measure(InstrumentLibrary library, string group, Options options)
{
    var players = library.Load(group);
    var rows = options["--rows"] ?? "";
    var listErrors = options.Has("--errors");
    if (options["--only"] is null or "judge")
        JudgeMeasurement.Print(players, library.LoadBackdrop(group), (int)options.Positive("--scenes", 10), rows, listErrors);
    if (options["--only"] is null or "trials")
        TrialMeasurement.Print(players, rows, listErrors);
    if (options["--only"] is null or "tuner")
        TunerMeasurement.Print(players, listErrors);
    if (options["--only"] is null or "chords")
        ChordMeasurement.Print(players, rows, listErrors);
}
