namespace Vesk.App.Practice;

/// <summary>Keeps the latest judgement of each note of a song, and derives the figures of the run from them.</summary>
/// <param name="noteTotalCount">Played positions in the song; those never judged count as zero.</param>
public sealed class NoteScoreStore(int noteTotalCount, float goodFactor = 0.95f, float okFactor = 0.6f)
{
    const float perfectFactor = 1;
    const float FailingLoss = 0.4f;

    readonly Dictionary<int, NoteScore> notesScoreDic = new(noteTotalCount);

    // The first few misses are measured against this many notes, so that a run doesn't end on its first note.
    readonly int minCheckNoteCount = Math.Clamp(noteTotalCount, 1, 15);

    public float lossScore { get; private set; }

    public int Count => notesScoreDic.Count;

    public float LossRatio => lossScore / Math.Max(Count, minCheckNoteCount);

    public bool HasFailed => LossRatio > FailingLoss;

    /// <summary>From 0, calm, to 3, about to fail.</summary>
    public int Alarm => LossRatio switch { < 0.1f => 0, < 0.2f => 1, < 0.3f => 2, _ => 3 };

    public float Score => Count == 0 ? 0 : (OnTimeWeight + CountOf(HitType.Ok) * okFactor) / noteTotalCount;

    public float Pitch => Count == 0 ? 0 : (float)OnTimeCount / noteTotalCount;

    public float Rhythm => OnTimeCount == 0 ? 0 : OnTimeWeight / OnTimeCount;

    int OnTimeCount => CountOf(HitType.Perfect) + CountOf(HitType.Good);

    float OnTimeWeight => CountOf(HitType.Perfect) * perfectFactor + CountOf(HitType.Good) * goodFactor;

    public static NoteScoreStore For(int noteTotalCount, Instrument instrument, bool isIntermediate) => instrument switch
    {
        Instrument.Ukulele => new(noteTotalCount, goodFactor: 0.8f),
        Instrument.Guitar when isIntermediate => new(noteTotalCount, okFactor: 0.7f),
        _ => new(noteTotalCount),
    };

    public void Add(NoteScore score)
    {
        if (TryGet(score.noteId, out var earlier))
            lossScore -= GetMissScoreByHitType(earlier.hitType);
        notesScoreDic[score.noteId] = score;
        lossScore += GetMissScoreByHitType(score.hitType);
    }

    public bool TryGet(int noteId, out NoteScore score) => notesScoreDic.TryGetValue(noteId, out score);

    public int CountOf(HitType grade) => notesScoreDic.Values.Count(score => score.hitType == grade);

    public void ForgetLoss() => lossScore = 0;

    public void Clear() => notesScoreDic.Clear();

    float GetMissScoreByHitType(HitType grade) => 1 - grade switch
    {
        HitType.Perfect => perfectFactor,
        HitType.Good => goodFactor,
        HitType.Ok => okFactor,
        _ => 0,
    };
}
