namespace Vesk.App.Practice;

/// <summary>Keeps the latest judgement of each note of a song, and derives the figures of the run from them.</summary>
/// <param name="noteTotalCount">Played positions in the song; those never judged count as zero.</param>
/// <param name="goodPoints">What a grade is worth, out of 100; whole numbers, so that many equal notes add up exactly.</param>
public sealed class NoteScoreStore(int noteTotalCount, int goodPoints = 95, int okPoints = 60)
{
    const int FullPoints = 100;
    const int FailingLoss = 40;

    readonly Dictionary<int, NoteScore> notesScoreDic = new(noteTotalCount);
    readonly HashSet<int> skipped = [];

    // The first few misses are measured against this many notes, so that a run doesn't end on its first note.
    readonly int minCheckNoteCount = Math.Clamp(noteTotalCount, 1, 15);

    int lostPoints;

    public int Count => notesScoreDic.Count;

    /// <summary>Points lost for each note judged, out of 100.</summary>
    public float Loss => (float)lostPoints / Math.Max(Count, minCheckNoteCount);

    public bool HasFailed => Loss > FailingLoss;

    /// <summary>From 0, calm, to 3, about to fail.</summary>
    public int Alarm => Loss switch { < 10 => 0, < 20 => 1, < 30 => 2, _ => 3 };

    public float Score => Share(OnTimePoints + CountOf(HitType.Ok) * okPoints, NotesThatCount);

    public float Pitch => Share(OnTimeCount * FullPoints, NotesThatCount);

    public float Rhythm => Share(OnTimePoints, OnTimeCount);

    int NotesThatCount => noteTotalCount - skipped.Count;

    int OnTimeCount => CountOf(HitType.Perfect) + CountOf(HitType.Good);

    int OnTimePoints => CountOf(HitType.Perfect) * FullPoints + CountOf(HitType.Good) * goodPoints;

    public static NoteScoreStore For(int noteTotalCount, Instrument instrument, bool isIntermediate) => instrument switch
    {
        Instrument.Ukulele => new(noteTotalCount, goodPoints: 80),
        Instrument.Guitar when isIntermediate => new(noteTotalCount, okPoints: 70),
        _ => new(noteTotalCount),
    };

    public void Add(NoteScore score)
    {
        if (TryGet(score.noteId, out var earlier))
            lostPoints -= LostBy(earlier.hitType);
        skipped.Remove(score.noteId);
        notesScoreDic[score.noteId] = score;
        lostPoints += LostBy(score.hitType);
    }

    /// <summary>The run is judged as if the song didn't have that note.</summary>
    public void Skip(int noteId) => skipped.Add(noteId);

    public bool TryGet(int noteId, out NoteScore score) => notesScoreDic.TryGetValue(noteId, out score);

    public int CountOf(HitType grade) => notesScoreDic.Values.Count(score => score.hitType == grade);

    public void ForgetLoss() => lostPoints = 0;

    public void Clear()
    {
        notesScoreDic.Clear();
        skipped.Clear();
    }

    static float Share(int points, int notes) => notes == 0 ? 0 : (float)points / (notes * FullPoints);

    int LostBy(HitType grade) => FullPoints - grade switch
    {
        HitType.Perfect => FullPoints,
        HitType.Good => goodPoints,
        HitType.Ok => okPoints,
        _ => 0,
    };
}
