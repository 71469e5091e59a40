namespace Vesk.App.Notation;

/// <summary>One note or rest of a score.</summary>
public sealed class Note_Node
{
    public int id = -1;
    public int measureId;

    /// <summary>Sounds together with the note before it.</summary>
    public bool isChord;
    public bool isBrokenChord;
    public bool isHammer;
    public Hammer_Node? hammer_On;
    public bool isSlide;
    public Slide_Node? slide;
    public bool isHarmonic;
    public bool isBend;
    public int bendAlter;
    public bool isVibrato;
    public bool isPercussive;
    public PercussiveType percussiveType = PercussiveType.none;
    public bool isAccent;
    public bool isStaccato;
    public bool mayBeMore;
    public string modeName = "";
    public int harmonyId = -1;
    public int voice = 1;

    /// <summary>Length in the divisions of its measure.</summary>
    public float duration;

    /// <summary>Length in seconds; 0 for chord members.</summary>
    public float durationTime;
    public DurationType type;
    public bool hasDot;

    /// <summary>Letter with "#" or "b"; null for rests.</summary>
    public string? step;
    public string? alter;
    public int octave;

    /// <summary>1 is the highest string.</summary>
    public int _string = -1;
    public int fret = -1;
    public bool isTieStart;
    public bool isTieStop;
    public Note_Node? tieNote;

    /// <summary>Onset in beats from the start of the measure.</summary>
    public float xOffset;

    /// <summary>Length in beats.</summary>
    public float width;

    /// <summary>Index in <see cref="MusicXML.notes"/>, or -1.</summary>
    public int noteId = -1;
    public readonly List<Note_Node> samePosXNoteList = [];
    public int idInTotalCount = -1;

    /// <summary>A rest before the first sounding note.</summary>
    public bool isResets;
    public bool isBrush;
    public bool isArpeggiate;
    public bool isMute;

    /// <summary>The strings are damped, so that a stroke has no pitch; on the guitar that is <see cref="isLeftMute"/>.</summary>
    public bool isChopped;
    public bool isLeftMute;
    public bool isRightMute;
    public Direction direction;
    public int fingering = Fingers.IndexFinger;
    public bool isHasFirngering;
    public readonly Beam[] beams = new Beam[3];
    public bool hasTuplet;

    /// <summary>The sounding pitch as a MIDI number; null for rests and unpitched notes.</summary>
    public int? Midi { get; internal set; }

    public BendType bendType => bendAlter switch { 1 => BendType.semitones, 2 => BendType.full, _ => BendType.none };

    public bool IsAccentAndStaccato => isAccent && isStaccato;

    public bool IsPartOfChord => isChord && harmonyId >= 0 && !isLeftMute && (isBrush || isArpeggiate);

    public bool IsPartOfLeftMute => isChord && isLeftMute;

    /// <summary>Length in beats, with all the notes it is tied to.</summary>
    public float GetNoteWidth()
    {
        var sum = 0f;
        for (var note = this; note != null; note = note.tieNote)
            sum += note.width;
        return sum;
    }

    public bool HasBeam() => beams[0] != Beam.Beam_none;
}
