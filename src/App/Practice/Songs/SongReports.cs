using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>What the screens of a song tell the server and the analytics.</summary>
static class SongReports
{
    /// <summary>
    /// The heart changes at the tap. The report says which way, so it still means what the learner saw when it arrives later.
    /// </summary>
    public static void ToggleFavorite(VeskSong? song, Action show)
    {
        if (song is null)
            return;
        song.isFavorited = !song.isFavorited;
        show();
        new PracticeToggleFavorite
        {
            userId = ServerInterface.getUserId(), practiceId = song.id, isFavorited = song.isFavorited,
        }.Send();
    }

    public static void SendPageBegin(string view) => LuaInterfaces.GetInstance().PageBegin_Lua(PageOf(view));

    public static void SendPageEnd(string view) => LuaInterfaces.GetInstance().PageEnd_Lua(PageOf(view));

    static string PageOf(string view) =>
        $"{view}_{PlaygroundManager.Instance?.GetMapChineseName()}_{GlobalData.CurrentInstrument}";
}
