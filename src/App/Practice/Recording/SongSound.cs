namespace Vesk.App.Practice;

/// <summary>Keeps the sound of the last performance for the share screens.</summary>
public sealed class SongSound : SongPart
{
    bool isRecordOn;

    public static string RecordingPath => $"{LessonFile.Folder}/record.mp3";

    public void StartMicrophoneRecording()
    {
        EndMicrophoneRecording();
        Song.recordPath = RecordingPath;

        // If this recording can't start, the last song's must not be shared in its place.
        AtomicFile.TryDelete(Song.recordPath);
        AppLog.Info($"StartMp3Record: {MobileBridgeUtils.StartMp3Record(Song.recordPath)}");
        Song.uploadState = UploadState.noupload;
        isRecordOn = true;
    }

    public void EndMicrophoneRecording()
    {
        if (isRecordOn)
            MobileBridgeUtils.EndMp3Record();
        isRecordOn = false;
    }

    /// <summary>The song is left for a moment.</summary>
    public void SuspendMicrophoneRecording()
    {
        if (isRecordOn)
            PeluAU.Engine.SuspendRecording();
        isRecordOn = false;
    }

    /// <summary>A run of which the beginning is missing has no recording.</summary>
    public void ResumeMicrophoneRecording()
    {
        isRecordOn = PeluAU.Engine.ResumeRecording();
        Song.recordPath = isRecordOn ? RecordingPath : "";
        Song.uploadState = UploadState.noupload;
    }

    public override void OnModeSwitched(bool isPerformance)
    {
        if (!isPerformance)
            EndMicrophoneRecording();
    }

    protected override void OnQuit() => EndMicrophoneRecording();
}
