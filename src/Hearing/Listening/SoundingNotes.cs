/*
 * Follows the strings of a chord or the keys of a keyboard through the ear's spectra and shows the
 * result as bits in Sounding. Listen is called again and again and takes up the frames that have
 * become available since. Where something new begins, it asks for each note whether it was struck;
 * at regular checks it looks for wrongly fingered strings and then rebuilds Sounding. The notes
 * carry the state between these steps, as frame numbers of strokes, hints and slips. Slips and
 * rivals concern chords only.
 */
namespace Vesk.Hearing;

/// <summary>Which of some notes are sounding: each from when it is heard to begin until it has died away or is damped.</summary>
sealed class SoundingNotes
{
    public const int LowestKey = 36;

    /// <summary>
    /// Must stay within 64, as each key has a bit in a long; these are keys 36 to 96.
    /// </summary>
    const int KeyCount = 61;
    const float Faded = 0.002f;
    const float LeastNovelty = 0.03f;
    const double LongestSeconds = 3;
    const int FramesBetweenChecks = 4;
    const int StrumFrames = 24;
    const float LeastDoubt = 5;
    const int ChecksUntilWrong = 3;

    readonly Note[] notes;
    readonly int[] chord;
    readonly float threshold;
    readonly StrayNotes? strays;
    long frame = -1;
    long strumStart = Note.LongAgo;
    long lastStrike = Note.LongAgo;
    long lastLook = Note.LongAgo;

    /// <summary>
    /// An empty chord means a keyboard, which has no strays to listen for.
    /// </summary>
    SoundingNotes(Note[] notes, float threshold, int[] chord) =>
        (this.notes, this.threshold, this.chord, strays) = (notes, threshold, chord, chord.Length == 0 ? null : new StrayNotes(chord));

    /// <summary>Bit i stands for note i.</summary>
    public long Sounding { get; private set; }

    /// <summary>The strings of a chord, which may be strummed or picked one by one.</summary>
    public static SoundingNotes OfChord(IReadOnlyList<int> pitches)
    {
        int[] chord = [.. pitches.Where(IsNote).Distinct()];
        // A pitch that is no note still gets an empty Note, so that bit i keeps matching pitch i.
        // Having no targets, it is never struck, and so Targets[0] is never read from it. The
        // others have two targets: within the chord, and alone.
        var strings = pitches.Select(midi => IsNote(midi)
            ? new Note([new(midi, chord), new(midi, [midi])], RivalsOf(midi))
            : new Note([], []));
        return new SoundingNotes([.. strings], threshold: 1, chord);

        // A neighbour that coincides with a partial of the chord can't be told from it and is no
        // rival: with 40 and 51 in the chord, 52 is left out for 51.
        Target[] RivalsOf(int midi) =>
        [
            .. from step in (int[])[-1, 1]
               where !chord.Any(other => IsPartialOf(midi + step, other))
               select new Target().AimBeside(midi, step, chord),
        ];

        static bool IsNote(int midi) => midi is > 0 and <= Pitch.HighestMidi;
    }

    public static SoundingNotes OfKeyboard() =>
        new([.. Enumerable.Range(LowestKey, KeyCount).Select(midi => new Note([new(midi, [midi])], []))], threshold: 2, []);

    public void Listen(Ear ear)
    {
        // The first call starts at the present, so earlier sound is passed over.
        if (frame < 0)
            frame = ear.Listener.Count / Listener.Hop;
        for (; ear.Spectra.Cover(frame, careful: true); frame += 2)
        {
            if (ear.Spectra.Brief.Novelty(frame) > LeastNovelty)
            {
                foreach (var note in notes)
                    LookForAttack(ear, note);
            }
            // True at every fourth frame visited, which is every eighth frame.
            if (frame / 2 % FramesBetweenChecks == 0)
            {
                // Comes before Check, which silences the strings marked here.
                LookForSlips(ear);
                Check(ear);
            }
        }
    }

    static bool Doubles(Note upper, Note lower) =>
        upper.Targets.Length > 1 && lower.Targets.Length > 1
        && IsPartialOf(upper.Targets[0].Midi, lower.Targets[0].Midi);

    static bool IsPartialOf(int upper, int lower) => upper - lower is 0 or 12 or 19 or 24;

    void LookForAttack(Ear ear, Note note)
    {
        foreach (var target in note.Targets)
        {
            // Either target is enough for a stroke. A weaker answer is kept as a hint, which Check
            // may turn into a stroke.
            var answer = Ask(ear, target);
            if (answer > threshold)
                Strike(ear, note);
            else if (answer > Nets.Hopeless / 2)
                note.PerhapsStruckAt = frame;
        }
        if (note.StruckAt == frame || note.PerhapsStruckAt == frame)
            Doubt(ear, note);
    }

    /// <summary>Once for each strum, a moment after its last string.</summary>
    void LookForSlips(Ear ear)
    {
        // If the new tones don't reach the last stroke yet, lastLook stays as it is and a later
        // check tries again.
        if (chord.Length < 2 || lastStrike <= lastLook || !ear.NewTones.Cover(lastStrike))
            return;
        lastLook = lastStrike;
        ear.NewTones.Compare(strumStart, lastStrike);
        foreach (var note in notes)
        {
            if (note.Doubt > LeastDoubt && ear.FindSlip(note.DoubtAt - 2, note.Targets[0], chord, LeastDoubt) is { } wrong
                && !IsLikelier(wrong, note))
            {
                note.MisfingeredAt = lastStrike;
            }
        }
        // Only now, because IsLikelier compares the doubts of all notes during the loop above.
        foreach (var note in notes)
            note.Doubt = 0;
    }

    /// <summary>Whether a wrong note is rather another string's.</summary>
    bool IsLikelier(int wrong, Note than)
    {
        foreach (var note in notes)
        {
            if (note.Doubt > than.Doubt && Ear.CouldSound(note.Targets[0].Midi, wrong))
                return true;
        }
        return false;
    }

    void Doubt(Ear ear, Note note)
    {
        // Keeps the greatest odds since the last look, and their frame.
        if (chord.Length > 1 && ear.SlipOdds(frame, note.Targets[0], chord, careful: true) is var odds && odds > note.Doubt)
            (note.Doubt, note.DoubtAt) = (odds, frame);
    }

    float Ask(Ear ear, Target target) => ear.Struck(frame, target, careful: true);

    void Strike(Ear ear, Note note)
    {
        // Measured from the last stroke, not the first: strokes at frames 100, 120 and 140 are one
        // strum that starts at 100.
        if (frame - lastStrike > StrumFrames)
        {
            strumStart = frame;
            strays?.BeginStrum(ear.Listener, frame * Listener.Hop);
        }
        (note.StruckAt, note.Loudest, lastStrike) = (frame, Level(ear, note), frame);
    }

    void Check(Ear ear)
    {
        Sounding = 0;
        strays?.Listen(ear.Listener);
        for (var i = 0; i < notes.Length; i++)
        {
            var note = notes[i];

            // All partials of a string an octave above another lie under that one's, so a hint of it has to do.
            foreach (var lower in notes)
            {
                // With the lower string struck at 100 and a hint at 110, the check at 112 counts
                // as the stroke. StruckAt is then later than the hint, so it isn't used twice.
                if (Doubles(note, lower) && note.StruckAt < note.PerhapsStruckAt
                    && Math.Abs(note.PerhapsStruckAt - lower.StruckAt) < StrumFrames && frame - lower.StruckAt < 2 * StrumFrames)
                {
                    Strike(ear, note);
                }
            }
            // Also skips notes never struck. A slip at frame 100 still silences a stroke at 110,
            // but not one at 124.
            if ((frame - note.StruckAt) * Listener.FrameSeconds > LongestSeconds
                || note.MisfingeredAt > note.StruckAt - StrumFrames)
            {
                continue;
            }
            var level = Level(ear, note);
            note.Loudest = Math.Max(note.Loudest, level);
            // The hint is cleared too, or it would be later than StruckAt and could strike the
            // ended note again.
            if (level <= Faded * note.Loudest)
                note.StruckAt = note.PerhapsStruckAt = Note.LongAgo;
            else if (!IsMisfingered(note))
                Sounding |= 1L << i;
        }
    }

    /// <summary>A wrong string that has rung on for a while stays wrong when it fades sooner than the others.</summary>
    bool IsMisfingered(Note note)
    {
        var isWrong = SoundsBeside(note, onlyNew: true);
        // Counts wrong checks in a row, and only once the stroke is more than 24 frames old. The
        // third silences the string until it is struck anew; before that, a rival silences it for
        // this check only.
        note.WrongChecks = isWrong && frame - note.StruckAt > StrumFrames ? note.WrongChecks + 1 : 0;
        if (note.WrongChecks >= ChecksUntilWrong)
            note.MisfingeredAt = frame;
        return isWrong || SoundsBeside(note, onlyNew: false);
    }

    bool SoundsBeside(Note note, bool onlyNew)
    {
        foreach (var rival in note.Rivals)
        {
            if (strays?.Include(rival, onlyNew) == true)
                return true;
        }
        return false;
    }

    float Level(Ear ear, Note note)
    {
        var spectra = ear.Spectra.Long.Heard;
        var sum = 0f;
        // Needs at least one target with four places.
        foreach (var hertz in note.Targets[0].Places.AsSpan(0, 4))
            sum += Contrast.Read(spectra[frame].Power, hertz * spectra.BinsPerHertz);
        return sum;
    }

    sealed class Note(Target[] targets, Target[] rivals)
    {
        /// <summary>
        /// An int's minimum in a long, so that subtracting it from a frame can't overflow.
        /// </summary>
        public const long LongAgo = int.MinValue;

        public Target[] Targets { get; } = targets;

        /// <summary>The same string a fret higher or lower.</summary>
        public Target[] Rivals { get; } = rivals;

        /// <summary>
        /// Earlier than LongAgo by far more than a strum, so a note without a slip never passes for
        /// misfingered.
        /// </summary>
        public long MisfingeredAt { get; set; } = 2 * LongAgo;

        public int WrongChecks { get; set; }

        public long StruckAt { get; set; } = LongAgo;

        public float Doubt { get; set; }

        public long DoubtAt { get; set; }

        public long PerhapsStruckAt { get; set; } = LongAgo;

        public float Loudest { get; set; }
    }
}
