/*
 * Runs the training round by round. Run draws a set of check examples, then in each round lets a
 * task draw new ones with the nets of the round before, while the Trainer fits to those already
 * kept. Draw takes its seeds from firstSeed and scenesMade without a lock, so two calls must not
 * overlap; Run waits for one before it begins the next. Save writes the nets and measures them on
 * the check examples.
 */
namespace Vesk.Hear;

/// <summary>Makes the judge's nets, from new scenes in every round: nothing is met often enough to be learnt by heart.</summary>
sealed class Training(InstrumentLibrary library, string folder, Nets? start)
{
    const int CheckScenes = 100;
    const int ScenesInRound = 100;
    const int RoundsKept = 45;
    const int RoundsToGoOn = 15;
    const int StepsInRound = 80;
    const int RoundsBetweenReports = 20;

    readonly Players learners = new(library);
    readonly List<Instrument> checkers = library.Load("check");
    readonly Backdrop backdrop = library.LoadBackdrop("train");
    int scenesMade;
    int firstSeed;

    public void Run(int scenes)
    {
        // In a new object firstSeed and scenesMade are still 0 here, so the check scenes get the
        // seeds 0 to 99, whatever nets the run starts from.
        var check = Draw(CheckScenes, null, checkers);

        // Nets that learn on meet other scenes than those that they come from.
        firstSeed = start is null ? 0 : BitConverter.SingleToInt32Bits(start.Chord.Layers[0].Biases[0]) >>> 8;

        // Few scenes would soon be learnt by heart, and what the nets know already be lost.
        var firstRounds = Enumerable.Range(0, start is null ? 1 : RoundsToGoOn);
        var kept = new Queue<Example[]>(firstRounds.Select(_ => Draw(ScenesInRound, start)));
        var trainer = new Trainer(kept.Peek(), start);
        if (start is not null)
            Save(start, check);
        ThreadPool.SetMinThreads(2 * Environment.ProcessorCount, 1);
        var nets = start;
        for (int round = 0, rounds = Math.Max(1, scenes / ScenesInRound); round < rounds; round++)
        {
            // The lambda reads the variable nets, which is not set again until next.Result has
            // been waited for, so these scenes are drawn with the nets of the round before.
            var next = Task.Run(() => Draw(ScenesInRound, nets));
            trainer.Fit([.. kept.SelectMany(some => some)], StepsInRound, (double)round / rounds, (round + 1.0) / rounds);
            kept.Enqueue(next.Result);
            nets = trainer.ToNets();

            // The first two rounds were drawn without nets to choose from them, and would crowd out the others.
            if (kept.Count > RoundsKept || start is null && round is 3 or 4)
                kept.Dequeue();
            // Counted back from the last round, so that one is always saved: of 50 rounds, these
            // are 9, 29 and 49.
            if ((rounds - 1 - round) % RoundsBetweenReports == 0)
                Save(nets, check);
        }
    }

    Example[] Draw(int count, Nets? nets, List<Instrument>? players = null)
    {
        var drawn = new Example[count][];
        Parallel.For(0, count, new() { MaxDegreeOfParallelism = Environment.ProcessorCount }, index =>
        {
            // Each scene has its own seed and its own slot in drawn, so the order of the examples
            // does not hang on which thread is first. The count moves on only after the loop, as
            // all seeds build on its old value.
            var random = new Random(firstSeed + scenesMade + index);
            var instrument = players is null ? learners.Any(random) : random.OneOf(players);
            drawn[index] = [.. new Examples(Scene.Make(AnySetting(random), instrument, backdrop, random), nets, random).Draw()];
        });
        scenesMade += count;
        return [.. drawn.SelectMany(examples => examples)];
    }

    /// <summary>
    /// One draw more or fewer from random changes the scenes that the seeds give, those of the
    /// check too, and reports can then no longer be compared with those of earlier runs.
    /// </summary>
    static Setting AnySetting(Random random)
    {
        // The extra entries give Melody two chances and Strummed four, against one for any other
        // style.
        var style = random.OneOf([.. Enum.GetValues<Style>(), Style.Melody, Style.Strummed, Style.Strummed, Style.Strummed]);
        var surroundings = random.OneOf(Enum.GetValues<Surroundings>());
        var setting = new Setting(style, surroundings)
        {
            OtherBody = random.Sometimes(0.5),
            Fumbling = random.Sometimes(0.5),
            Thin = random.Sometimes(0.15),
            Clipping = random.Sometimes(0.4),
            Uneven = random.Sometimes(0.25),
            TwoHanded = random.Sometimes(0.5),
            Sloppy = random.Sometimes(0.3),
            Distant = random.Sometimes(0.2),
        };
        return random.Sometimes(0.36)
            ? setting with { BandDb = random.Between(-20, 4), Silent = random.Sometimes(0.2), Unison = random.Sometimes(0.25) }
            : setting with { Silent = surroundings >= Surroundings.Noisy && random.Sometimes(0.12) };
    }

    /// <summary>Also tells how a quick look does on instruments that the nets don't learn from.</summary>
    void Save(Nets nets, Example[] check)
    {
        nets.Save(Path.Combine(folder, "judge.net"));
        var answers = check.AsParallel().Where(example => example.IsPlayed is not null)
            .Select(example => (Example: example, Answer: LookQuickly(nets, example))).ToArray();
        // Log loss, with the odds as a logarithm: 0 costs 0.6931 either way, 2 costs 0.1269 if
        // true and 2.1269 if not.
        static double LossOf(float odds, bool truth) => Math.Log(1 + Math.Exp(truth ? -odds : odds));
        // Average throws when nothing is left to count, so the check needs single notes as well as
        // chords.
        double Loss(bool chords) => answers.Where(one => one.Example.Notes.Length > 1 == chords)
            .Average(one => LossOf(one.Answer.Opinion.Score, one.Example.IsPlayed == true));
        var slips = answers.Where(one => one.Example.IsSlip is not null)
            .Average(one => LossOf(one.Answer.Opinion.Slip, one.Example.IsSlip == true));
        double Hopeless(bool played) =>
            answers.Where(one => one.Example.IsPlayed == played).Average(one => one.Answer.Glance <= Nets.Hopeless ? 1 : 0);
        Console.WriteLine($"after {scenesMade} scenes: loss {Loss(false):0.0000} for notes, {Loss(true):0.0000} for chords, "
            + $"{slips:0.0000} for slips; hopeless: {Hopeless(true):0.00%} of the attacks, {Hopeless(false):0%} of the rest");
    }

    static (float Glance, Opinion Opinion) LookQuickly(Nets nets, Example example)
    {
        Span<float> values = stackalloc float[Nets.DescriptionLength];
        var summaries = new float[example.Notes.Length * Nets.NoteSummary];
        // The best glance among the notes counts, so one promising note keeps a whole chord from
        // being hopeless.
        var glance = float.MinValue;
        foreach (var (index, note) in example.Notes.Index())
        {
            Shard.Unpack(note.Description, values);
            CloseUp.MakeQuick(values);
            nets.Summarise(values, summaries.AsSpan(index * Nets.NoteSummary, Nets.NoteSummary));
            glance = Math.Max(glance, nets.GlanceAt(values[^Outline.Count..]));
        }
        return (glance, nets.Conclude(summaries));
    }
}
