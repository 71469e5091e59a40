/*
 * Plays the timed steps in which a level and a course open on the map. Each routine holds the mask
 * while the map moves and the pieces change colour, releases it, waits until the study map is the
 * top panel and then invokes its callback. The level's routine leaves word in isReachedCourse
 * whether it has already brought the map to the course, and the next course routine reads and
 * clears it.
 */
using System.Collections;

namespace Vesk.App.Learning;

public abstract partial class StudyCourseUnlockController
{
    const float Beat = 1;
    const float PromptDelay = 0.2f;
    const int PromptLevel = 2;

    /// <summary>
    /// True only after a level unlock with the keyboard, which pans to the course itself; the
    /// course unlock then skips its own pan and one beat.
    /// </summary>
    bool isReachedCourse;

    IWaitable MapOnTop => Wait.Until(() => app.canvasManager.CheckTopPanel(VeskPanel.StudyMapPanel));

    /// <returns>False, and the callback never comes, when the map has no sign for that level.</returns>
    public bool UnlockLevel(int levelOrder, int courseOrder, Action? callback)
    {
        if (levelOrder >= lvBtns.Length)
        {
            AppLog.Error("等级Order越界");
            return false;
        }
        StartRoutine(UnlockLevelCoro(levelOrder, courseOrder, callback));
        return true;
    }

    public void UnlockCourse(int courseOrder, Action? callback) => StartRoutine(PlayUnlockEffectCoro(courseOrder, callback));

    public IEnumerator PlayUnlockEffectCoro(int courseOrder, Action? callback)
    {
        Logger.Log("解锁新course");
        HoldMask(true);
        yield return Wait.Seconds(Beat);
        _ = new LeftMoveMessage();
        if (!isReachedCourse)
        {
            mapManager.mapMoveController?.MoveToTargetPos(courseOrder);
            yield return Wait.Seconds(Beat);
        }
        isReachedCourse = false;
        Celebrate(courseOrder);
        yield return Wait.Seconds(animDuration);
        HoldMask(false);
        yield return MapOnTop;
        // The station already looks open since Celebrate; the data follows only now, when the map
        // is on top again.
        app.playgroundManager.EnableOneCourse(MapName.StudyMap, courseOrder);
        app.playgroundManager.newEnabledCourses.Clear();
        callback?.Invoke();
        yield return OfferNotifications();
    }

    IEnumerator UnlockLevelCoro(int levelOrder, int courseOrder, Action? callback)
    {
        Logger.Log("解锁新level");
        HoldMask(true);
        yield return Wait.Seconds(Beat);
        isReachedCourse = GlobalData.IsKeyboard;
        var sign = lvBtns[levelOrder].Node;
        // Negated coordinates bring a point to the middle: a sign at (300, -40) gives the target
        // (-300, 40).
        if (isReachedCourse)
            mapManager.mapMoveController?.MoveToTargetPos(courseOrder);
        else
            mapManager.mapMoveController?.MoveToTargetPos(-sign.X, -sign.Y);
        yield return Wait.Seconds(Beat);
        // A course without a line is passed over, but the beat after it is still waited.
        if (lineImagesArr.ElementAtOrDefault(courseOrder) is { } line)
            Paint(line, lineEnabledColor, isAnim: true);
        yield return Wait.Seconds(Beat);
        HoldMask(false);
        app.canvasManager.PushPanel(VeskPanel.LevelSplash);
        yield return MapOnTop;
        app.userManager.me?.isReachedNewLevel = false;
        callback?.Invoke();
    }

    void Celebrate(int courseOrder)
    {
        SetLockStatus(courseOrder, isEnabled: true, isAnim: true);
        StudyMapPanel.Instance?.CountBiscuits();
        // Without a station or a particle node there is no confetti, but the sound still plays.
        if (courseItemsArr.ElementAtOrDefault(courseOrder) is { } station && Node.Parent?.Find("_UnlockParticle") is { } confetti)
        {
            confetti.Position = station.Node.Position;
            confetti.GetAllBelow<Particles>().ForEach(particles => particles.Play());
        }
        Logger.Log($"courseOrder:{courseOrder}");
        app.audioManager.PlaySFX(LoadUnlockAudio(courseOrder));
    }

    IEnumerator OfferNotifications()
    {
        // Read before the pause, so a level change during it does not alter the decision.
        var level = CurrentLevel;
        var areAllowed = PlatformCommunication.GetInstance().isOpenMessagePush();
        Logger.Log($"学习世界level升级，星星动画结束 ： 系统是否开启消息推送权限 ----> ： {areAllowed}");
        yield return Wait.Seconds(PromptDelay);
        // The prompt comes only at level 2 with push messages off; level 3, or level 2 with them
        // on, ends here.
        if (level != PromptLevel || areAllowed)
            yield break;
        app.canvasManager.PushPanel(VeskPanel.OpenMessagePushPanel);
        NotificationOffer.Stamp();
    }
}
