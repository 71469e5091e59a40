namespace Vesk.Hear;

enum Surroundings
{
    /// <summary>No room and no noise.</summary>
    Studio,
    Quiet,

    /// <summary>Hiss and hum 12 to 30 dB below the instrument.</summary>
    Noisy,

    /// <summary>Talk and knocks.</summary>
    Household,
}

/// <param name="BandDb">The band's level in the microphone against the learner's; null for no band.</param>
sealed record Setting(Style Style, Surroundings Surroundings, double? BandDb = null, bool Silent = false)
{
    /// <summary>Whether the instrument is given a made body on top of its own.</summary>
    public bool OtherBody { get; init; }

    /// <summary>The band doubles a learner who is dead on time, on the same instrument, to mislead the echo filter.</summary>
    public bool Unison { get; init; }

    /// <summary>The strings are out of tune with each other; strums are slow and uneven, and may reach only the top.</summary>
    public bool Sloppy { get; init; }

    /// <summary>The microphone is far away, so that there is more of the room and its noise, and may lack the treble.</summary>
    public bool Distant { get; init; }

    /// <summary>A laptop's microphone, which hardly hears the lowest notes' fundamentals.</summary>
    public bool Thin { get; init; }

    /// <summary>The speaker is turned up until it clips.</summary>
    public bool Clipping { get; init; }

    /// <summary>Many chords have one wrong string.</summary>
    public bool Fumbling { get; init; }

    /// <summary>Soft and loud by turns, and everything rings on.</summary>
    public bool Uneven { get; init; }

    /// <summary>On a piano, single notes come with one of the other hand.</summary>
    public bool TwoHanded { get; init; }
}

/// <summary>A made recording of a learner at the listener's rate, with the truth about it.</summary>
sealed record Scene(List<Played> Notes, List<Stroke> Strokes, float[] Microphone, float[]? Track)
{
    public const int Seconds = 16;

    const int Length = Seconds * Listener.Rate;

    /// <summary>The seconds at which somebody begins to say something.</summary>
    public List<double> Words { get; init; } = [];

    public static Scene Make(Setting setting, Instrument instrument, Backdrop backdrop, Random random)
    {
        var composer = new Composer(instrument.Family, random);
        var exercise = composer.Compose(setting.Style, Seconds - 1);
        var learner = new Learner(composer, instrument.Family, setting, random);
        var notes = setting.Silent
            ? exercise.ConvertAll(written => new Played(written, Outcome.LeftOut, [], 0, 0))
            : learner.Perform(exercise);
        var strokes = learner.Strokes();

        var sound = new float[Length];
        var fingersAreHeard = instrument.Family != Family.Piano && random.Sometimes(0.3);
        foreach (var stroke in strokes)
        {
            instrument.Play(sound, stroke, random);
            var touch = (int)((stroke.Time - random.Between(0.015, 0.09)) * Listener.Rate);
            if (fingersAreHeard && touch > 0)
                Acoustics.Mix(sound, Acoustics.Knock(random), (float)stroke.Gain * random.Gain(-60, -40), touch);
        }
        if (setting.OtherBody)
            sound = Acoustics.ThroughBody(sound, random);
        if (setting.Surroundings != Surroundings.Studio)
            sound = Acoustics.InRoom(sound, random.Gain(-24, -5) * (setting.Distant ? 3 : 1), random);

        var level = setting.Silent ? 0.05f : Dsp.Rms(sound);
        var doubling = setting.Unison ? instrument : null;
        var track = setting.BandDb is null ? null : backdrop.Band.Accompany(composer, exercise, doubling, Length, random);
        if (track is not null)
        {
            var sounding = setting.Clipping ? Acoustics.Clipped(track, (float)random.Between(0.25, 0.6)) : track;
            var played = Acoustics.FromSpeaker(sounding, random);
            Acoustics.Mix(sound, played, level * (float)Math.Pow(10, setting.BandDb!.Value / 20));
        }
        level *= setting.Distant ? 2 : 1;
        Disturb(sound, setting.Surroundings, level, random);
        var words = setting.Surroundings == Surroundings.Household ? Talk(sound, backdrop.Words, level, random) : [];
        if (setting.Distant && random.Sometimes(0.4))
            sound = Acoustics.Muffled(sound, random.Between(3000, 8000));
        if (setting.Thin)
            Acoustics.Thin(sound, random.Between(150, 350));

        // One microphone in ten is turned up too far.
        Acoustics.Digitise(sound, (random.Sometimes(0.1) ? 1.5f : random.Gain(-32, -1)) / (sound.Max(Math.Abs) + 1e-9f));
        return new Scene(notes, strokes, sound, track) { Words = words };
    }

    static void Disturb(float[] sound, Surroundings surroundings, float level, Random random)
    {
        if (surroundings == Surroundings.Studio)
            return;
        var noise = surroundings == Surroundings.Noisy ? random.Gain(-30, -12) : random.Gain(-60, -32);
        Acoustics.Mix(sound, Acoustics.Hiss(Length, random), level * noise);
        if (surroundings != Surroundings.Household)
            return;
        for (var knock = random.Next(3, 10); knock > 0; knock--)
            Acoustics.Mix(sound, Acoustics.Knock(random), level * random.Gain(-22, -4), random.Next(Length));
    }

    static List<double> Talk(float[] sound, float[][] words, float level, Random random)
    {
        var talk = new float[Length];
        var starts = new List<double>();
        for (var at = random.Next(Length / 4); at < Length; at += random.Next(Listener.Rate / 5, Listener.Rate))
        {
            Acoustics.Mix(talk, random.OneOf(words), random.Gain(-6, 0), at);
            starts.Add((double)at / Listener.Rate);
        }
        Acoustics.Mix(sound, Acoustics.InRoom(talk, random.Gain(-24, 0), random), level * random.Gain(-24, -10));
        return starts;
    }
}
