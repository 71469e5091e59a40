namespace Vesk.App.Practice;

// Filming a performance.
public sealed partial class PracticeManager
{
    /// <summary>The learner chose to record, and the controls are out of the picture.</summary>
    public bool isScreenRecording;

    public string videoUrl = "";

    // Run when play begins, with or without a count-down. The first two run once.
    public Action? StartScreenRecordingCallback;
    public Action? ResumeRecordCallback;
    public Action? FlickRedPointCallback;

    void RunRecordingHooks()
    {
        var (start, resume) = (StartScreenRecordingCallback, ResumeRecordCallback);
        StartScreenRecordingCallback = ResumeRecordCallback = null;
        start?.Invoke();
        resume?.Invoke();
        FlickRedPointCallback?.Invoke();
    }
}
