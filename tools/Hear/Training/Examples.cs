/*
 * Turns a scene into weighted training examples. Draw takes the questions in the order of their
 * frames, feeds the listener just far enough for each, has Truth answer it and describes its
 * notes. A single throw of the dice decides whether it is kept. The spectra, the buffer of values
 * and the targets belong to the instance, and the steps share them.
 */
namespace Vesk.Hear;

/// <summary>Hears a scene as the engine does, and keeps those questions about it from which there is most to learn.</summary>
/// <param name="nets">The nets so far. Of what they find easy only a few examples are kept, which then weigh more.</param>
sealed class Examples(Scene scene, Nets? nets, Random random)
{
    const float LeastChance = 0.04f;
    /// <summary>
    /// An error of 1/30 or more is kept for certain; one of 0.01 has a chance of 0.3 and then
    /// weighs 3.3.
    /// </summary>
    const float ChancePerError = 30;

    readonly Spectra spectra = new(new Listener());
    readonly float[] values = new float[Nets.DescriptionLength];
    readonly Dictionary<string, Target[]> targets = [];

    public IEnumerable<Example> Draw()
    {
        var truth = new Truth(scene);
        var outline = new Outline(spectra);
        var closeUp = new CloseUp(spectra);
        foreach (var (frame, chord) in new Questions(scene, truth, random).ThinkUp())
        {
            // The listener only moves forward, so the questions must come sorted by frame.
            while (!spectra.Cover(frame, careful: true))
                Feed(spectra.Listener);
            var example = truth.About(frame * Listener.FrameSeconds, chord);
            var dice = random.NextDouble();
            var notes = TargetsOf(chord);
            var isHopeless = nets is not null && example.IsPlayed != true && !notes.Any(HasChance);
            // The same throw is used again below: a question that can't get more than LeastChance
            // is dropped here, before the work of describing it.
            if (dice > LeastChance && (isHopeless || example.IsPlayed is null))
                continue;

            var summaries = new float[notes.Length * Nets.NoteSummary];
            for (var i = 0; i < notes.Length; i++)
            {
                closeUp.Describe(frame, notes[i], careful: true, values);
                outline.Describe(frame, notes[i], values.AsSpan(^Outline.Count..));
                example.Notes[i] = example.Notes[i] with { Description = Example.Pack(values) };
                // The careful description is already packed into an array of its own, so the nets
                // can judge the quick one in this buffer.
                CloseUp.MakeQuick(values);
                nets?.Summarise(values, summaries.AsSpan(i * Nets.NoteSummary, Nets.NoteSummary));
            }
            var chance = isHopeless || example.IsPlayed is null ? LeastChance : ChanceOf(example, summaries);
            if (dice < chance)
                yield return example with { Weight = 1 / chance };

            bool HasChance(Target target)
            {
                outline.Describe(frame, target, values.AsSpan(..Outline.GlanceCount));
                return nets!.GlanceAt(values) > Nets.Hopeless;
            }
        }
    }

    float ChanceOf(Example example, float[] summaries) => nets is null
        ? 1
        : Math.Clamp(ChancePerError * Math.Abs(Shard.Error(nets.Conclude(summaries).Score, example.IsPlayed)), LeastChance, 1);

    Target[] TargetsOf(int[] chord)
    {
        var key = string.Join(' ', chord);
        return targets.GetValueOrDefault(key) ?? (targets[key] = [.. chord.Select(midi => new Target(midi, chord))]);
    }

    void Feed(Listener listener)
    {
        while (listener.Reference.Count < listener.ReferenceNeeded)
        {
            var index = listener.Reference.Count + Listener.ReferenceLead;
            // Without a track the comparison with null is false, so zeros are fed, as they are
            // past the track's end.
            listener.Reference.Add(index < scene.Track?.Length ? scene.Track[index] : 0);
        }
        listener.Hear(scene.Microphone.AsSpan((int)listener.Count, Listener.Hop));
    }
}
