namespace Vesk.Hear;

/// <summary>Makes the judge's two nets in two rounds: a short first one shows the second which examples are hard.</summary>
static class Training
{
    const int Threads = 2;
    const int MadeInstruments = 96;
    const int FirstRoundScenes = 240;

    public static void Run(InstrumentLibrary library, string folder, int scenes)
    {
        var sampled = library.Load("train");
        var made = Enumerable.Range(0, MadeInstruments).Select(seed => MadeStrings.Make(new Random(seed))).ToArray();
        var band = library.LoadBand();

        Example[] Draw(int firstSeed, int count, Net? earlier) =>
        [
            .. Enumerable.Range(firstSeed, count).AsParallel().AsOrdered().WithDegreeOfParallelism(Threads).SelectMany(seed =>
            {
                var random = new Random(seed);
                var instrument = random.Sometimes(0.7) ? random.OneOf(sampled) : random.OneOf(made);
                instrument = random.Sometimes(0.6) ? instrument.Vary(random) : instrument;
                return new Examples(Scene.Make(AnySetting(random), instrument, band, random), earlier, random).Draw();
            }),
        ];

        var first = Draw(0, FirstRoundScenes, null);
        var quick = Fit(first, folder, epochs: 5);
        Fit([.. Draw(FirstRoundScenes, scenes, quick), .. first], folder, epochs: 10);
    }

    static Setting AnySetting(Random random)
    {
        var style = random.OneOf([.. Enum.GetValues<Style>(), Style.Melody, Style.Strummed, Style.Strummed]);
        var surroundings = random.OneOf(Enum.GetValues<Surroundings>());
        var setting = new Setting(style, surroundings) { OtherBody = random.Sometimes(0.5) };
        return random.Sometimes(0.35)
            ? setting with { BandDb = random.Between(-20, 4), Silent = random.Sometimes(0.2) }
            : setting;
    }

    static Net Fit(Example[] examples, string folder, int epochs)
    {
        Console.WriteLine($"{examples.Length} examples, {examples.Count(example => example.Begins)} of them attacks");
        var careful = Task.Run(() => new Trainer(Features.CarefulCount, 192, 64).Fit(examples, epochs, "careful"));
        var quick = new Trainer(Features.QuickCount, 96, 64).Fit(examples, epochs * 3 / 2, "quick");
        quick.Save(Path.Combine(folder, "quick.net"));
        careful.Result.Save(Path.Combine(folder, "careful.net"));
        return quick;
    }
}
