namespace Vesk.App.Practice;

// The sound recording of a performance, and what the share screens make of it.
public sealed partial class PracticeManager
{
    public string recordPath = "";
    public bool isRecordOn;
    public UploadState uploadState;

    // Kept here by the share screens, so that one performance is uploaded once.
    public string pageUrl = "";
    public string title = "";
    public string msg = "";
    public string imgUrl = "";
    public string imagePath = "";
    public long imageLength;

    protected override void OnQuit() => EndMicrophoneRecording();

    void StartMicrophoneRecording()
    {
        EndMicrophoneRecording();
        recordPath = $"{sourceFilePath}/record.mp3";

        // If this recording can't start, the last song's must not be shared in its place.
        AtomicFile.TryDelete(recordPath);
        AppLog.Info($"StartMp3Record: {MobileBridgeUtils.StartMp3Record(recordPath)}");
        uploadState = UploadState.noupload;
        isRecordOn = true;
    }

    void EndMicrophoneRecording()
    {
        if (isRecordOn)
            MobileBridgeUtils.EndMp3Record();
        isRecordOn = false;
    }
}
