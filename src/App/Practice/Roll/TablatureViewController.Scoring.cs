namespace Vesk.App.Practice;

public sealed partial class TablatureViewController
{
    public Sprite? miss;
    public Sprite? ok;
    public Sprite? good;
    public Sprite? perfect;

    /// <summary>Tints of the background, from calm to alarmed.</summary>
    public Sprite[] bgSprites = [];

    Image bgMaskImage = null!;

    public NoteScoreStore Scores { get; set; } = new(0);

    /// <summary>How often the engine was asked to listen.</summary>
    public int RequestCount => Requests.Count;

    internal RequestRing Requests { get; } = new();

    public void AddNoteScore(NoteScore score)
    {
        Scores.Add(score);
        if (Session.IsPerformance && Scores.HasFailed)
        {
            Session.GameOver();
            Scores.ForgetLoss();
        }
        SetPracticeBGImageByLossScore(true);
    }

    /// <summary>The empty record for a note that was not judged.</summary>
    public NoteScore GetNoteScore(int noteShowId) => Scores.TryGet(noteShowId, out var score) ? score : default;

    public float GetScore() => Scores.Score;

    public float GetPitch() => Scores.Pitch;

    public float GetRhythm() => Scores.Rhythm;

    public float GetProgress() => songLengthInSeconds > 0 ? audioTime / songLengthInSeconds : 0;

    public bool IsSend() => Scores.Count > 0;

    public void ResetRollsCount()
    {
        AppLog.Info("清空数据");
        Scores.Clear();
    }

    /// <param name="isFromRoll">False starts anew: no loss and a calm background.</param>
    public void SetPracticeBGImageByLossScore(bool isFromRoll)
    {
        if (!isFromRoll)
            Scores.ForgetLoss();
        SetColorOnLossScore(bgSprites[Session.IsPerformance ? Scores.Alarm : 0]);
    }

    /// <summary>The calm tint is clear, so it need not be drawn.</summary>
    public void SetColorOnLossScore(Sprite sprite)
    {
        bgMaskImage.Sprite = sprite;
        bgMaskImage.Enabled = sprite != bgSprites[0];
    }

    public void ShowPracticeScore() => practiceModelScore.ShowPracticeScore(
        ScoreRules.Hundredths(GetPitch()), ScoreRules.Hundredths(GetRhythm()), ScoreRules.Hundredths(GetScore()));

    public void DisablePracticeScore() => practiceModelScore.DisablePracticeScore();

    public void InitPracticeScoreRtf(bool isPerformance) =>
        practiceModelScore.InitRtf(isPerformance, musicWidth + timeLinePosX - 6);

    public void ClearNoteResult()
    {
        foreach (var roll in rollList)
            roll.DisableResult();
    }

    /// <summary>Leaves out the notes that the engine still listens for.</summary>
    public void DropOpenRequests()
    {
        foreach (var roll in rollList.Where(Requests.Holds))
            roll.LeaveOut();
    }

    /// <summary>The engine drops its open requests when the song is moved.</summary>
    void RenewOpenRequests()
    {
        foreach (var roll in rollList)
        {
            if (Requests.Holds(roll))
                roll.EndDetectNotes();
        }
    }
}
