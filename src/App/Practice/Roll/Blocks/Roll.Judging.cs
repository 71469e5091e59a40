using Vesk.App.Notation;
using Vesk.Hearing;

namespace Vesk.App.Practice;

public sealed partial class Roll
{
    /// <summary>The pitches to listen for, by string; 0 where none sounds.</summary>
    readonly int[] midiNotes = new int[6];
    bool isDetected;
    bool isNotShowResult;

    public NoteScore noteScore { get; private set; }

    /// <summary>Whether the last judgement was a hit, also one that was vetoed.</summary>
    public bool isHit { get; private set; }

    /// <summary>Semitones above the open string of the harmonics at frets 3 to 17.</summary>
    static ReadOnlySpan<int> HarmonicIntervals => [31, 28, 24, 18, 19, 20, 28, 22, 23, 12, 25, 26, 34, 28, 36];

    static IReadOnlyList<int> Strings => GlobalData.IsUkulele ? OpenStrings.Ukulele : OpenStrings.Guitar;

    /// <summary>The pitch that is listened for; 0 for a note without one.</summary>
    public static int PitchOf(Note_Node note) =>
        note.isPercussive ? 0 : note.isHarmonic ? GetHarmonicMidi(note.fret, note._string) : note.Midi ?? 0;

    public static int GetHarmonicMidi(int fret, int _string) =>
        GetKeynoteMidi(_string) + (fret is >= 3 and <= 17 ? HarmonicIntervals[fret - 3] : fret + 12);

    [Scriptable]
    public static int GetKeynoteMidi(int _string) => _string >= 1 && _string <= Strings.Count ? Strings[_string - 1] : 0;

    public static Technique GetSpecialTechs(Note_Node note) => note switch
    {
        { isChopped: true } => Technique.Muted,
        { isBend: true } => note.bendType == BendType.semitones ? Technique.HalfBend : Technique.FullBend,
        { isVibrato: true } => Technique.Vibrato,
        { isPercussive: true } => Technique.Percussive,
        _ => Technique.Plain,
    };

    /// <summary>Whether the wavy line stands beside any of the notes that sound together.</summary>
    public static bool IsRolled(Note_Node note) => note.isArpeggiate || note.samePosXNoteList.Exists(other => other.isArpeggiate);

    /// <summary>Lets the block ask again while it is in the detection window.</summary>
    public void EndDetectNotes() => isDetected = false;

    /// <summary>For a listener of <see cref="RollHitMessage"/>: this judgement is neither shown nor recorded.</summary>
    public void NotShowResultOnGuide() => isNotShowResult = true;

    /// <summary>The learner leaves the note out: it counts neither as hit nor as miss.</summary>
    public void LeaveOut()
    {
        if (!isInitialized)
            return;
        isDetected = true;
        tablatureVC.Requests.Leave(this);
        tablatureVC.Scores.Skip(note.noteId);
        foreach (var block in moreRollList.Prepend(this))
            block.RestoreColors();
    }

    /// <summary>For trying the roll without a microphone: a perfect hit.</summary>
    public void TestForWindows() => Judge(0, isPitchMatched: true);

    /// <summary>For trying the roll without a microphone: a wrong note, late.</summary>
    public void TestForPC() => Judge(Stage.Random.Next(150, 200), isPitchMatched: false);

    internal void Judge(float onsetDiff, bool isPitchMatched)
    {
        if (!isInitialized)
            return;
        var grade = NoteScore.Grade(note.noteId, onsetDiff, isPitchMatched);
        tablatureVC.Requests.Leave(this);
        isHit = grade.isHit;
        isDetected = true;
        isNotShowResult = false;
        judged.Send();
        if (!isNotShowResult)
        {
            noteScore = grade;
            ShowRessult(grade.hitType);
            tablatureVC.AddNoteScore(grade);
        }
        settled.Send();
    }

    void AddMidiNotes(Note_Node sounding)
    {
        if (sounding._string >= 1 && sounding._string <= midiNotes.Length)
            midiNotes[sounding._string - 1] = PitchOf(sounding);
    }

    void StartDetectNotes()
    {
        if (isSkip || !Session.IsJudged)
            return;
        isDetected = true;
        var request = new NoteRequest(tablatureVC.Requests.Enter(this), midiNotes)
        {
            Time = tablatureVC.TimeAt(Node.X),
            Window = TablatureViewController.precision,
            Duration = note.durationTime,
            Technique = GetSpecialTechs(note),
            Rolled = IsRolled(note),
            OpenStrings = Strings,
        };
        PeluAU.TryNotes(request, tablatureVC.Requests.callbackDelegate);
        PaintBackground(Color.White);
    }

    void ShowStoredResult()
    {
        var isStored = tablatureVC.Scores.TryGet(note.noteId, out var stored);
        noteScore = stored;
        if (!isStored)
            RestoreColors();
        else if (stored.isHit)
            PaintBackground(Color.White);
        else
            ShowRessult(HitType.Miss);
    }
}
