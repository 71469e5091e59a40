using System.Collections;

namespace Vesk.App.Learning;

// Switching the grade: the map is replaced behind a cover, the widgets stay.
public sealed partial class StudyMapPanel
{
    const float fadeTime = 0.3f;

    Image excessiveImageBg = null!;
    bool isLoad;
    float loadTime;
    bool isChangeCourse;
    CourseGrade shownGrade;

    public void ChangeCourse(Message message)
    {
        excessiveImageBg.Node.KillTweens();
        excessiveImageBg.Node.Active = true;
        excessiveImageBg.TweenAlpha(1, fadeTime);
        (isChangeCourse, isLoad, loadTime) = (true, true, 0);
        app.playgroundManager.ChangeCourseLoadMap(MapName.StudyMap, OnLoadMapAction);
    }

    void OnLoadMapAction()
    {
        isLoad = false;
        if (!IsDestroyed)
            RestartRoutine(ChangeCourseToLoad());
    }

    IEnumerator ChangeCourseToLoad()
    {
        if (loadTime < fadeTime)
            yield return Wait.Seconds(fadeTime - loadTime);
        OpenInitialize();
        UpdateView();
    }

    void OpenInitialize()
    {
        MapRoot?.Destroy();
        LiftCover();
        LoadBundleMap();
        InitMap();
    }

    void CancelGradeSwitch()
    {
        isLoad = false;
        GlobalData.CurrentCourseGrade = shownGrade;
        GlobalData.WriteCourseGradePrefs();
        levelSelectWidget?.RightMove();
        LiftCover();
    }

    void LiftCover() => excessiveImageBg.TweenAlpha(0, fadeTime).OnComplete(() => excessiveImageBg.Node.Active = false);
}
