namespace Vesk.App.Practice;

/// <summary>Choose by ear: a side, a picture, or the order of some phrases.</summary>
public sealed class ListenChoosePanel : ExercisePanel
{
    const string SampleLessonId = "5f0297eb14f1ca0013ddbe88";

    [Scriptable]
    public JsonTree? mapList;

    [Scriptable]
    public bool isLoaded;

    public override void OnOpen()
    {
        AppLog.Info("ListenChoosePanel CS -----");
        OnOpenForLua();
    }

    protected override string? LessonId => TestRhythm.lessonId is "" ? SampleLessonId : TestRhythm.lessonId;
}
