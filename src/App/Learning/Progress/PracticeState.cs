using Vesk.App.Practice;
using Vesk.App.Worlds;

namespace Vesk.App.Learning;

/// <summary>The progress in a song exercise.</summary>
[Scriptable]
public sealed class PracticeState : ScoredState
{
    public float pitchScore;
    public float rhythmScore;

    /// <summary>The second of the song at which the last run ended.</summary>
    public float duration;

    public int practiceTimes;
    public bool isFirstTimePassingThisPractice;

    /// <summary>The share of learners that the last run has left behind; 0 until the server has answered its report.</summary>
    public float betterThanOtherUsersPercentage;

    public override void SetState(Json_lessonsWithUnlock entry)
    {
        base.SetState(entry);
        practiceTimes = entry.playTimes;
    }

    /// <summary>Takes over all that is known of a song that is started from the song book: its best score.</summary>
    public void SetPlayMapLessonState(SongInfo song) => highestScore = song.highestScore;

    public override void SetData(Json_progress reply)
    {
        if (reply.leadingRatio != "")
            betterThanOtherUsersPercentage = ServerText.Float(reply.leadingRatio);
        if (reply.isFirstTimePassingThisPractice != "")
            isFirstTimePassingThisPractice = ServerText.Flag(reply.isFirstTimePassingThisPractice);
    }

    public override void Finish()
    {
        practiceTimes++;
        betterThanOtherUsersPercentage = 0;
        var hadPassed = highestScore >= ScoreRules.PassMark;
        if (!RaiseHighestScore())
            return;
        isFirstTimePassingThisPractice = !hadPassed && score >= ScoreRules.PassMark;
        isUpdateHighestScore |= PlaygroundManager.Instance?.GetMapData()?.mapName == MapName.StudyMap;
    }
}
