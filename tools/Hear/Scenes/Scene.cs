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

    /// <summary>Many chords have one wrong string.</summary>
    public bool Fumbling { get; init; }
}

/// <summary>A made recording of a learner at the listener's rate, with the truth about it.</summary>
sealed record Scene(List<Played> Notes, List<Stroke> Strokes, float[] Microphone, float[]? Track)
{
    public const int Seconds = 16;

    const int Length = Seconds * Listener.Rate;

    public static Scene Make(Setting setting, Instrument instrument, Band band, Random random)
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
            sound = Acoustics.InRoom(sound, random.Gain(-24, -5), random);

        var level = setting.Silent ? 0.05f : Dsp.Rms(sound);
        var doubling = setting.Unison ? instrument : null;
        var track = setting.BandDb is null ? null : band.Accompany(composer, exercise, doubling, Length, random);
        if (track is not null)
            Acoustics.Mix(sound, Acoustics.FromSpeaker(track, random), level * (float)Math.Pow(10, setting.BandDb!.Value / 20));
        Disturb(sound, setting.Surroundings, level, random);

        // One microphone in ten is turned up too far.
        Acoustics.Digitise(sound, (random.Sometimes(0.1) ? 1.5f : random.Gain(-32, -1)) / (sound.Max(Math.Abs) + 1e-9f));
        return new Scene(notes, strokes, sound, track);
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
        var (voice, loudness) = (random.Between(100, 260), level * random.Gain(-24, -10));
        for (var at = random.Next(Length / 2); at < Length; at += random.Next(Listener.Rate / 5, Listener.Rate))
            Acoustics.Mix(sound, Acoustics.Syllable(voice * random.Between(0.8, 1.3), random), loudness, at);
    }
}
