namespace Vesk.App.Practice;

/// <summary>The learner has left the panel that shares a recording.</summary>
public sealed class ReturnFormScreenRecordingPanelMessage : Message
{
    public ReturnFormScreenRecordingPanelMessage() => Publish();
}
