/*
 * Makes up a short recording of a strum and tells which notes of a chord sound in it at a frame.
 * The constructor does all the making: it picks a chord, perhaps plays something before it, plays
 * the chord or a mistaken form of it, and records the strokes. AnyFrame then picks a moment, and
 * Truth judges a chord by the strokes that were really played, not by the chord that was meant.
 * The choices draw on one Random, so their order decides what a seed gives.
 */
using Strings = (int String, int Midi)[];

namespace Vesk.Hear;

/// <summary>A chord being strummed or picked, rightly or not, sometimes after another one, with the truth about it.</summary>
sealed class Strum
{
    // Seconds after a frame that its description still sees: what begins or ends in them may count or not.
    const double InView = 0.17;

    // Seconds after a frame within which an attack counts as one at that frame.
    const double AtOnce = 0.004;

    // Seconds after which a string that was struck is hardly heard.
    const double LongAgo = 0.8;

    readonly Composer composer;
    readonly Random random;
    readonly List<Stroke> strokes;
    /// <summary>
    /// In seconds, and of the strum alone, without what was played before it.
    /// </summary>
    readonly double first;
    readonly double last;

    public Strum(Instrument instrument, Random random)
    {
        this.random = random;
        composer = new Composer(instrument.Family, random);
        var chord = composer.Chord();
        List<Stroke> earlier = random.Sometimes(0.35) ? PlayBefore(chord) : [];
        var now = earlier.Count > 0 ? earlier[^1].Time + random.Between(0.2, 0.7) : random.Between(0.25, 0.4);
        if (random.Sometimes(0.4))
        {
            // Earlier strokes are all cut off at one moment before the strum: with that at 0.9 s,
            // a stroke from 0.5 s lasts 0.4 s.
            var damped = now - random.Between(0.02, 0.15);
            earlier = earlier.ConvertAll(stroke => stroke with { Duration = Math.Max(0.05, damped - stroke.Time) });
        }
        var strum = Play(Mistake(chord), now);
        first = strum[0].Time;
        last = strum[^1].Time;
        strokes = Stroke.OnStrings([.. earlier, .. strum], random);
        Asked = [chord, .. SimilarTo(chord)];
        // Record reads strokes and last, so both must be set by now.
        Sound = Record(instrument);
    }

    public float[] Sound { get; }

    /// <summary>The chord that was meant, and others that it has much in common with.</summary>
    public List<Strings> Asked { get; }

    /// <summary>
    /// Truth answers in this order, so its results can be matched to these pitches by index.
    /// </summary>
    public static int[] PitchesOf(Strings chord) => [.. chord.Select(note => note.Midi).Distinct()];

    /// <summary>One at which the strum is under way, and mostly over.</summary>
    public long AnyFrame()
    {
        // The maximum keeps the range from turning round when the strum lasts longer than the
        // frames that are looked back on.
        var time = random.Sometimes(0.75)
            ? random.Between(last, Math.Max(last + 0.03, first + ChordView.FramesBack * Listener.FrameSeconds))
            : random.Between(first, last + 0.12);
        return (long)(time / Listener.FrameSeconds);
    }

    /// <summary>For each pitch, whether its strings sound it, or one of them does while the others are silent.</summary>
    public bool?[] Truth(Strings chord, long frame)
    {
        var time = frame * Listener.FrameSeconds;
        // The latest stroke of a string is picked before its end is tested, so a string whose last
        // note has stopped is silent even if an older stroke would still last.
        Stroke[] sounding =
        [
            .. from stroke in strokes
               where stroke.Time < time + AtOnce
               group stroke by stroke.String into line
               select line.MaxBy(stroke => stroke.Time) into latest
               where latest.Time + latest.Duration > time
               select latest,
        ];
        return Array.ConvertAll(PitchesOf(chord), Sounds);

        bool? Sounds(int midi)
        {
            var comes = strokes.Exists(stroke => stroke.Midi == midi && stroke.Time - time is >= AtOnce and < InView);
            // A wrong note on any string that should sound this pitch rules out true, even if
            // another string sounds it rightly.
            if (sounding.Any(stroke => stroke.Midi != midi && chord.Contains((stroke.String, midi))))
                return comes ? null : false;
            // Only a note that was struck lately and lasts through the view is certain: one from
            // 1.0 s that lasts 3 s is true at 1.5 s, but null at 1.9 s.
            if (sounding.Where(stroke => stroke.Midi == midi).MaxBy(stroke => stroke.Time) is { } own)
                return own.Time + own.Duration < time + InView || own.Time < time - LongAgo ? null : true;
            var goes = strokes.Exists(stroke => stroke.Midi == midi && Math.Abs(stroke.Time + stroke.Duration - time) < InView);
            return comes || goes ? null : false;
        }
    }

    IEnumerable<Strings> SimilarTo(Strings chord)
    {
        const int Tries = 20;
        const int Most = 2;

        // Evaluated lazily, so no more chords are composed once two are found; 20 tries may also
        // yield fewer.
        return Enumerable.Range(0, Tries).Select(_ => composer.Chord()).Where(IsSimilar).Take(Most);

        bool IsSimilar(Strings other)
        {
            // String and pitch must both agree. Of six notes three to five have to be common; with
            // all six there would be nothing to tell apart.
            var common = other.Intersect(chord).Count();
            return common < other.Length && 2 * common >= other.Length;
        }
    }

    Strings Mistake(Strings chord)
    {
        // The hardest to hear is a wrong string whose note another one sounds.
        Strings doubled = [.. chord.Where(note => chord.Count(other => other.Midi == note.Midi) > 1)];
        var one = random.OneOf(doubled.Length > 0 && random.Sometimes(0.6) ? doubled : chord);
        Strings With(int midi) => [.. chord.Select(note => note == one ? (note.String, midi) : note)];
        // Of 20 throws, six leave the chord as it is. With two notes or fewer the guards fail, and
        // throws 12 and 13 go to the arm with Lift, which then has five instead of three.
        return random.Next(20) switch
        {
            < 6 => chord,
            < 8 => composer.Widen(chord),
            < 11 => [.. chord.Except([one])],
            < 12 => [.. composer.Widen(chord).Except([one])],
            < 13 when chord.Length > 2 => chord[..2],
            < 14 when chord.Length > 2 => [.. chord.Where(_ => random.Sometimes(0.5)).DefaultIfEmpty(one)],
            < 17 => random.Sometimes(0.2) ? composer.Lift(chord) : With(composer.Lift([one])[0].Midi),
            < 18 => With(one.Midi + random.OneOf(-1, 1, -1, 1, -2, 2)),
            < 19 => random.OneOf([.. composer.ChordsLike(chord), chord]),
            _ => composer.Chord(),
        };
    }

    List<Stroke> PlayBefore(Strings chord) =>
        Play(random.OneOf(composer.Strings, chord, chord, composer.Chord(), composer.Chord()), random.Between(0.25, 0.4));

    /// <summary>In the order in which the strings begin.</summary>
    List<Stroke> Play(Strings notes, double start)
    {
        var spacing = random.Next(10) switch
        {
            < 6 => random.Between(0.003, 0.018),
            < 8 => random.Between(0.018, 0.06),
            _ => random.Between(0.08, 0.25),
        };
        var cents = random.Around(0, 7);
        var spread = random.OneOf(0, 3.0, 7);
        var unevenness = random.OneOf(2.0, 6, 10);
        // A shift of at most a tenth of the spacing either way keeps neighbours at least 0.8 of it
        // apart, so the strokes stay in order and the constructor can read first and last off the
        // ends.
        return
        [
            .. from note in (random.Sometimes(0.75) ? notes : notes.Reverse()).Index()
               let time = start + (note.Index + random.Between(-0.1, 0.1)) * spacing
               select new Stroke(time, note.Item.Midi, 3, 0.2 * random.Gain(-unevenness, 0))
               {
                   String = note.Item.String,
                   Cents = random.Around(cents, spread),
               },
        ];
    }

    float[] Record(Instrument instrument)
    {
        const double Rest = 0.6;

        var sound = new float[(int)((last + Rest) * Listener.Rate)];
        foreach (var stroke in strokes)
            instrument.Play(sound, stroke, random);
        if (random.Sometimes(0.1))
            sound = Acoustics.ThroughBody(sound, random);
        sound = Acoustics.InRoom(sound, random.Gain(-24, random.Sometimes(0.2) ? 0 : -7), random);
        // Measured before noise is mixed in, so hiss and knock are set in proportion to the
        // playing.
        var level = Dsp.Rms(sound);
        Acoustics.Mix(sound, Acoustics.Hiss(sound.Length, random), level * random.Gain(-60, random.Sometimes(0.2) ? -15 : -35));
        if (random.Sometimes(0.15))
            Acoustics.Mix(sound, Acoustics.Knock(random), level * random.Gain(-20, 0), random.Next(sound.Length));
        if (random.Sometimes(0.1))
            Acoustics.Thin(sound, random.Between(100, 300));
        // Sets the peak, in one case of twenty to 1.5; the small term keeps silence from causing a
        // division by zero.
        Acoustics.Digitise(sound, (random.Sometimes(0.05) ? 1.5f : random.Gain(-30, -1)) / (sound.Max(Math.Abs) + 1e-9f));
        return sound;
    }
}
