namespace Vesk.Hear;

/// <summary>Fits the judge's nets to examples, on all cores.</summary>
sealed class Trainer
{
    const int Shards = 8;
    const int BatchesInShard = 4;
    const float RateFromNothing = 0.005f;
    const float RateFromNets = 0.0007f;

    readonly Layer[][] nets;
    readonly Shard[] shards;
    readonly float[] mean;
    readonly Descent descent;

    /// <param name="some">Enough examples to tell the mean of each input.</param>
    /// <param name="start">Nets to learn on from; null to begin anew.</param>
    public Trainer(IEnumerable<Example> some, Nets? start)
    {
        var random = new Random(1);
        mean = MeanOf([.. some.SelectMany(example => example.Notes).Take(20000)]);

        // Of the outputs of the glance and the chord net only the first are used; the rest are there to fill the matrix.
        nets = start is not null ? [.. start.Each.Zip(Means(), ToLayers)] :
        [
            Layer.Stack(random, Outline.GlanceCount, 64, 32, Matrix.ColumnMultiple),
            Layer.Stack(random, CloseUp.Count, 96, 96, Nets.PartialSummary),
            Layer.Stack(random, Nets.NoteInputs, 192, 128, Nets.NoteSummary),
            Layer.Stack(random, 2 * Nets.NoteSummary, 64, 64, Matrix.ColumnMultiple),
        ];
        descent = new Descent(nets, start is null ? RateFromNothing : RateFromNets);
        shards = [.. Enumerable.Range(0, Shards).Select(seed => new Shard(nets, mean, new Random(seed)))];
    }

    /// <summary>Learns from examples picked at random, while the course goes from one share of its length to another.</summary>
    public void Fit(IReadOnlyList<Example> examples, int steps, double from, double to)
    {
        for (var step = 0; step < steps; step++)
        {
            Parallel.ForEach(shards, shard =>
            {
                for (var batch = 0; batch < BatchesInShard; batch++)
                    shard.Learn(examples);
            });
            descent.Step([.. shards.Select(shard => shard.Passes)], double.Lerp(from, to, (double)step / steps));
        }
    }

    /// <summary>The engine does not subtract the mean, so the first biases take it up.</summary>
    public Nets ToNets()
    {
        Net[] finished = [.. nets.Zip(Means(), ToNet)];
        return new Nets(finished[0], finished[1], finished[2], finished[3]);
    }

    /// <summary>What each net's inputs are lessened by.</summary>
    float[][] Means()
    {
        var outline = mean[^Outline.Count..];
        return
        [
            outline[..Outline.GlanceCount], mean[..CloseUp.Count], [.. new float[Nets.NoteInputs - Outline.Count], .. outline], [],
        ];
    }

    static Layer[] ToLayers(Net net, float[] mean)
    {
        Layer[] layers = [.. net.Layers.Select(layer => new Layer(layer))];
        for (var unit = 0; unit < layers[0].Units; unit++)
            layers[0].Biases[unit] += Dsp.Dot(mean, layers[0].Turned.AsSpan(unit * layers[0].Inputs));
        return layers;
    }

    static Net ToNet(Layer[] layers, float[] mean)
    {
        var net = Layer.ToNet(layers);
        var (weights, biases) = net.Layers[0];
        for (var unit = 0; unit < biases.Length; unit++)
            biases[unit] -= Dsp.Dot(mean, weights.AsSpan(unit * layers[0].Inputs));
        return net;
    }

    /// <summary>All partials go through one net, so they all get the mean of the third.</summary>
    static float[] MeanOf(Example.Note[] notes)
    {
        var mean = new float[Nets.DescriptionLength];
        var values = new float[Nets.DescriptionLength];
        foreach (var note in notes)
        {
            Shard.Unpack(note.Description, values);
            CloseUp.MakeQuick(values);
            Dsp.Add(values, mean, 1f / notes.Length);
        }
        var third = mean[(2 * CloseUp.Count)..(3 * CloseUp.Count)];
        return [.. Target.Multiples.SelectMany(_ => third), .. mean[^Outline.Count..]];
    }
}
