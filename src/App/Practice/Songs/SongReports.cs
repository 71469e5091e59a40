using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>What both screens of a song, the practice screen and the sheet, tell the server and the analytics.</summary>
static class SongReports
{
    /// <summary>The song takes the answer even when its screen has gone by then; only a live screen is told.</summary>
    public static void ToggleFavorite(VeskSong? song, Component screen, Action changed)
    {
        if (song is null)
            return;
        new PracticeToggleFavorite { userId = ServerInterface.getUserId(), practiceId = song.id }.Send(reply =>
        {
            song.isFavorited = reply.isFavorited;
            if (!screen.IsDestroyed)
                changed();
        });
    }

    public static void SendPageBegin(string view) => LuaInterfaces.GetInstance().PageBegin_Lua(PageOf(view));

    public static void SendPageEnd(string view) => LuaInterfaces.GetInstance().PageEnd_Lua(PageOf(view));

    static string PageOf(string view) =>
        $"{view}_{PlaygroundManager.Instance?.GetMapChineseName()}_{GlobalData.CurrentInstrument}";
}
