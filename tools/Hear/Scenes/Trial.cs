namespace Vesk.Hear;

/// <summary>A recording in which a learner does one thing that is easily taken for another.</summary>
sealed class Trial(Instrument instrument, Random random)
{
    const int Repeats = 8;

    readonly Composer composer = new(instrument.Family, random);
    readonly List<Stroke> strokes = [];
    double now = 0.5;
    bool isRolled;

    public List<ScoreNote> Notes { get; } = [];

    /// <summary>For each note, whether it was played.</summary>
    public List<bool> ArePlayed { get; } = [];

    /// <summary>How far the whole instrument is out of tune.</summary>
    public double Cents { get; init; }

    public Sound Record() => instrument.Record(Stroke.OnStrings(strokes, random), now + 1, random);

    /// <summary>From now on all chords are rolled, and asked for like that.</summary>
    public Trial Roll()
    {
        isRolled = true;
        return this;
    }

    /// <summary>Strums over all strings, four a second, while one string after the other is asked for.</summary>
    public void SweepAll()
    {
        var chord = random.Sometimes(0.7) ? composer.Strings : composer.Chord();
        Repeat(() => Ask(now, [random.OneOf(chord).Midi], isPlayed: false));
        for (var at = random.Between(0.2, 0.45); at < now; at += 0.25)
            Strum(chord, at);
    }

    /// <summary>Strums over all strings at every beat, one after the other, so that each is in time.</summary>
    public void SweepSlowly()
    {
        var strings = composer.Strings;
        var spacing = random.Between(0.01, 0.06);
        Repeat(() =>
        {
            Ask(now, [random.OneOf(strings).Midi], isPlayed: false);
            var start = now + random.Around(0, 0.02) - spacing * (strings.Length - 1) / 2;
            foreach (var (index, note) in (random.Sometimes(0.75) ? strings : strings.Reverse()).Index())
                Strike(note, start + index * spacing * random.Between(0.9, 1.1), random.Gain(-5, 0));
        });
    }

    /// <summary>A hand laid on five neighbouring white keys at every beat, whichever of them is asked for.</summary>
    public void LayHandOnKeys()
    {
        var white = Composer.Scale;
        var first = random.Next(7 * 4);
        int[] keys = [.. Enumerable.Range(first, 5).Select(step => 48 + 12 * (step / 7) + white[step % 7])];
        Repeat(() =>
        {
            Ask(now, [random.OneOf(keys)], isPlayed: false);
            foreach (var key in keys)
                Strike((key, key), now + random.Around(0, 0.008), random.Gain(-8, 0));
        });
    }

    /// <summary>A melody over chords that the score doesn't ask for, close below it.</summary>
    public void PlayOverChord() => Repeat(() =>
    {
        var chord = composer.Chord();
        var note = composer.Note();
        Ask(now, [note.Midi], isPlayed: true);
        Strike(note, now, random.Gain(-6, 0));
        var octaves = (int)Math.Floor((note.Midi - 3 - chord.Max(key => key.Midi)) / 12.0);
        foreach (var key in chord.Select(other => other.Midi + 12 * octaves))
            Strike((key, key), now + random.Around(0, 0.008), random.Gain(-12, -3));
    });

    public void PlayMelody() => Repeat(() =>
    {
        var note = composer.Note();
        Ask(now, [note.Midi], isPlayed: true);
        Strike(note, now);
    });

    /// <summary>A melody in which many notes brush another string.</summary>
    public void BrushAnother() => Repeat(() =>
    {
        var note = composer.Note();
        var other = random.OneOf(composer.Strings);
        Ask(now, [note.Midi], isPlayed: true);
        Strike(note, now);
        if (other.String != note.String)
            Strike(other, now + random.Between(-0.03, 0.03), random.Gain(-15, -3));
    });

    /// <summary>A note is played while a lower one begins more loudly, as by the other hand.</summary>
    public void PlayWithOtherHand() => Repeat(() =>
    {
        var note = composer.Note();
        Ask(now, [note.Midi], isPlayed: true);
        Strike(note, now, random.Gain(-12, 0));
        if (note.Midi > 52)
            Strike((-1, note.Midi - random.OneOf(8, 9, 12, 15, 16, 19)), now + random.Between(-0.02, 0.02));
    });

    /// <summary>A string is asked for that only sounds for a moment, because another is picked hard.</summary>
    public void GrazeAnother() => Repeat(() =>
    {
        var note = composer.Note();
        var other = random.OneOf(composer.Strings);
        if (other.String == note.String || other.Midi == note.Midi)
            return;
        Ask(now, [other.Midi], isPlayed: false);
        Strike(note, now);
        Strike(other, now + random.Between(0, 0.015), random.Gain(-22, -9), seconds: random.Between(0.08, 0.2));
    });

    /// <summary>A note is asked for twice; it is played once, and stopped when it is due again.</summary>
    public void StopString() => Repeat(() =>
    {
        var note = composer.Note();
        var gap = random.Between(0.25, 0.6);
        Ask(now, [note.Midi], isPlayed: true);
        Ask(now + gap, [note.Midi], isPlayed: false);
        Strike(note, now, seconds: gap + random.Around(0, 0.03), release: random.Between(0.005, 0.04));
        now += gap;
    });

    /// <summary>Each note comes twice, the second time more softly, while the string still sounds or just after it was stopped.</summary>
    public void RepeatSoftly() => Repeat(() =>
    {
        var note = composer.Note();
        var gap = random.Between(0.2, 0.6);
        Ask(now, [note.Midi], isPlayed: true);
        Ask(now + gap, [note.Midi], isPlayed: true);
        Strike(note, now);
        Strike(note, now + gap, random.Gain(-16, 0));
        now += gap;
    });

    /// <summary>A note is asked for twice; it is played once, a little nearer to one of the two.</summary>
    public void PlayBetween() => Repeat(() =>
    {
        var note = composer.Note();
        var gap = random.Between(0.24, 0.4);
        var share = random.Between(0.38, 0.47);
        var isLate = random.Sometimes(0.7);
        Ask(now, [note.Midi], isLate);
        Ask(now + gap, [note.Midi], !isLate);
        Strike(note, now + gap * (isLate ? share : 1 - share));
        now += gap;
    });

    /// <summary>Every second chord has one finger a fret off.</summary>
    /// <param name="doubled">Whether another string has the note name that is missed.</param>
    public void Misfinger(bool doubled) => Repeat(() =>
    {
        var chord = composer.Chord();
        int[] asked = [.. chord.Select(note => note.Midi).Distinct()];
        (int, int)[] slips =
        [
            .. from index in Enumerable.Range(0, Notes.Count % 2 * chord.Length)
               from step in new[] { -1, 1 }
               let midi = chord[index].Midi
               where chord.Index().Any(other => other.Index != index && (other.Item.Midi - midi) % 12 == 0) == doubled
               where asked.All(other => (other - midi - step) % 12 != 0)
               select (index, step),
        ];
        Ask(chord, isPlayed: slips.Length == 0);
        if (slips.Length > 0)
        {
            var (at, off) = random.OneOf(slips);
            chord[at].Midi += off;
        }
        Strum(chord, now);
    });

    /// <summary>Every second chord has one finger lifted, or all of them, so that open strings sound in its place.</summary>
    public void LiftFingers(bool all) => Repeat(() =>
    {
        var chord = composer.Chord();
        int[] asked = [.. chord.Select(note => note.Midi).Distinct()];
        var open = composer.Lift(chord);
        int[] fretted = [.. Enumerable.Range(0, Notes.Count % 2 * chord.Length).Where(index => !asked.Contains(open[index].Midi))];
        Ask(chord, isPlayed: fretted.Length == 0);
        if (fretted.Length > 0)
        {
            var lifted = random.OneOf(fretted);
            chord = [.. chord.Select((note, index) => all || index == lifted ? open[index] : note)];
        }
        Strum(chord, now);
    });

    /// <summary>Every second chord is taken for one that differs in a string or two, as G7 from G.</summary>
    public void MistakeChord() => Repeat(() =>
    {
        var chord = composer.Chord();
        var others = Notes.Count % 2 == 0 ? [] : composer.ChordsLike(chord);
        Ask(chord, isPlayed: others.Length == 0);
        Strum(others.Length == 0 ? chord : random.OneOf(others), now);
    });

    /// <summary>Each chord lacks one string, which is forgiven when at least two notes are left.</summary>
    /// <param name="doubled">Whether another string has its note name.</param>
    public void ForgetString(bool doubled) => Repeat(() =>
    {
        var chord = composer.Chord();
        int[] asked = [.. chord.Select(note => note.Midi).Distinct()];
        (int String, int Midi)[][] rests =
        [
            .. from note in chord
               let rest = chord.Where(other => other != note).ToArray()
               where asked.Length > 2 && rest.Any(other => (other.Midi - note.Midi) % 12 == 0) == doubled
               select rest,
        ];
        if (rests.Length == 0)
            return;
        Ask(chord, isPlayed: true);
        Strum(random.OneOf(rests), now);
    });

    /// <summary>Each chord lacks one key, whose note name no other has.</summary>
    public void ForgetKey() => Repeat(() =>
    {
        int[] chord = [.. composer.Chord().Select(key => key.Midi)];
        if (chord.Where(key => chord.Count(other => (other - key) % 12 == 0) == 1).ToArray() is not { Length: > 0 } alone)
            return;
        var forgotten = random.OneOf(alone);
        Ask(now, chord, isPlayed: false);
        Strum([.. chord.Where(key => key != forgotten).Select(key => (key, key))], now);
    });

    public void PlayChords() => Repeat(() =>
    {
        var chord = composer.Chord();
        Ask(chord, isPlayed: true);
        Strum(chord, now);
    });

    /// <summary>Chords whose strum takes in the open strings beside them.</summary>
    public void StrumWide() => Repeat(() =>
    {
        var chord = composer.Chord();
        Ask(chord, isPlayed: true);
        Strum(composer.Widen(chord), now);
    });

    void Repeat(Action part)
    {
        for (var time = 0; time < Repeats; time++)
        {
            part();
            now += isRolled ? Math.Max(0.9, composer.Beat) : composer.Beat;
        }
    }

    void Ask(double time, int[] pitches, bool isPlayed, int[]? open = null)
    {
        Notes.Add(new ScoreNote(time, pitches, 0.3) { Rolled = isRolled, OpenStrings = open });
        ArePlayed.Add(isPlayed);
    }

    /// <summary>Asks for a chord as a song does, which knows its strings.</summary>
    void Ask((int String, int Midi)[] chord, bool isPlayed)
    {
        int[] open = instrument.Family == Family.Piano ? [] : [.. composer.Widen([]).Select(note => note.Midi)];
        int[] asked = [.. chord.Select(note => note.Midi)];
        if (open.Length > 0)
            asked = [.. open.Select((_, line) => Array.Find(chord, note => note.String == line).Midi)];
        Ask(now, asked, isPlayed, open);
    }

    void Strum((int, int)[] chord, double time)
    {
        var spacing = isRolled ? random.Between(0.004, 0.45 / (chord.Length - 1)) : random.Between(0.004, 0.014);
        foreach (var (index, note) in (random.Sometimes(0.75) ? chord : chord.Reverse()).Index())
            Strike(note, time + index * spacing, random.Gain(-5, 0));
    }

    void Strike((int String, int Midi) note, double time, double gain = 1, double seconds = 3, double release = 0.05) =>
        strokes.Add(new Stroke(time, note.Midi, seconds, 0.2 * gain)
        {
            String = note.String,
            Cents = random.Around(Cents, 4),
            Release = release,
        });
}
