namespace Vesk.App.Practice;

/// <summary>Tells the panel that shares a recording what to play.</summary>
public sealed class PlayRecordMessage : Message
{
    public readonly string url;
    public readonly bool isScreenRecording;

    public PlayRecordMessage(string url, bool isScreenRecording)
    {
        this.url = url;
        this.isScreenRecording = isScreenRecording;
        Publish();
    }
}
