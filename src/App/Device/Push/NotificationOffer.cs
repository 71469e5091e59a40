using System.Globalization;

namespace Vesk.App.Device;

/// <summary>When the learner is invited to allow notifications.</summary>
public static class NotificationOffer
{
    const string TimeKey = "OpenMessagePushPanel_OpenTime";
    const int SongsBefore = 2;
    const long SecondsBetween = 14 * 24 * 60 * 60;

    static long Now => Stage.Current.Clock.Now.Ticks / TimeSpan.TicksPerSecond;

    /// <summary>Remembers that the invitation was shown now.</summary>
    public static void Stamp() => StoredSettings.SetString(TimeKey, $"{Now}");

    /// <summary>
    /// Counts the songs that are started in the play world. The third one of a run may give way to the invitation, when the last
    /// one was long ago.
    /// </summary>
    public static bool TakesPlaceOfSong()
    {
        if (GlobalData.clickCardsInPerformanceMapTimes++ != SongsBefore
            || PlatformCommunication.GetInstance().isOpenMessagePush()
            || !long.TryParse(StoredSettings.GetString(TimeKey), CultureInfo.InvariantCulture, out var last)
            || Now - last <= SecondsBetween)
        {
            return false;
        }
        CanvasManager.instance.PushPanel(VeskPanel.OpenMessagePushPanel);
        OpenMessagePushPanel.getInstance()?.SetContentText(StrRes.GetText("300210"));
        Stamp();
        return true;
    }
}
