/*
 * Plays a written exercise the way a learner would and reports what really happened. For each note
 * in turn, Choose decides on a mistake, Perform shifts the onset, and Strike appends the strokes,
 * or TrySlur carries on the one before. The list of strokes and the last onset pass from note to
 * note, so the exercise must be in order of time. Strokes is called after Perform; it draws from
 * the same Random when it cuts off strings that are struck again.
 */
namespace Vesk.Hear;

enum Outcome
{
    /// <summary>
    /// Also given to chords with one string forgotten, with open strings hit as well, or with only
    /// the top strings struck.
    /// </summary>
    Right,
    /// <summary>
    /// Nothing is struck, and the onset says when it would have been.
    /// </summary>
    LeftOut,
    /// <summary>
    /// Every note is off by one semitone in the same direction.
    /// </summary>
    Semitone,
    OtherNote,
    /// <summary>
    /// One string is off, or the hand holds a similar chord in which up to two notes differ.
    /// </summary>
    OneWrongString,
}

/// <summary>What became of a written note: the truth that verdicts are compared with.</summary>
sealed record Played(Written Written, Outcome Outcome, int[] Pitches, double Onset, double LastOnset);

/// <summary>Plays an exercise unevenly, out of tune and with mistakes.</summary>
sealed class Learner(Composer composer, Family family, Setting setting, Random random)
{
    /// <summary>
    /// Seconds by which an onset may miss its written time, early or late.
    /// </summary>
    const double Latest = 0.185;

    /// <summary>
    /// Repeated entries are weights: 6 of the 15 are a semitone.
    /// </summary>
    static readonly int[] WrongNoteSteps = [-1, 1, -1, 1, -1, 1, -2, 2, -12, 12, -7, 7, 5, 3, -4];
    static readonly int[] WrongChordSteps = [-1, 1, -1, 1, -2, 2];

    /// <summary>
    /// The learner's constant lag or lead in seconds, around which unevenness scatters each note.
    /// </summary>
    readonly double habit = setting.Unison ? 0 : random.Around(0, 0.025);
    readonly double unevenness = setting.Unison ? random.OneOf(0, 0.003) : random.Between(0.005, 0.03);
    readonly double cents = setting.Unison ? 0 : random.Around(0, 9);
    readonly bool legato = setting.Style == Style.Legato;
    /// <summary>
    /// Decibels between the loudest and the softest strike.
    /// </summary>
    readonly double dynamics = setting.Uneven ? 20 : random.OneOf(4.0, 8, 12, 20);
    readonly bool letsRing = setting.Uneven || random.Sometimes(0.6);
    readonly List<Stroke> strokes = [];
    /// <summary>
    /// Starts at -1 so that the first note isn't held back.
    /// </summary>
    double lastOnset = -1;

    public List<Played> Perform(List<Written> exercise) => [.. exercise.Select(written => Perform(written, exercise))];

    /// <summary>All strokes so far.</summary>
    public List<Stroke> Strokes() => Stroke.OnStrings(strokes, random);

    Played Perform(Written written, List<Written> exercise)
    {
        // Reaches further than two notes can drift towards each other, 2 * 0.185 = 0.37 s.
        var neighbours = exercise.FindAll(other => other != written && Math.Abs(other.Time - written.Time) < 0.45);
        var (outcome, notes) = Choose(written, [.. neighbours.SelectMany(other => other.Pitches)]);
        var gap = neighbours.Select(other => Math.Abs(other.Time - written.Time)).DefaultIfEmpty(1).Min();
        var off = random.Around(habit, unevenness);
        // Close notes stray less, in proportion to the gap: at 0.15 s by 30 ms at most. Two
        // neighbours thus close at most 40% of their gap and can't swap places.
        if (gap <= 0.3)
            off = Math.Clamp(off, -0.06, 0.06) * gap / 0.3;
        else if (!setting.Unison && random.Sometimes(0.18))
            off = random.OneOf(-1, 1) * random.Between(0.07, Latest);
        // Onsets keep 0.1 s apart where possible, but the outer clamp has the last word, so no
        // onset leaves the window around its written time.
        var onset = Math.Clamp(Math.Max(written.Time + off, lastOnset + 0.1), written.Time - Latest, written.Time + Latest);
        if (notes.Length > 0)
            Strike(notes, written.Notes, lastOnset = onset, written.Duration);
        // Strike appends in the order of striking, so the last stroke in the list ends this chord.
        var lastString = notes.Length > 0 ? strokes[^1].Time : onset;
        return new Played(written, outcome, [.. notes.Select(note => note.Midi)], onset, lastString);
    }

    /// <summary>A wrong note that a neighbour asks for would be right for that one, so no such mistake is made.</summary>
    (Outcome, (int String, int Midi)[]) Choose(Written written, int[] askedNearby)
    {
        var notes = written.Notes;
        // One throw is shared by all the cases below, so their ranges depend on each other and on
        // their order. Without special settings, below 0.1 the note is left out, up to 0.27 it
        // goes wrong, and above that it counts as right.
        var dice = random.NextDouble();
        if (dice < 0.1)
            return (Outcome.LeftOut, []);
        if (dice > (setting.Fumbling ? 0.88 : 0.97) && notes.Length > 2)
        {
            var forgotten = random.OneOf(notes);
            return (Outcome.Right, [.. notes.Where(note => note != forgotten)]);
        }
        if (setting.Sloppy && dice > 0.85 && notes.Length > 4)
        {
            // The last three or four strings, accepted only if they still hold every pitch class
            // of the chord.
            var top = notes[^random.Next(3, 5)..];
            return (Outcome.Right, Covers(top, notes) ? top : notes);
        }
        if (dice > 0.27 && dice < (setting.Sloppy ? 0.42 : 0.32) && notes.Length > 2 && family != Family.Piano)
            return (Outcome.Right, composer.Widen(notes));
        var fumbles = setting.Fumbling && notes.Length > 1 && dice > 0.65;
        if (dice > 0.27 && !fumbles)
            return (Outcome.Right, notes);

        var step = random.OneOf(notes.Length == 1 ? WrongNoteSteps : WrongChordSteps);
        // The index of the one string that goes wrong, or -1 when the whole hand is off.
        var slip = fumbles || notes.Length > 1 && random.Sometimes(0.3) ? random.Next(notes.Length) : -1;
        // Half of the fumbles go to a string whose pitch class another string sounds too, so the
        // chord keeps all its pitch classes although a string is wrong.
        if (fumbles && notes.Index().Where(one => HasDouble(notes, one.Index)).ToArray() is { Length: > 0 } doubled
            && random.Sometimes(0.5))
        {
            slip = random.OneOf(doubled).Index;
        }
        (int String, int Midi)[] wrong =
            [.. notes.Select((note, index) => (note.String, note.Midi + (slip < 0 || index == slip ? step : 0)))];
        var outcome = slip >= 0 ? Outcome.OneWrongString : Math.Abs(step) == 1 ? Outcome.Semitone : Outcome.OtherNote;
        if (notes.Length > 1 && family != Family.Piano && random.Sometimes(0.6))
        {
            (wrong, outcome) = Unfinger(notes, slip);
        }
        else if (notes.Length > 1 && slip < 0 && random.Sometimes(0.4))
        {
            wrong = composer.Chord();
            outcome = Outcome.OtherNote;
        }
        // A changed chord that still has all its pitch classes can't be called wrong; with a
        // single slipped string it must also add no new one. Single notes are exempt, so an octave
        // off remains a mistake.
        var soundsRight = notes.Length > 1 && Covers(wrong, notes) && (slip < 0 || Covers(notes, wrong));
        soundsRight |= wrong.All(notes.Contains);
        var isAsked = slip < 0 && wrong.All(note => askedNearby.Contains(note.Midi));
        // A mistake that can't be told from right playing, or leaves the range 38 to 89, is
        // dropped and the note played as written.
        return soundsRight || isAsked || wrong.Any(note => note.Midi is < 38 or > 89) ? (Outcome.Right, notes) : (outcome, wrong);
    }

    /// <summary>One finger isn't down, or none is, or the hand holds another chord that is much like it.</summary>
    ((int String, int Midi)[], Outcome) Unfinger((int String, int Midi)[] notes, int slip)
    {
        var open = composer.Lift(notes);
        // If that string was open anyway nothing changes, and Choose then counts the chord as
        // right.
        if (slip >= 0)
            return ([.. notes.Select((note, index) => index == slip ? open[index] : note)], Outcome.OneWrongString);
        return composer.ChordsLike(notes) is { Length: > 0 } others && random.Sometimes(0.7)
            ? (random.OneOf(others), Outcome.OneWrongString)
            : (open, Outcome.OtherNote);
    }

    static bool HasDouble((int String, int Midi)[] notes, int index) =>
        notes.Index().Any(other => other.Index != index && (other.Item.Midi - notes[index].Midi) % 12 == 0);

    /// <summary>
    /// Compares pitch classes only, without regard to octave or string, and extra notes in played
    /// don't matter.
    /// </summary>
    static bool Covers((int String, int Midi)[] played, (int String, int Midi)[] chord) =>
        chord.All(note => played.Any(other => (other.Midi - note.Midi) % 12 == 0));

    void Strike((int String, int Midi)[] notes, (int String, int Midi)[] meant, double onset, double duration)
    {
        // Seconds from one string to the next: at most 4 ms on a piano and 18 ms elsewhere, before
        // a sloppy hand stretches it.
        var spacing = (family == Family.Piano ? 0.004 : random.OneOf(0.001, 0.008, 0.012, 0.018)) * random.Between(0.3, 1);
        spacing *= setting.Sloppy ? 1.4 : 1;
        var gain = random.Gain(-dynamics, 0);
        var softest = !setting.Sloppy || notes.Length == 1 ? -5 : notes.Length < 5 ? -11 : -17;
        var single = notes.Length == 1 && family != Family.Piano;
        if (single && TrySlur(notes[0], onset, duration))
            return;
        // The index counts in order of striking, so the delay grows in a reversed strum too.
        foreach (var (index, (line, midi)) in (random.Sometimes(0.75) ? notes : notes.Reverse()).Index())
        {
            strokes.Add(new Stroke(onset + index * spacing, midi, letsRing ? 3 : duration, gain * random.Gain(softest, 0))
            {
                String = line,
                Meant = Array.Find(meant, note => note.String == line) is (_, > 0) other && other.Midi != midi ? other.Midi : null,
                AfterFirst = index * spacing,
                Cents = random.Around(cents, setting.Unison ? 1 : setting.Sloppy ? 11 : 5),
                Release = random.Between(0.02, 0.1),
                Bend = single && duration > 0.4 && random.Sometimes(legato ? 0.3 : 0.05) ? Ornament() : null,
            });
        }
        if (setting.TwoHanded && family == Family.Piano && notes is [var (_, alone)] && alone > 59)
            AddOtherHand(alone, onset, duration, gain);
    }

    /// <summary>On a piano the other hand may well be the louder one.</summary>
    void AddOtherHand(int midi, double onset, double duration, double gain)
    {
        // At least 7 semitones lower. The note isn't among the pitches of Played.
        var other = midi - random.OneOf(7, 8, 9, 12, 15, 16, 19, 24);
        var after = random.Between(0, 0.02);
        strokes.Add(new Stroke(onset + after, other, duration, gain * random.Gain(-3, 12)) { String = other, AfterFirst = after });
    }

    /// <summary>A hammer-on, pull-off or slide: the string that sounds goes on at another fret, a little softer.</summary>
    bool TrySlur((int String, int Midi) note, double onset, double duration)
    {
        // Needs an unbent stroke at most 0.6 s old and 1 to 4 semitones away, on the same string
        // unless the style is legato.
        if (strokes.LastOrDefault() is not { Bend: null } last || Math.Abs(last.Midi - note.Midi) is 0 or > 4
            || onset - last.Time > 0.6 || !legato && last.String != note.String || !random.Sometimes(legato ? 0.7 : 0.15))
        {
            return false;
        }
        var frets = note.Midi - last.Midi;
        var arrival = onset - last.Time;
        // The slide ends on arrival and leaves the old note at least 70 ms; if there is no time
        // for that, the value isn't positive and no slide is made.
        var glide = random.Sometimes(0.4) ? Math.Min(random.Between(0.04, 0.1), arrival - 0.07) : 0;
        // Moves in whole frets and stops short of the last, which the new stroke sounds: for 3
        // frets it gives 0, 1, 2.
        double FretsPassed(double time) => Math.Truncate(frets * Math.Clamp(1 + (time - arrival) / glide, 0, 0.99));
        strokes[^1] = last with { Duration = arrival - 0.002, Release = 0.008, Bend = glide > 0 ? FretsPassed : null };
        // After a hammered stroke the loss is at most 3 dB instead of 9, so a run of slurs doesn't
        // die away.
        strokes.Add(new Stroke(onset, note.Midi, letsRing ? 3 : duration, last.Gain * random.Gain(last.Hammered ? -3 : -9, 0))
        {
            String = last.String,
            Cents = last.Cents,
            Hammered = true,
        });
        return true;
    }

    /// <summary>A vibrato or a bend.</summary>
    Func<double, double> Ornament()
    {
        var depth = random.Between(0.1, 0.4);
        var semitones = random.Next(1, 3);
        var start = random.Between(0.05, 0.15);
        // The vibrato swings five times a second between 0 and its depth, never below the note;
        // the bend reaches one or two semitones in 0.15 s and stays.
        return random.Sometimes(0.5)
            ? time => depth * (1 - Math.Cos(Math.Tau * 5 * Math.Max(0, time - start))) / 2
            : time => semitones * Math.Clamp((time - start) / 0.15, 0, 1);
    }
}
