using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>What both screens of a song, the practice screen and the sheet, tell the server and the analytics.</summary>
static class SongReports
{
    /// <param name="started">In milliseconds since 1970.</param>
    public static void ActiveTime(VeskSong? song, string mode, long started, double seconds)
    {
        var request = new Http_createOneActiveTime
        {
            userId = ServerInterface.getUserId(),
            lessonId = song?.id ?? "",
            started = $"{started}",
            duration = $"{(int)seconds}",
            mode = mode,
        };
        request.SetHttpErrorHandle(_ => { });
        request.Send();
    }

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
