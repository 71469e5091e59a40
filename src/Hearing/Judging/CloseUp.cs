/*
 * Fills one row of 128 numbers per multiple of a note's pitch, from spectra with windows of
 * several lengths. Describe stores the frame and the loudest partial, then refills places with the
 * frequencies around each multiple, and the helpers read these fields, so calls on one instance
 * must not overlap. The helpers append to the row in a fixed order: spectrum, course, echo and,
 * for a careful look, what follows. As values are known by position alone, adding or reordering
 * one shifts those after it.
 */
namespace Vesk.Hearing;

/// <summary>
/// What the nets are told about each of a note's <see cref="Target.Multiples"/> at a frame, in the same form for all of them.
/// Any change here calls for `Hear train`.
/// </summary>
sealed class CloseUp(Spectra spectra)
{
    /// <summary>The values of a quick look; a careful one adds the rest.</summary>
    public const int QuickCount = 110;
    /// <summary>
    /// The 18 values beyond QuickCount are those of DescribeWhatFollows: a flag, 8 and 6 from
    /// AddLong, and 3 more. MakeQuick relies on their coming last.
    /// </summary>
    public const int Count = 128;

    const int Near = 3;
    const int Middle = 5;
    const int Wide = 7;

    // Frames by which the long window begins earlier, so that it ends with the brief one.
    const int LongLag = -6;

    /// <summary>
    /// Refilled for each row. Entry 0 serves as the tone itself, and Near, Middle and Wide take
    /// that many entries from the front, so the order of Target.Surroundings matters and it needs
    /// at least 7.
    /// </summary>
    readonly float[] places = new float[Target.Surroundings.Length];
    long frame;
    float loudest;

    /// <summary>
    /// Lags run from late to early, which AddCourse needs for its phases. A list of n lags yields n
    /// levels and, with phase, n - 1 drifts: 21 values here.
    /// </summary>
    static ReadOnlySpan<int> BriefLags => [0, -3, -6, -9, -12, -15, -18, -21, -24, -27, -30];

    static ReadOnlySpan<int> MomentLags => [8, 6, 4, 2, 0, -2, -4, -6, -8];

    static ReadOnlySpan<int> StrumLags => [-11, -14, -17, -20, -23, -26];

    public static Span<float> Row(Span<float> values, int row) => values.Slice(row * Count, Count);

    /// <summary>Takes from a careful description what a quick one would lack.</summary>
    public static void MakeQuick(Span<float> values)
    {
        for (var row = 0; row < Target.Multiples.Length; row++)
            Row(values, row)[QuickCount..].Clear();
    }

    public void Describe(long at, Target target, bool careful, Span<float> values)
    {
        frame = at;
        loudest = Contrast.Floor;
        var pitch = target.Places[0] * spectra.Tuning;
        // The loudest of the first partials is the common reference for the levels in all rows, so
        // that these can be compared with each other.
        foreach (var multiple in Target.Multiples.AsSpan(..Target.Partials))
            loudest = Math.Max(loudest, Read(spectra.Sharp[frame].After, multiple * pitch));

        for (var row = 0; row < Target.Multiples.Length; row++)
        {
            var features = new FeatureWriter(Row(values, row));
            var multiple = Target.Multiples[row];
            for (var i = 0; i < places.Length; i++)
                places[i] = multiple * pitch * Target.Surroundings[i];
            // A multiple beyond the range writes nothing, which leaves its whole row to ClearRest.
            if (places[0] < Target.HighestHertz)
            {
                // Squared, as the other ratios are of powers. It is 1 at 800 Hz, and the next one
                // is 1 for the fourth multiple.
                features.AddRatio(places[0] * places[0], 800 * 800);
                features.AddRatio(multiple * multiple, 16);
                features.Add(float.IsInteger(multiple));
                DescribeSpectrum(target.Crowding.AsSpan(row * places.Length, places.Length), ref features);
                DescribeCourse(ref features);
                DescribeEcho(ref features);
                if (careful)
                    DescribeWhatFollows(ref features);
            }
            features.ClearRest();
        }
    }

    /// <summary>
    /// Applies the bin scale of Sharp to whatever spectrum it is given, those of Long included, so
    /// they have to share it.
    /// </summary>
    float Read(float[] power, float hertz) => Contrast.Read(power, hertz * spectra.Sharp.Heard.BinsPerHertz);

    void DescribeSpectrum(ReadOnlySpan<float> crowding, ref FeatureWriter features)
    {
        var sharp = spectra.Sharp;
        var sides = spectra.Sharp[frame];
        for (var i = 0; i < places.Length; i++)
        {
            var after = Read(sides.After, places[i]);
            features.Add(2 * crowding[i]);
            features.AddLevel(after, loudest);
            features.AddRatio(after, Read(sides.Before, places[i]));
            // The same level is also set against sound from before a whole strum, as the nearer
            // window may already hold the note when its string was struck a little earlier.
            foreach (var strum in spectra.BeforeStrum)
                features.AddRatio(after, Read(strum[frame].Before, places[i]));
        }
        foreach (var hertz in places.AsSpan(..Middle))
            AddSurprise(sharp, hertz, ref features);
        foreach (var hertz in places.AsSpan(..Near))
            AddOffset(sharp.Heard, frame, hertz, ref features);
        // The offset in the earlier window, to be compared with the first one above: a tone that
        // merely rings on should keep its place.
        AddOffset(sharp.Heard, frame - sharp.FramesBack, places[0], ref features);
        AddLong(frame + LongLag, Middle, ref features);
    }

    /// <summary>Level and phase from a strum's length before the frame until after it.</summary>
    void DescribeCourse(ref FeatureWriter features)
    {
        AddCourse(spectra.Brief.Heard, BriefLags, withPhase: true, ref features);
        AddCourse(spectra.Moments, MomentLags, withPhase: true, ref features);
        AddCourse(spectra.Moments, StrumLags, withPhase: false, ref features);
    }

    void DescribeEcho(ref FeatureWriter features)
    {
        var sharp = spectra.Sharp;
        var sides = spectra.Sharp[frame];
        var heard = Read(sides.After, places[0]);
        // Adding 1 makes no leak come out as a ratio of exactly 1; a leak of a thousandth of what
        // is heard gives 2.
        features.AddRatio(1 + 1000 * Read(sides.Leak, places[0]) / heard, 1);
        // HasEcho looks back to the start of the earlier window, so one test serves both frames.
        // Removed sound at a tenth of what is heard gives 2.
        foreach (var at in (ReadOnlySpan<long>)[frame, frame - sharp.FramesBack])
            features.AddRatio(1 + (sides.HasEcho ? 10 * Read(sharp.Removed[at].Power, places[0]) / heard : 0), 1);
    }

    void DescribeWhatFollows(ref FeatureWriter features)
    {
        var sides = spectra.Long[frame];
        // Tells a careful look from a quick one, whose zeros here would otherwise read as
        // measurements.
        features.Add(true);
        AddLong(frame, Wide, ref features);
        AddLong(frame + Spectra.LaterFrames, Middle, ref features);
        AddSurprise(spectra.Long, places[0], ref features);
        features.AddRatio(Read(sides.After, places[0]), Read(sides.Before, places[0]));
        AddOffset(spectra.Long.Heard, frame + Spectra.LaterFrames / 2, places[0], ref features);
    }

    void AddLong(long at, int placeCount, ref FeatureWriter features)
    {
        var power = spectra.Long.Heard[at].Power;
        foreach (var hertz in places.AsSpan(..placeCount))
            features.AddLevel(Read(power, hertz), loudest);
        AddOffset(spectra.Long.Heard, at, places[0], ref features);
    }

    void AddSurprise(Contrast contrast, float hertz, ref FeatureWriter features)
    {
        // Surprise compares complex values, phase included, so it takes the nearest bin instead of
        // interpolating between two.
        var bin = contrast.Heard.Nearest(hertz);
        var sides = contrast[frame];
        features.AddRatio(contrast.Surprise(frame, bin), sides.After[bin] + sides.Before[bin]);
    }

    /// <summary>How far from a frequency the tone lies that prevails there: its phase tells that better than any level.</summary>
    static void AddOffset(Spectrogram spectrogram, long at, float hertz, ref FeatureWriter features)
    {
        var offHertz = spectrogram.Drift(at - 1, at, hertz) / (float)Listener.FrameSeconds;
        // The unit is 4 percent of the frequency, held between 5 and 15 Hz: 5 Hz at 100 Hz, 8 at
        // 200 and 15 at 500. A tone 4 Hz too high at 200 Hz gives 0.5.
        features.Add(float.ClampNative(offHertz / float.ClampNative(0.04f * hertz, 5, 15), -2, 2));
    }

    void AddCourse(Spectrogram spectrogram, ReadOnlySpan<int> lags, bool withPhase, ref FeatureWriter features)
    {
        foreach (var lag in lags)
            features.AddLevel(Contrast.Read(spectrogram[frame + lag].Power, places[0] * spectrogram.BinsPerHertz), loudest);
        // The later lag comes first in the list, so entry i is where the drift starts and entry i
        // - 1 where it ends.
        for (var i = 1; withPhase && i < lags.Length; i++)
            features.Add(3 * spectrogram.Drift(frame + lags[i], frame + lags[i - 1], places[0]));
    }
}
