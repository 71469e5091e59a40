namespace Vesk.App.Device;

/// <summary>The page on which a script measures how long sound takes from the speaker back to the microphone.</summary>
public sealed class LatencyMeasurePanel : LuaPanel
{
    public override void OnOpen()
    {
        AppLog.Info($"Over the practice page: {app.canvasManager.Contains(VeskPanel.PracticePanel)}");
        Toast.Hide(); // It may have announced this page.
        base.OnOpen();
    }
}
