namespace Vesk.Hear;

/// <summary>
/// Makes the judge's three nets. The glance comes first; the other two learn from what passes it, round by round, while the next
/// round's scenes are being made. Nothing is met often enough to be learnt by heart.
/// </summary>
sealed class Training(InstrumentLibrary library, string folder)
{
    const int MadeInstruments = 128;
    const int GlanceScenes = 1200;
    const int GlancePasses = 20;
    const int CheckScenes = 120;
    const int ScenesInRound = 250;
    const int RoundsKept = 16;
    const int Passes = 8;

    readonly List<Instrument> sampled = library.Load("train");
    readonly List<Instrument> checkers = library.Load("check");
    readonly Instrument[] made = [.. Enumerable.Range(0, MadeInstruments).Select(seed => MadeStrings.Make(new Random(seed)))];
    readonly Band band = library.LoadBand();
    int scenesMade;

    public void Run(int scenes)
    {
        var glance = MakeGlance();
        (string Name, Trainer Trainer)[] pupils =
            [("quick", new(Features.QuickCount, 256, 128)), ("careful", new(Features.CarefulCount, 192, 96))];
        var check = Draw(CheckScenes, glance, checkers);
        var kept = new Queue<Example[]>(Enumerable.Range(0, RoundsKept / 4).Select(_ => Draw(ScenesInRound, glance)));
        for (int round = 0, rounds = Math.Max(1, scenes / ScenesInRound); round < rounds; round++)
        {
            var next = Task.Run(() => Draw(ScenesInRound, glance));
            Example[] examples = [.. kept.SelectMany(some => some)];
            var picks = Passes * examples.Length / kept.Count;
            Parallel.ForEach(pupils, pupil =>
            {
                pupil.Trainer.Fit(examples, picks, (double)round / rounds, (round + 1.0) / rounds);
                if ((rounds - 1 - round) % 8 == 0)
                    Save(pupil.Name, pupil.Trainer.ToNet(), check);
            });
            kept.Enqueue(next.Result);
            if (kept.Count > RoundsKept)
                kept.Dequeue();
        }
    }

    Net MakeGlance()
    {
        var examples = Draw(GlanceScenes, null);
        var trainer = new Trainer(Features.GlanceCount, 64, 32);
        trainer.Fit(examples, GlancePasses * examples.Length, 0, 1);
        var glance = trainer.ToNet();
        Save("glance", glance, Draw(CheckScenes, null, checkers));
        return glance;
    }

    Example[] Draw(int count, Net? glance, List<Instrument>? players = null)
    {
        var drawn = new List<Example>[count];
        // Two cores are left to the nets.
        Parallel.For(0, count, new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount - 2) }, index =>
        {
            var random = new Random(scenesMade + index);
            var instrument = players is null ? AnyInstrument(random) : random.OneOf(players);
            drawn[index] = new Examples(Scene.Make(AnySetting(random), instrument, band, random), glance, random).Draw();
        });
        scenesMade += count;
        return [.. drawn.SelectMany(examples => examples)];
    }

    Instrument AnyInstrument(Random random) =>
        random.Sometimes(0.3) ? random.OneOf(made).Vary(random)
        : random.Sometimes(0.7) ? random.OneOf(sampled).Vary(random)
        : random.OneOf(sampled);

    static Setting AnySetting(Random random)
    {
        var style = random.OneOf([.. Enum.GetValues<Style>(), Style.Melody, Style.Strummed, Style.Strummed, Style.Strummed]);
        var surroundings = random.OneOf(Enum.GetValues<Surroundings>());
        var setting = new Setting(style, surroundings) { OtherBody = random.Sometimes(0.5), Fumbling = random.Sometimes(0.7) };
        return random.Sometimes(0.4)
            ? setting with { BandDb = random.Between(-20, 4), Silent = random.Sometimes(0.2), Unison = random.Sometimes(0.25) }
            : setting;
    }

    /// <summary>Also tells how the net does on instruments that it doesn't learn from.</summary>
    void Save(string name, Net net, Example[] check)
    {
        net.Save(Path.Combine(folder, $"{name}.net"));
        var answers = check.ToLookup(example => example.Begins, example => net.Run(example.Values(net.Inputs)));
        var loss = answers.Sum(kind => kind.Sum(answer => Math.Log(1 + Math.Exp(kind.Key ? -answer : answer)))) / check.Length;
        Console.WriteLine($"{name} after {scenesMade} scenes: loss {loss:0.0000}; "
            + $"hopeless: {Hopeless(true):0.00%} of the attacks, {Hopeless(false):0%} of the rest");

        double Hopeless(bool begins) => answers[begins].Average(answer => answer <= Ear.Hopeless ? 1 : 0);
    }
}
