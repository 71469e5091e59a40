namespace Vesk.Hear;

/// <summary>
/// Draws examples from a scene: its attacks, and above all the moments and pitches that could be taken for them.
/// </summary>
/// <param name="glance">Once there is one, only what passes it is drawn: the dearer nets never meet anything else.</param>
sealed class Examples(Scene scene, Net? glance, Random random)
{
    const double Near = 0.008;
    const double Far = 0.022;
    const double Strum = 0.095;
    const double Foreseen = 0.035;

    readonly List<(long Frame, int Midi, int[] Chord, bool Begins)> questions = [];

    public List<Example> Draw()
    {
        foreach (var note in scene.Notes)
            AskAround(note.Written);
        foreach (var note in scene.Notes.Where(note => note.Outcome == Outcome.OneWrongString))
            AskAboutSlip(note);
        foreach (var stroke in scene.Strokes.Where(stroke => stroke.Hammered))
            AskOnTheWay(stroke);
        var last = double.MinValue;
        foreach (var time in scene.Strokes.Select(stroke => stroke.Time))
        {
            if (time > last + 0.03)
                AskForOthers(time, scene.Strokes.FindAll(other => other.Time >= time && other.Time < time + Strum));
            last = time;
        }
        return Describe();
    }

    void AskAround(Written written)
    {
        var chord = written.Pitches;
        var nearby = scene.Strokes.FindAll(stroke => Math.Abs(stroke.Time - written.Time) < 0.3);
        foreach (var midi in chord.OrderBy(_ => random.Next()).Take(4))
        {
            foreach (var stroke in nearby.Where(stroke => stroke.Midi == midi))
            {
                Ask(stroke.Time + random.Between(-Near, Near), midi, chord);
                Ask(stroke.Time + random.Between(-Near, Near), midi, chord);
                Ask(stroke.Time + random.OneOf(-1, 1) * random.Between(Far, 0.08), midi, chord);
            }
            for (var i = 0; i < (glance is null ? 1 : 10); i++)
            {
                Ask(written.Time + random.Between(-0.25, 0.25), midi, chord);
                if (scene.Track is not null)
                    Ask(written.Time + random.Between(-0.01, 0.1), midi, chord);
            }
            foreach (var stroke in nearby.OrderBy(_ => random.Next()).Take(3))
                Ask(stroke.Time + random.Between(-0.015, 0.015), midi, chord);
        }
    }

    void AskForOthers(double time, List<Stroke> struck)
    {
        int[] played = [.. struck.Select(stroke => stroke.Midi).Distinct()];
        for (var i = 0; i < (glance is null ? 4 : 10); i++)
        {
            var stroke = random.OneOf(struck);
            var when = stroke.Time + random.Between(-Near, Near);
            var step = random.OneOf(-1, 1, -1, 1, -2, 2, -12, 12, -12, 12, -7, 7, -5, 5, -3, 3, -4, 4, -19, 19, 24);
            var dice = random.NextDouble();
            if (played.Length == 1 && dice < 0.15)
                AskAsPicked(when, stroke.Midi);
            else if (played.Length == 1 || dice < 0.2)
                Ask(when, stroke.Midi + (dice < 0.1 ? 0 : step), null);
            else if (dice < 0.35)
                AskInStrum(struck, when, stroke.Midi + step % 12, played.Select(midi => midi + step % 12));
            else if (dice < 0.5)
            {
                var added = stroke.Midi + random.OneOf(-1, 1) * random.OneOf(3, 4, 5, 7, 7, 8, 9);
                AskInStrum(struck, when, added, played.Append(added));
            }
            else
            {
                var changed = stroke.Midi + random.OneOf(-1, 1, -1, 1, -2, 2);
                AskInStrum(struck, when, changed, played.Select(midi => midi == stroke.Midi ? changed : midi));
            }
        }

        Ask(time + random.Between(-Near, Near), random.Next(36, 97), null);

        // What was really played, right or wrong, is as good an example as what was written.
        Ask(time + random.Between(-Near, Near), played[0], played);
    }

    /// <summary>Also when the other strings begin, for the judge takes each string's best moment in the whole strum.</summary>
    void AskInStrum(List<Stroke> struck, double time, int midi, IEnumerable<int> chord)
    {
        int[] pitches = [.. chord.Distinct()];
        Ask(time, midi, pitches);
        Ask(random.OneOf(struck).Time + random.Between(-Near, Near), midi, pitches);
        Ask(struck[0].Time + random.Between(-Far, Strum), midi, pitches);
    }

    /// <summary>The missing string has often rung until a moment ago, which hides that it is missing.</summary>
    void AskAboutSlip(Played note)
    {
        var struck = scene.Strokes.FindAll(stroke => stroke.Time >= note.Onset && stroke.Time <= note.LastOnset);
        foreach (var stroke in struck)
        {
            foreach (var missing in note.Written.Pitches.Except(note.Pitches))
                AskInStrum(struck, stroke.Time + random.Between(-Near, Near), missing, note.Written.Pitches);
            Ask(stroke.Time + random.Between(-Near, Near), stroke.Midi, [.. note.Pitches.Distinct()]);
        }
    }

    /// <summary>A fret that a slide passes on its way is not played.</summary>
    void AskOnTheWay(Stroke arrival)
    {
        for (var i = 0; i < 6; i++)
            Ask(arrival.Time - random.Between(0.01, 0.09), arrival.Midi + random.OneOf(-1, 1, -1, 1, -2, 2), null);
    }

    /// <summary>One string of a chord that is picked, and another that is not.</summary>
    void AskAsPicked(double time, int midi)
    {
        var shape = new Composer(Family.Guitar, random).Chord().Select(note => note.Midi).Distinct().ToArray();
        var shift = midi - random.OneOf(shape);
        int[] chord = [.. shape.Select(note => note + shift)];
        Ask(time, midi, chord);
        Ask(time, random.OneOf(chord), chord);
    }

    /// <summary>Moments at which neither answer would be wrong are not asked about.</summary>
    void Ask(double time, int midi, int[]? chord)
    {
        chord ??= [midi];
        var frame = (long)Math.Round(time / Listener.FrameSeconds);
        time = frame * Listener.FrameSeconds;
        if (frame < 0 || time > Scene.Seconds - 0.3 || chord.Any(note => note is < 33 or > 100))
            return;
        var nearby = scene.Strokes.FindAll(stroke => Math.Abs(stroke.Time - time) < Strum);
        double Distance(Func<Stroke, bool> which) =>
            nearby.Where(which).Min(stroke => (double?)Math.Abs(stroke.Time - time)) ?? 1;
        var own = Distance(stroke => stroke.Midi == midi);
        var inItsStrum = chord.Length > 1 && Distance(stroke => chord.Contains(stroke.Midi)) < Far
            && nearby.Exists(stroke => stroke.Midi == midi && stroke.Time < time + Foreseen);
        var misfingered = Distance(stroke => Math.Abs(stroke.Midi - midi) <= 2 && !chord.Contains(stroke.Midi)) < Strum;
        var doubled = !misfingered && Distance(stroke => midi - stroke.Midi is 12 or 24 && chord.Contains(stroke.Midi)) < Far;
        if (own <= Near || own > Far && !inItsStrum && !doubled)
            questions.Add((frame, midi, chord, own <= Near));
    }

    List<Example> Describe()
    {
        var listener = new Listener();
        var features = new Features(listener);
        var (examples, values) = (new List<Example>(), new float[Features.CarefulCount]);
        var glimpse = new float[Features.GlanceCount];
        var targets = new Dictionary<string, Target>();
        foreach (var (frame, midi, chord, begins) in questions.OrderBy(question => question.Frame))
        {
            while (!features.CanDescribeCarefully(frame))
                Feed(listener);
            var key = $"{midi}:{string.Join(' ', chord)}";
            var target = targets.GetValueOrDefault(key) ?? (targets[key] = new Target(midi, chord));
            features.Describe(frame, target, glimpse);
            if (glance is null)
                examples.Add(Example.Of(glimpse, begins));
            else if (glance.Run(glimpse) > Ear.Hopeless)
            {
                features.Describe(frame, target, values);
                examples.Add(Example.Of(values, begins));
            }
        }
        return examples;
    }

    void Feed(Listener listener)
    {
        while (listener.Reference.Count < listener.ReferenceNeeded)
        {
            var index = listener.Reference.Count + Listener.ReferenceLead;
            listener.Reference.Add(index < scene.Track?.Length ? scene.Track[index] : 0);
        }
        listener.Hear(scene.Microphone.AsSpan((int)listener.Count, Listener.Hop));
    }
}
