namespace Vesk.App.Notation;

/// <summary>A song's score, read from MusicXML and never changed afterwards.</summary>
public sealed class MusicXML
{
    public bool hasPlectrum;

    /// <summary>Seconds of all notes of the last measure added up; see <see cref="NominalMeasureSeconds"/>.</summary>
    public float measureDuration;
    public string? songName;
    public string? performer;

    /// <summary>Quarter notes a minute, at the start.</summary>
    public int per_minute = 120;
    public int beats;
    public int beatType;
    public int capo;
    public int noteTotalCount;
    public int totalQuote;
    public readonly List<Measure_Node> measures = [];

    /// <summary>The opening rests, then one entry for each onset at which something is played.</summary>
    public readonly List<Note_Node> notes = [];
    public readonly List<Note_Node> allNotes = [];
    public readonly List<Harmony_Node> harmonyList = [];
    public DurationType minNoteType;
    public int maxDivisions;

    readonly Dictionary<int, int> measureIndices = [];

    /// <summary>Reads a score for the current instrument.</summary>
    public MusicXML(string xmlContent) : this(xmlContent, GlobalData.IsUkulele) { }

    /// <exception cref="ScoreFormatException">The text is no score.</exception>
    public MusicXML(string xmlContent, bool isUkulele) => new ScoreReader(this, isUkulele).ParseMusicXMLFile(xmlContent);

    public TempoMap Tempo { get; } = new();

    public double QuarterSeconds => 60.0 / per_minute;

    public double BeatSeconds => QuarterSeconds * 4 / beatType;

    public double NominalMeasureSeconds => beats * BeatSeconds;

    public double LengthSeconds { get; internal set; }

    /// <summary>The text of a score file in whatever encoding it declares, also of a compressed one.</summary>
    public static string Decode(byte[] file) => ScoreFile.Decode(file);

    /// <summary>Reads a score of one note, on any thread. The first reading has much to load and compile.</summary>
    public static MusicXML WarmUp() => new(Decode("""
        <?xml version="1.0" encoding="UTF-8"?><score-partwise><part><measure>
        <attributes><time><beats>4</beats></time></attributes><direction><per-minute>90</per-minute></direction><harmony/>
        <note><pitch><step>E</step><octave>4</octave></pitch><type>half</type><string>1</string><fret>0</fret></note>
        </measure></part></score-partwise>
        """u8.ToArray()), isUkulele: false);

    public double Quarters(double beatCount) => beatCount * 4 / beatType;

    public double OnsetQuarters(Note_Node note) => QuartersAt(note.measureId, note.xOffset);

    public double OnsetSeconds(Note_Node note) => Tempo.SecondsAt(OnsetQuarters(note));

    public double OnsetSeconds(Harmony_Node harmony) => Tempo.SecondsAt(QuartersAt(harmony.MeasureId, harmony.Offset));

    /// <summary>How long a note sounds, with all the notes it is tied to.</summary>
    public double SoundingSeconds(Note_Node note) =>
        Tempo.SecondsAt(OnsetQuarters(note) + Quarters(note.GetNoteWidth())) - OnsetSeconds(note);

    /// <summary>The index in <see cref="measures"/> of the measure with this id.</summary>
    public int MeasureIndex(int measureId) => measureIndices[measureId];

    public int GetMeasureCount() => measures.Count;

    public int GetNoteCount() => notes.Count;

    public int GetAllNoteCount() => allNotes.Count;

    public Note_Node GetNote(int noteId) => notes[noteId];

    public Note_Node GetNoteInAllNotesById(int id) => allNotes[id];

    public Measure_Node GetMeasure(int measureIndex) => measures[measureIndex];

    internal void AddNote(Note_Node note)
    {
        note.noteId = notes.Count;
        notes.Add(note);
    }

    internal void AddMeasure(Measure_Node measure)
    {
        measureIndices[measure.measureId] = measures.Count;
        measures.Add(measure);
    }

    internal void AddHarmony(Harmony_Node harmony) => harmonyList.Add(harmony);

    double QuartersAt(int measureId, float offset) => measures[MeasureIndex(measureId)].StartQuarters + Quarters(offset);
}
