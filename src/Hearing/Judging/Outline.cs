/*
 * Turns the sound around one frame into a row of numbers about one target note. Describe fills the
 * glance first and, if the span is longer, puts the rest behind it; DescribeRest can also be
 * called by itself. Within each half, one FeatureWriter is handed on by reference, so the order of
 * the calls decides which position holds what. Noise and strum values are worked out once for a
 * frame and kept in the instance, so that further notes at that frame only copy them.
 */
namespace Vesk.Hearing;

/// <summary>What the nets are told about a note as a whole at a frame. Any change here calls for `Hear train`.</summary>
sealed class Outline(Spectra spectra)
{
    /// <summary>The first values, which are all that the glance gets.</summary>
    public const int GlanceCount = 272;
    public const int Count = 384;

    /// <summary>
    /// The envelopes run from 5 frames before the frame to 8 after it (-5 + 13). Those of the strum
    /// begin 29 before and end at the same place (-29 + 37).
    /// </summary>
    const int FirstLag = -5;
    const int Lags = 14;
    const int StrumLag = -29;
    const int StrumLags = 38;
    const float Neutral = -2.5f;

    // What doesn't depend on the note, for all that are looked at in one frame.
    readonly float[] noise = new float[Lags];
    readonly float[] strum = new float[2 * StrumLags];
    /// <summary>
    /// No real frame has this number, so the first call fills the buffer.
    /// </summary>
    long noiseFrame = long.MinValue;
    long strumFrame = long.MinValue;

    /// <summary>Writes as many of the two counts as there are <paramref name="values"/>.</summary>
    public void Describe(long frame, Target target, Span<float> values)
    {
        // The slice throws if there is room for fewer than the glance. A full row leaves 384 - 272
        // = 112 values for the rest.
        DescribeGlance(frame, target, values[..GlanceCount]);
        if (values.Length > GlanceCount)
            DescribeRest(frame, target, values[GlanceCount..]);
    }

    public void DescribeRest(long frame, Target target, Span<float> values)
    {
        var features = new FeatureWriter(values);
        spectra.Sharp.DescribeWhatIsNew(frame, target, ref features);
        foreach (var contrast in spectra.BeforeStrum)
            contrast.DescribeWhatIsNew(frame, target, ref features);
        DescribeStrum(frame, ref features);
    }

    /// <summary>
    /// Values that the parts leave over are cleared at the end, so nothing from an earlier use of
    /// the span remains. The pitch is centred on MIDI 62 (47 gives -1, 77 gives 1), and the chord's
    /// size stops counting at 6: one note gives -0.67, three give 0, six or more give 1.
    /// </summary>
    void DescribeGlance(long frame, Target target, Span<float> values)
    {
        var features = new FeatureWriter(values);
        DescribePlaces(frame, target, ref features);
        DescribePartials(frame, target, ref features);
        spectra.Brief.DescribeWhatIsNew(frame, target, ref features);
        DescribeEnvelope(frame, target.Places.AsSpan(0, 3), ref features);
        DescribeEnvelope(frame, target.Places.AsSpan(3, 7), ref features);
        DescribeNoise(frame, ref features);
        features.Add((target.Midi - 62) / 15f);
        features.Add(target.ChordSize > 1);
        features.Add(Math.Min(target.ChordSize, 6) / 3f - 1);
        features.ClearRest();
    }

    /// <summary>The chord's other notes hide some of the places.</summary>
    static bool IsFree(Target target, int place) =>
        target.Places[place] < Target.HighestHertz && (place < Target.Partials || !target.Shared[place]);

    /// <summary>
    /// Goes over the places twice, because each level is measured against the loudest free place,
    /// which must be known first. A partial stays free even when another note shares it; only the
    /// places after the partials are dropped for that.
    /// </summary>
    void DescribePlaces(long frame, Target target, ref FeatureWriter features)
    {
        var sides = spectra.Brief[frame];
        var scale = spectra.Tuning * spectra.Brief.Heard.BinsPerHertz;
        var loudest = Contrast.Floor;
        for (var place = 0; place < Target.PlaceCount; place++)
        {
            if (IsFree(target, place))
                loudest = float.MaxNative(loudest, Contrast.Read(sides.After, target.Places[place] * scale));
        }

        features.AddLevel(loudest, sides.Power);
        for (var place = 0; place < Target.PlaceCount; place++)
        {
            if (!IsFree(target, place))
            {
                // A hidden place still takes up its two values, or all that follow would move to
                // other positions.
                features.Add(Neutral);
                features.Add(0);
                continue;
            }
            var after = Contrast.Read(sides.After, target.Places[place] * scale);
            features.AddLevel(after, loudest);
            features.AddRatio(after, Contrast.Read(sides.Before, target.Places[place] * scale));
        }
    }

    void DescribePartials(long frame, Target target, ref FeatureWriter features)
    {
        var brief = spectra.Brief;
        var sides = spectra.Brief[frame];
        for (var partial = 0; partial < Target.Partials; partial++)
        {
            // Shared partials are described too, with a flag in front that marks them.
            var bin = brief.Heard.Nearest(target.Places[partial] * spectra.Tuning);
            var heard = sides.After[bin];
            features.Add(target.Shared[partial]);
            features.AddRatio(brief.Surprise(frame, bin), heard + sides.Before[bin]);
            features.AddRatio(1 + 1000 * sides.Leak[bin] / heard, 1);
            features.AddRatio(Removed(frame), Removed(frame - brief.FramesBack));

            // The tenth of what is heard keeps the ratio moderate when little was removed. Without
            // an echo both sides are equal, whatever the frame.
            float Removed(long at) => (sides.HasEcho ? brief.Removed[at].Power[bin] : 0) + 0.1f * heard;
        }
    }

    /// <summary>How the power at some partials moves around the frame.</summary>
    void DescribeEnvelope(long frame, ReadOnlySpan<float> partials, ref FeatureWriter features)
    {
        Span<float> envelope = stackalloc float[Lags];
        for (var lag = 0; lag < Lags; lag++)
        {
            // The power of all the given partials is added up for each lag, so a group yields one
            // curve, not one for each partial.
            var power = spectra.Moments[frame + FirstLag + lag].Power;
            envelope[lag] = 0;
            foreach (var hertz in partials)
                envelope[lag] += Contrast.Read(power, hertz * spectra.Tuning * spectra.Moments.BinsPerHertz);
        }
        features.AddEnvelope(envelope);
    }

    /// <summary>How the pick's noise does.</summary>
    void DescribeNoise(long frame, ref FeatureWriter features)
    {
        const int FirstNoiseBin = 80;

        // Only the frame is compared, so what is heard at that frame and its lags must be complete
        // before the first note is described.
        if (noiseFrame != frame)
        {
            Span<float> envelope = stackalloc float[Lags];
            for (var lag = 0; lag < Lags; lag++)
                envelope[lag] = Dsp.Sum(spectra.Moments[frame + FirstLag + lag].Power.AsSpan(FirstNoiseBin));
            // The buffer keeps the finished features, not the raw sums, and can be copied as it
            // is.
            new FeatureWriter(noise).AddEnvelope(envelope);
            noiseFrame = frame;
        }
        features.Add(noise);
    }

    /// <summary>The treble from hop to hop and the fresh power from moment to moment: each string of a strum is a step.</summary>
    void DescribeStrum(long frame, ref FeatureWriter features)
    {
        if (strumFrame != frame)
        {
            Span<float> treble = stackalloc float[StrumLags], fresh = stackalloc float[StrumLags];
            for (var lag = 0; lag < StrumLags; lag++)
            {
                // The slice starts one sample before the hop, and the rise compares with two
                // frames earlier, so the earliest lag reaches back to frame - 31.
                var at = frame + StrumLag + lag;
                treble[lag] = Dsp.Treble(spectra.Listener.Clean.Slice(at * Listener.Hop - 1, Listener.Hop + 1));
                fresh[lag] = Dsp.Rise(spectra.Moments[at - 2].Power, spectra.Moments[at].Power);
            }
            // Treble fills the first half of the buffer, fresh power the second.
            var writer = new FeatureWriter(strum);
            writer.AddEnvelope(treble);
            writer.AddEnvelope(fresh);
            strumFrame = frame;
        }
        features.Add(strum);
    }
}
