namespace Vesk.App.Learning;

/// <summary>The learner's progress in one lesson, and what its last run left for the screens to show.</summary>
[Scriptable]
public abstract class LessonState
{
    public bool isEnabled;

    /// <summary>How far the last run got, from 0 to 1.</summary>
    public float progress;

    /// <summary>The last run won more stars than any before it.</summary>
    public bool isPlayStarAnim;

    /// <summary>The last run opened the next lesson.</summary>
    public bool isGoToNextLesson;

    public bool isPlayGetBiscuitAnim;
    public int lessonGetBiscuitNum;

    public abstract bool IsPassed { get; }

    public virtual void SetState(Json_lessonsWithUnlock entry) => isEnabled = ParseHelper.ToBool(entry.isEnabled);

    public virtual void SetData(Json_progress reply)
    {
    }

    public virtual void SetBiscuit(Json_progress reply)
    {
        if (reply.biscuitTransactions.Count == 0)
            lessonGetBiscuitNum = 0;
        foreach (var transaction in reply.biscuitTransactions)
        {
            if (transaction.IsLessonBiscuit)
            {
                isPlayGetBiscuitAnim = true;
                lessonGetBiscuitNum = transaction.amount;
            }
            else if (transaction.IsCourseBiscuit)
            {
                PlaygroundManager.Instance?.GetMapData(reply.mapName)?.coursePassAddBiscuit = transaction.amount;
            }
        }
        if (reply.userAssetsInfo is { } balances)
            VeskApplication.instance.userManager.me?.BiscuitsCoin = balances.biscuit;
    }

    /// <summary>Counts the last run.</summary>
    public abstract void Finish();
}
