namespace Vesk.App.Learning;

/// <summary>What the content build has found out about the lessons of an instrument, for their cards.</summary>
public sealed class LessonCards
{
    readonly Archive? archive;
    readonly JsonTree lessons;

    public LessonCards()
    {
        archive = ResLoader.LoadABWithDependencies($"{GlobalData.CurrentInstrument}/lessoncards".ToLowerInvariant());
        lessons = JsonTree.Parse(archive?.Load<TextAsset>("lessoncards")?.Text);
    }

    /// <summary>A still of the lesson's clip.</summary>
    public Texture? StillOf(string lessonId) => archive?.Load<Texture>(lessons[lessonId]["clip"].Text);

    public List<string> ChordsOf(string lessonId) => [.. lessons[lessonId]["chords"].Select(chord => chord.Text)];

    public Texture? DiagramOf(string chord) => archive?.Load<Texture>($"chord_{chord.Replace("#", "Sharp")}");

    /// <summary>The first notes of the lesson's song.</summary>
    public List<Note> NotesOf(string lessonId) => [.. lessons[lessonId]["notes"].Select(note => note.To<Note>())];

    /// <summary>One note or chord, timed in beats from the first.</summary>
    public sealed class Note
    {
        public float at;
        public float beats;

        /// <summary>The string; 0 for a chord. On a staff the line or space, counted from C0.</summary>
        public int line;

        /// <summary>The fret, or the chord's name.</summary>
        public string text = "";

        public int finger;
    }
}
