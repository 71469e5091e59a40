/*
 * Turns the spectra around one frame into 928 numbers per chord string: 12 slots of 72 for its
 * partials, then 64 for wrong notes. Describe first stores the frame and the level of the chord's
 * loudest partial, which the private helpers then read, so calls on one instance must not overlap.
 * Each partial's peak is sought near its expected pitch, followed through earlier and later
 * frames, and set against what other strings' partials would predict. Covers tells beforehand
 * whether enough has been heard.
 */
namespace Vesk.Hearing;

/// <summary>
/// What <see cref="ChordNets"/> is told about each string of a chord: how its partials came about and ring on, beside those other
/// strings that could imitate them. Any change here calls for `Hear train-chords`.
/// </summary>
sealed class ChordView(Spectra spectra, int[] chord)
{
    public const int Partials = 12;
    public const int PartialLength = 72;
    public const int RestLength = 64;
    public const int Length = Partials * PartialLength + RestLength;

    /// <summary>Frames after a string is struck for which its whole attack is in view.</summary>
    public const int FramesBack = 24;

    /// <summary>
    /// With the next two constants, lag 0 lies 36 frames before the described one, lag 9 on it and
    /// lag 15 24 frames after it.
    /// </summary>
    const int Lags = 16;
    const int FirstLag = -36;
    const int LagStep = 4;
    const int LaterFrames = 14;
    const int DriftFrames = 4;

    readonly ChordString[] strings = [.. chord.Select(midi => new ChordString(midi, chord))];
    long frame;
    float loudest;

    /// <summary>
    /// SteadyFrames comes on top of FramesBack, so that a string struck up to 24 frames ago is
    /// still compared with the sound before its stroke.
    /// </summary>
    long Before => frame - FramesBack - Spectra.SteadyFrames;

    /// <summary>
    /// The steady spectra are read no further ahead than LaterFrames, so the window there must end
    /// within the samples heard.
    /// </summary>
    public bool Covers(long at) => spectra.Steady.End(at + LaterFrames) <= spectra.Listener.Count;

    /// <summary>Describes one string after the other.</summary>
    public void Describe(long at, Span<float> values)
    {
        frame = at;
        // One maximum for the whole chord keeps the levels of different strings comparable.
        loudest = Contrast.Floor;
        foreach (var one in strings)
        {
            foreach (var partial in one.Partials)
                loudest = Math.Max(loudest, Steady(frame, partial.Hertz * spectra.Tuning));
        }
        for (var i = 0; i < strings.Length; i++)
        {
            var description = values.Slice(i * Length, Length);
            for (var number = 0; number < Partials; number++)
            {
                var features = new FeatureWriter(description.Slice(number * PartialLength, PartialLength));
                // Partials from HighestHertz up write nothing, but keep their slot, so that the
                // later values stay in position.
                if (strings[i].Partials[number] is { Hertz: < ChordString.HighestHertz } partial)
                    Describe(partial, ref features);
                features.ClearRest();
            }
            var rest = new FeatureWriter(description[^RestLength..]);
            // One value here and 4 per wrong note: 64 has room for 15 of them, as 1 + 4 * 15 = 61.
            rest.Add(strings[i].Place);
            foreach (var wrong in strings[i].WrongNotes)
                DescribeWrong(wrong, ref rest);
            rest.ClearRest();
        }
    }

    void Describe(ChordString.Partial partial, ref FeatureWriter features)
    {
        var hertz = partial.Hertz * spectra.Tuning;
        var (top, power) = Top(hertz);
        var offset = Offset(frame, top, hertz);
        features.Add(partial.Place);
        features.AddLevel(power, loudest);
        features.AddRatio(Steady(frame + LaterFrames, top), power);
        features.AddRatio(power, Steady(Before, top));
        // A semitone and half a semitone below and above, to show whether the peak stands out from
        // its surroundings.
        foreach (var beside in (ReadOnlySpan<float>)[0.944f, 0.972f, 1.029f, 1.059f])
            features.AddLevel(Steady(frame, hertz * beside), loudest);
        features.Add(offset);
        // Offset looks DriftFrames ahead, so this reads frames 10 and 14 and stays within what
        // Covers checks.
        features.Add(Offset(frame + LaterFrames - DriftFrames, top, hertz) - offset);
        DescribeImitators(partial, power, offset, ref features);

        for (var i = 0; i < Lags; i++)
            features.AddRatio(Course(i, hertz), power);
        for (var i = 1; i < Lags; i++)
            features.Add(3 * spectra.Course.Drift(FrameOf(i - 1), FrameOf(i), top));
    }

    /// <summary>What the other strings that have a partial here would make of it, judging by their partials beside it.</summary>
    void DescribeImitators(ChordString.Partial partial, float power, float offset, ref FeatureWriter features)
    {
        // Starting at the floor keeps the ratios below finite; without imitators, later / expected
        // is 1.
        float expected = Contrast.Floor, later = Contrast.Floor, before = Contrast.Floor, offsets = 0;
        Span<float> course = stackalloc float[Lags];
        course.Fill(Contrast.Floor);
        foreach (var (first, second) in partial.Imitators)
        {
            var (topA, a) = Top(first * spectra.Tuning);
            var (topB, b) = Top(second * spectra.Tuning);
            // The geometric mean of a pair stands for the partial they predict: powers of 4e-6 and
            // 1e-6 give 2e-6.
            var level = MathF.Sqrt(a * b);
            expected += level;
            later += MathF.Sqrt(Steady(frame + LaterFrames, topA) * Steady(frame + LaterFrames, topB));
            before += MathF.Sqrt(Steady(Before, topA) * Steady(Before, topB));
            // Weighted by level, so that dividing by expected gives a mean: offsets of 1 and 3 in
            // a single pair come to about 2.
            offsets += level / 2 * (Offset(frame, topA, first * spectra.Tuning) + Offset(frame, topB, second * spectra.Tuning));
            for (var i = 0; i < Lags; i++)
                course[i] += MathF.Sqrt(Course(i, first * spectra.Tuning) * Course(i, second * spectra.Tuning));
        }
        var areThere = partial.Imitators.Length > 0;
        features.AddRatio(power, expected);
        features.AddRatio(later, expected);
        features.AddRatio(expected, before);
        // Without imitators the string's own offset would pass for a difference.
        features.Add(areThere ? offset - offsets / expected : 0);
        foreach (var level in course)
            features.AddRatio(level, expected);
    }

    /// <summary>How much a wrong note's partials have risen, and how loud they are, where no right string hides them.</summary>
    void DescribeWrong(float[] partials, ref FeatureWriter features)
    {
        float rise = 0, level = 0, both = 0;
        foreach (var hertz in partials)
        {
            var (top, power) = Top(hertz * spectra.Tuning);
            // Reaches 1 at a rise of 15 dB, a power ratio of about 32; a falling tone counts as 0.
            var risen = Math.Clamp(MathF.Log10(power / Steady(Before, top)) / 1.5f, 0, 1);
            // Runs from 0 at 50 dB below the loudest partial to 1 at 20 dB below it: a ratio of
            // 1e-2 gives -2/3 + 5/3 = 1.
            var loud = Math.Clamp(MathF.Log10(power / loudest) / 3 + 5 / 3f, 0, 1);
            rise += risen;
            level += loud;
            both += risen * loud;
        }
        // Makes means from 0 to 2 of the sums, whatever the number of partials; with none, the Max
        // prevents a division by zero.
        var scale = 2f / Math.Max(1, partials.Length);
        features.Add(scale * rise);
        features.Add(scale * level);
        features.Add(scale * both);
        features.Add(partials.Length / 5f);
    }

    /// <summary>
    /// The added floor keeps silence above zero, for the divisions and logarithms that follow.
    /// </summary>
    static float Read(Spectrogram spectrogram, long at, float hertz) =>
        Contrast.Read(spectrogram[at].Power, hertz * spectrogram.BinsPerHertz) + Contrast.Floor;

    float Steady(long at, float hertz) => Read(spectra.Steady, at, hertz);

    float Course(int lag, float hertz) => Read(spectra.Course, FrameOf(lag), hertz);

    long FrameOf(int lag) => frame + FirstLag + lag * LagStep;

    /// <summary>The strongest tone within an eighth of a semitone or so: strings are stiff, and seldom quite in tune.</summary>
    (float Hertz, float Power) Top(float hertz)
    {
        const float Reach = 0.008f;

        var power = spectra.Steady[frame].Power;
        var bin = hertz * spectra.Steady.BinsPerHertz;
        var top = Math.Min((int)(bin + 0.5f), power.Length - 1);
        var last = Math.Min((int)(bin + Reach * bin + 0.5f), power.Length - 1);
        // The reach grows with pitch: around bin 50 it covers just that bin, around bin 100 bins
        // 99 to 101. On a tie the nearest bin stays.
        for (var other = (int)(bin - Reach * bin + 0.5f); other <= last; other++)
            top = power[other] > power[top] ? other : top;
        return (top / spectra.Steady.BinsPerHertz, power[top] + Contrast.Floor);
    }

    /// <summary>How far a tone lies from its place, in steps of 10 cents.</summary>
    float Offset(long at, float top, float hertz)
    {
        // An octave's 1200 cents over ln 2 make about 1731 cents per unit of relative deviation. A
        // tone 0.58 percent sharp thus gives about 1, and the clamp cuts at about 30 cents.
        const float TenCents = 173;

        // Phase drift in turns, divided by the seconds it took, is the distance in hertz from top,
        // which itself is just the centre of a bin.
        var offHertz = spectra.Steady.Drift(at, at + DriftFrames, top) / (DriftFrames * (float)Listener.FrameSeconds);
        return Math.Clamp(TenCents * ((top + offHertz) / hertz - 1), -3, 3);
    }
}
