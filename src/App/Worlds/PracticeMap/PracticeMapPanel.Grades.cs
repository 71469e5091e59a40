/*
 * ReloadMap fades in excessiveImage and asks for the course data; when that arrives, ShowNewMap
 * waits until the cover has had time to close, exchanges the map and lifts the cover. If the
 * request is abandoned, the old map stays and only the cover is lifted.
 */
using System.Collections;
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

// Switching the grade: the map is replaced behind a cover, the widgets stay.
public sealed partial class PracticeMapPanel
{
    const float FadeTime = 0.3f;

    bool isLoad;
    float loadTime;
    CourseGrade shownGrade;

    Image excessiveImage => Node.Require<Image>("excessiveImage");

    void ReloadMap()
    {
        // A LiftCover still running would pull the alpha back to 0 and switch the cover off at its
        // end.
        excessiveImage.Node.KillTweens();
        excessiveImage.Node.Active = true;
        excessiveImage.TweenAlpha(1, FadeTime);
        (isLoad, loadTime) = (true, 0);
        app.playgroundManager.ChangeCourseLoadMap(MapName.PracticeMap, () =>
        {
            isLoad = false;
            if (!IsDestroyed)
                RestartRoutine(ShowNewMap());
        });
    }

    IEnumerator ShowNewMap()
    {
        if (loadTime < FadeTime)
            yield return Wait.Seconds(FadeTime - loadTime);
        // OpenInitialize adds the next map under the same name, so the old one goes first.
        Node[MapNode].Destroy();
        OpenInitialize();
        levelSelectWidget?.ResetBtnPos();
        UpdateView();
        LiftCover();
    }

    void OnRequestAbandoned()
    {
        if (!isLoad)
            return;
        isLoad = false;
        GlobalData.CurrentCourseGrade = shownGrade;
        GlobalData.WriteCourseGradePrefs();
        levelSelectWidget?.RightMove();
        LiftCover();
    }

    void LiftCover() => excessiveImage.TweenAlpha(0, FadeTime).OnComplete(() => excessiveImage.Node.Active = false);
}
