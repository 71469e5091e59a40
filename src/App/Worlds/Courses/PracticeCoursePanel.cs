using Vesk.App.Guidance;
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>A course of the practice world: a neck on which each fret is a lesson, or a piano with a key for each.</summary>
public sealed class PracticeCoursePanel : CourseListPanel
{
    const int KeysOfOctave = 7;

    /// <summary>Frets or keys, which move with the lessons behind the frame.</summary>
    public Node frets = null!;

    protected override string PageName => "墩子内歌曲界面";

    public static PracticeCoursePanel? GetInstance() => Stage.Current.Live<PracticeCoursePanel>();

    public override void OnOpen()
    {
        GuideFunnel.PracticeBoard.Report($"从地图进来的-{Funnels.Grade}");
        base.OnOpen();
        if (CurrentLesson >= itemList.Count)
            Logger.Error("error", "下标越界");
    }

    protected override void LateUpdate() => frets.Y = scrollController.Way % (KeysOfOctave * scrollController.RowHeight);

    /// <summary>Leads to the course of the study world from which the learner came to practise, else to the map.</summary>
    protected override void OnClickReturnBtn()
    {
        var course = StoredSettings.GetString(StudyCoursePanel.ReturnCourseKey);
        if (app.isClickMatchPracticeBtn)
            app.playgroundManager.OnLoadCourseToMatch(MapName.StudyMap, course);
        else
            app.canvasManager.SwitchToMapPanel();
    }
}
