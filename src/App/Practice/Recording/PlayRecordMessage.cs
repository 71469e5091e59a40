namespace Vesk.App.Practice;

/// <summary>Tells the panel that shares a recording what to play.</summary>
public sealed class PlayRecordMessage : Message
{
    public readonly PlayRecordValue film;

    /// <summary>It was filmed just now, so the song lies below and can be filmed again.</summary>
    public readonly bool isScreenRecording;

    public PlayRecordMessage(PlayRecordValue film, bool isScreenRecording = false)
    {
        this.film = film;
        this.isScreenRecording = isScreenRecording;
        Publish();
    }
}
