namespace Vesk.App.Practice;

public enum HitType { Perfect = 0, Good = 1, Ok = 2, Miss = 3 }

/// <summary>The judgement of one note.</summary>
/// <param name="rhythm">1, 0.8 or 0.6 on a hit; 0 for the right pitch at the wrong time; -1 for a wrong pitch.</param>
public readonly record struct NoteScore(int noteId, bool isHit, float rhythm, HitType hitType)
{
    /// <param name="onsetDiff">Milliseconds late; negative when early.</param>
    public static NoteScore Grade(int noteId, float onsetDiff, bool isPitchMatched) => onsetDiff switch
    {
        _ when !isPitchMatched => new(noteId, false, -1, HitType.Miss),
        >= -100 and < 100 => new(noteId, true, 1, HitType.Perfect),
        >= -150 and < 150 => new(noteId, true, 0.8f, HitType.Good),
        > -200 and < 200 => new(noteId, true, 0.6f, HitType.Ok),
        _ => new(noteId, false, 0, HitType.Miss),
    };
}
