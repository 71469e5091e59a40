using Vesk.App.Practice;

namespace Vesk.App.Learning;

/// <summary>The progress in a lesson whose runs are scored from 0 to 1.</summary>
[Scriptable]
public abstract class ScoredState : LessonState
{
    public float score;
    public float highestScore;

    /// <summary>The last run set a best score that the course board is to show.</summary>
    public bool isUpdateHighestScore;

    /// <summary>What the last run added to the best score, in hundredths; -1 before the first run.</summary>
    public int highestScoreIncrement = -1;

    public override bool IsPassed => ScoreRules.ScoreToStarLevel(highestScore) > 0;

    public override void SetState(Json_lessonsWithUnlock entry)
    {
        base.SetState(entry);
        highestScore = ServerText.Float(entry.highestScore);
    }

    /// <summary>Makes the last score the best one, if it is better.</summary>
    protected bool RaiseHighestScore()
    {
        if (score <= highestScore)
        {
            isUpdateHighestScore = false;
            highestScoreIncrement = 0;
            return false;
        }
        isPlayStarAnim |= ScoreRules.ScoreToStarLevel(score) > ScoreRules.ScoreToStarLevel(highestScore);
        highestScoreIncrement = ScoreRules.Hundredths(score) - ScoreRules.Hundredths(highestScore);
        highestScore = score;
        return true;
    }
}
