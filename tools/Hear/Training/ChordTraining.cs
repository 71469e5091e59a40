/*
 * Draws labelled strums from many instruments, trains three nets on them together, and at
 * intervals saves the nets and prints how they do on a separate set. In each step the shards work
 * in parallel on shared layers, and only when all have finished does the descent change these from
 * the shards' passes. Examples are drawn once, before the first step, and kept in memory.
 */
namespace Vesk.Hear;

/// <summary>Makes the nets that hear a chord's strings, from strums right and wrong.</summary>
/// <param name="start">Nets to learn on from; null to begin anew.</param>
sealed class ChordTraining(InstrumentLibrary library, string folder, ChordNets? start)
{
    /// <summary>
    /// Fixed, with seeds 0 to 7, so that the examples picked don't depend on the number of
    /// processors.
    /// </summary>
    const int Shards = 8;
    const int BatchesInShard = 2;
    const int StrumsOfInstrument = 24;
    const int FramesOfStrum = 2;
    const int CheckStrums = 3000;
    /// <summary>
    /// Keeps the check's strums apart from those learnt from: firstSeed is below 2^24 and an int of
    /// strums makes at most 89 million groups, so learning seeds end near 106 million, well under
    /// 2^28.
    /// </summary>
    const int FirstCheckSeed = 1 << 28;
    const int Reports = 8;
    const float RateFromNothing = 0.004f;
    const float RateFromNets = 0.0015f;

    // The other instruments are few, and have few ukuleles among them.
    const double ShareOfNew = 0.25;
    const double ShareMadeUkulele = 0.2;
    const int FirstNewSeed = 10000;

    /// <summary>
    /// Draw calls Ask on several threads, and each needs a listener of its own. It is made on first
    /// use, since an initialiser would run for one thread only.
    /// </summary>
    [ThreadStatic]
    static Spectra? spectra;

    readonly Players learners = new(library);
    readonly List<Instrument> checkers = library.Load("check").FindAll(IsFretted);

    public void Run(int strums, int steps)
    {
        var check = Draw(CheckStrums, FirstCheckSeed, random => random.OneOf(checkers));

        // Nets that learn on meet other strums than those that they come from.
        var firstSeed = start is null ? 0 : BitConverter.SingleToInt32Bits(start.Chord.Layers[0].Biases[0]) >>> 8;
        var examples = Draw(strums, firstSeed, AnyInstrument);
        var random = new Random(1);

        // Of the last net's outputs only the first is used; the rest are there to fill the matrix.
        Layer[][] nets = start is not null ? [.. start.Each.Select(ToLayers)] :
        [
            Layer.Stack(random, ChordView.PartialLength, 64, ChordNets.PartialSummary),
            Layer.Stack(random, ChordNets.NoteInputs, 128, ChordNets.NoteSummary),
            Layer.Stack(random, ChordNets.ChordInputs, 64, Matrix.ColumnMultiple),
        ];
        ChordShard[] shards = [.. Enumerable.Range(0, Shards).Select(seed => new ChordShard(nets, new Random(seed)))];
        var descent = new Descent(nets, start is null ? RateFromNothing : RateFromNets);
        for (var step = 0; step < steps; step++)
        {
            Parallel.ForEach(shards, shard =>
            {
                for (var batch = 0; batch < BatchesInShard; batch++)
                    shard.Learn(examples);
            });
            descent.Step([.. shards.Select(shard => shard.Passes)], (double)step / steps);
            // With 1000 steps this saves after 125, 250 and so on, each time over the same file.
            // The steps must be no fewer than Reports; a multiple of it makes sure that the last
            // step is saved.
            if ((step + 1) % (steps / Reports) == 0)
                Save(new ChordNets(Layer.ToNet(nets[0]), Layer.ToNet(nets[1]), Layer.ToNet(nets[2])), check, step + 1);
        }
    }

    static Layer[] ToLayers(Net net) => [.. net.Layers.Select(layer => new Layer(layer))];

    static bool IsFretted(Instrument instrument) => instrument.Family != Family.Piano;

    /// <summary>
    /// Pianos are drawn again, new or not. A made ukulele keeps its samples and changes only its
    /// family.
    /// </summary>
    Instrument AnyInstrument(Random random)
    {
        while (true)
        {
            var instrument = random.Sometimes(ShareOfNew)
                ? MadeStrings.Make(random.Next(FirstNewSeed, int.MaxValue)) : learners.Any(random);
            if (IsFretted(instrument))
                return random.Sometimes(ShareMadeUkulele) ? instrument with { Family = Family.Ukulele } : instrument;
        }
    }

    /// <summary>
    /// Each group has its own seed and slot, so the result is the same in whatever order threads
    /// finish. The count is rounded down to whole groups: 3000 strums are 125 instruments with 24
    /// each.
    /// </summary>
    static ChordExample[] Draw(int strums, int firstSeed, Func<Random, Instrument> player)
    {
        var drawn = new ChordExample[strums / StrumsOfInstrument][];
        Parallel.For(0, drawn.Length, new() { MaxDegreeOfParallelism = Environment.ProcessorCount }, index =>
        {
            var random = new Random(firstSeed + index);
            var instrument = player(random);
            drawn[index] = [.. Enumerable.Range(0, StrumsOfInstrument).SelectMany(_ => Ask(new Strum(instrument, random)))];
        });
        return [.. drawn.SelectMany(examples => examples)];
    }

    static List<ChordExample> Ask(Strum strum)
    {
        // Half a second in whole hops, so that start is an exact frame. The silence parts this
        // strum from the last one on the same thread, which went into the same listener.
        const int Pause = Listener.Rate / 2 / Listener.Hop * Listener.Hop;

        spectra ??= new Spectra(new Listener());
        var clean = spectra.Listener.Clean;
        clean.Add(new float[Pause]);
        var start = clean.Count / Listener.Hop;
        var played = 0;
        var examples = new List<ChordExample>();
        var views = strum.Asked.ConvertAll(chord => (Chord: chord, View: new ChordView(spectra, Strum.PitchesOf(chord))));
        // Sound can only be appended, so the frames go in ascending order; otherwise the earlier
        // one would be described with later sound already there.
        foreach (var frame in Enumerable.Range(0, FramesOfStrum).Select(_ => strum.AnyFrame()).Order())
        {
            // Feeds only as much as the frame needs, going by the first chord's view for all. The
            // strum's sound must reach that far, or the slice throws.
            for (; !views[0].View.Covers(start + frame); played += Listener.Hop)
                clean.Add(strum.Sound.AsSpan(played, Listener.Hop));
            foreach (var (chord, view) in views)
            {
                var values = new float[Strum.PitchesOf(chord).Length * ChordView.Length];
                view.Describe(start + frame, values);
                var notes = values.Chunk(ChordView.Length).Select(Example.Pack);
                examples.Add(new ChordExample([.. notes], strum.Truth(chord, frame)));
            }
        }
        return examples;
    }

    /// <summary>Also tells how they do on instruments that they don't learn from.</summary>
    void Save(ChordNets nets, ChordExample[] check, int step)
    {
        nets.Save(Path.Combine(folder, "chord.net"));
        // Answer runs on several threads at once with the same nets. Notes whose truth is null
        // count for neither share.
        var answers = check.AsParallel().SelectMany(example =>
        {
            var odds = new float[example.Notes.Length];
            nets.Answer(example.Describe(), odds);
            return odds.Zip(example.Sound).Where(one => one.Second is not null);
        }).ToLookup(one => one.Second == true, one => one.First);
        // Odds above 0 count as hearing the string, so good nets bring the first share near 100%
        // and the second near 0%. The check needs notes of both kinds, as Average throws on an
        // empty group.
        double Heard(bool sounds) => answers[sounds].Average(odds => odds > 0 ? 1 : 0);
        Console.WriteLine($"after {step} steps: hears {Heard(true):0.00%} of the strings that sound, and {Heard(false):0.00%} of the rest");
    }
}
