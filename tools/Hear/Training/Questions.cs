/*
 * Collects moments and chords to ask about, many of them wrong on purpose. ThinkUp goes through
 * written notes, gestures, strokes that end and words, and passes each idea to Ask, which drops
 * what is out of range and stores the rest in asked. No answer is stored with them, since a random
 * chord may happen to be right. The list isn't emptied, so an instance serves a single call of
 * ThinkUp.
 */
namespace Vesk.Hear;

/// <summary>Thinks up questions about a scene: its attacks, and above all what could be taken for them.</summary>
sealed class Questions(Scene scene, Truth truth, Random random)
{
    /// <summary>
    /// Repeats act as weights: of 23 entries six are a semitone off and four an octave, and none is
    /// zero.
    /// </summary>
    static readonly int[] WrongSteps = [-1, 1, -1, 1, -1, 1, -2, 2, -12, 12, -12, 12, -7, 7, -5, 5, -3, 3, -4, 4, -19, 19, 24];

    readonly List<(long Frame, int[] Chord)> asked = [];

    /// <summary>In the order of their frames.</summary>
    public IEnumerable<(long Frame, int[] Chord)> ThinkUp()
    {
        foreach (var note in scene.Notes)
            AskAround(note.Written);
        foreach (var gesture in truth.Gestures)
        {
            int[] played = [.. gesture.Select(stroke => stroke.Midi).Distinct()];
            Ask(During(gesture), played);
            Ask(During(gesture), played);
            Ask(During(gesture), [random.Next(36, 97)]);
            for (var i = 0; i < (played.Length == 1 ? 14 : 8); i++)
                Ask(During(gesture), played.Length == 1 ? InPlaceOfNote(played[0]) : InPlaceOfChord(played));
            if (played.Length > 1)
            {
                var one = random.OneOf(gesture);
                // One string alone, either as it was played or off by a wrong step.
                Ask(one.Time + random.Between(-Truth.Near, Truth.Near), [one.Midi + random.OneOf(0, random.OneOf(WrongSteps))]);
            }

            // A fret that a slide passes on its way is not played.
            for (var i = 0; i < 6 && gesture[0].Hammered; i++)
                Ask(gesture[0].Time - random.Between(0.01, 0.09), [played[0] + random.OneOf(-1, 1, -1, 1, -2, 2)]);
        }

        // A string that stops is not struck.
        foreach (var stroke in scene.Strokes.Where(stroke => stroke.Duration < 2))
        {
            for (var i = 0; i < 2; i++)
                Ask(stroke.Time + stroke.Duration + random.Between(-0.02, 0.05), [stroke.Midi]);
        }
        foreach (var word in scene.Words)
        {
            // The inner choice of the upper limit crowds the questions into the first tenth of a
            // second after a word.
            for (var i = 0; i < 60; i++)
                Ask(word + random.Between(0.02, random.OneOf(0.1, 0.3)), [random.Next(43, 82)]);
        }
        return asked.OrderBy(question => question.Frame);
    }

    void AskAround(Written written)
    {
        foreach (var gesture in truth.Gestures.Where(gesture => Math.Abs(gesture[0].Time - written.Time) < 0.3))
        {
            // Three questions for a gesture within 0.1 s of the written time, two for one within
            // 0.3 s.
            for (var i = Math.Abs(gesture[0].Time - written.Time) < 0.1 ? 3 : 2; i > 0; i--)
                Ask(During(gesture), written.Pitches);
        }
        for (var i = written.Notes.Length > 1 ? 5 : 12; i > 0; i--)
        {
            Ask(written.Time + random.Between(-0.25, 0.3), written.Pitches);
            if (scene.Track is not null)
                Ask(written.Time + random.Between(-0.01, 0.16), written.Pitches);
        }
    }

    /// <summary>
    /// The strokes must be in order of time, since the last one marks where the gesture is
    /// complete.
    /// </summary>
    double During(Stroke[] gesture) => random.Sometimes(0.75)
        ? gesture[^1].Time + random.Between(-Truth.Near, Truth.Near)
        : random.Between(gesture[0].Time - 0.035, gesture[^1].Time + 0.06);

    /// <summary>Another note, or a chord of which this is one string.</summary>
    int[] InPlaceOfNote(int midi)
    {
        if (random.Sometimes(0.93))
            return [midi + random.OneOf(WrongSteps)];
        var shape = AnyChord();
        // Moves the shape so that a random note of it falls on midi: for 64, with 47 picked from
        // 40 47 52, it becomes 57 64 69.
        var shift = midi - random.OneOf(shape);
        return [.. shape.Select(note => note + shift)];
    }

    int[] InPlaceOfChord(int[] played)
    {
        var one = random.OneOf(played);
        var step = random.OneOf(-1, 1, -1, 1, -1, 1, -2, 2, -2, 2, -3, 3, -4, 4);
        // One number is drawn and the limits add up, so the arms get 20, 10, 5, 5, 10, 15 and 35%.
        // With two notes the guard fails and the last arm gets 50%.
        return random.NextDouble() switch
        {
            < 0.2 => [.. played.Select(midi => midi + step)],
            < 0.3 => AnyChord(),
            < 0.35 => [.. played, Beside(one)],
            < 0.4 => [.. played, Beside(one), Beside(random.OneOf(played))],
            < 0.5 => [.. played.Order().Skip(1)],
            < 0.65 when played.Length > 2 => [.. played.Select(midi => midi == one ? Doubling(played, one) : midi)],
            _ => [.. played.Select(midi => midi == one ? midi + step : midi)],
        };
    }

    int Beside(int midi) => midi + random.OneOf(-1, 1) * random.OneOf(3, 4, 5, 7, 7, 8, 9, 12);

    /// <summary>A note beside a string that only doubles another: the slip is then told by nothing but the wrong note.</summary>
    int Doubling(int[] played, int one) =>
        new[] { -1, 1, -2, 2 }.Select(step => one + step)
        .FirstOrDefault(midi => played.Any(other => (midi - other) % 12 == 0), one + random.OneOf(-1, 1));

    int[] AnyChord() => [.. new Composer(random.OneOf(Family.Guitar, Family.Ukulele), random).Chord().Select(note => note.Midi)];

    void Ask(double time, int[] chord)
    {
        // One note out of range drops the whole question. The margin at the end leaves some of the
        // scene to feed to the listener beyond the frame.
        if (time is >= 0 and < Scene.Seconds - 0.3 && chord.All(midi => midi is >= 33 and <= 100))
            asked.Add(((long)Math.Round(time / Listener.FrameSeconds), [.. chord.Distinct()]));
    }
}
