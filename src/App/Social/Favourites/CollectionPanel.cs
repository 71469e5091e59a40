using Vesk.App.Learning;

namespace Vesk.App.Social;

/// <summary>The album with the learner's favourites: songs on one side, songs taught by themselves on the other.</summary>
public sealed class CollectionPanel : Panel
{
    /// <summary>Whether the single lessons were open last.</summary>
    public const string toggleKey = "isSingTeacging";

    // Songs that lie row by row, and in how many columns. More of them grow sideways.
    const int SongsOnPage = 6;
    const int ColumnsOnPage = 2;

    public Toggle songToggle = null!;
    public Toggle singTeachingToggle = null!;

    public static CollectionPanel? GetGetInstance() => Stage.Current.Live<CollectionPanel>();

    public override void OnOpen()
    {
        GlobalData.isCollectionPanel = true;
        app.canvasManager.wishOrCollectionLastPanel = panelTag;
        Need(new Http_PracticeGetFavorites { userId = ServerInterface.getUserId() }, SetFavorites);
    }

    public override void OnClose()
    {
        // Neither is chosen until the favourites have come.
        if (songToggle.IsOn || singTeachingToggle.IsOn)
            StoredSettings.SetString(toggleKey, $"{singTeachingToggle.IsOn}");
    }

    public void CloseClick()
    {
        GlobalData.isCollectionPanel = false;
        if (app.canvasManager.Contains(VeskPanel.ProfilePanel))
            PopMe();
        else
            app.canvasManager.SwitchPanel(VeskPanel.ProfilePanel);
    }

    public void SelectToggle()
    {
        Node["SongList"].Active = songToggle.IsOn;
        Node["SingleTeachingList"].Active = singTeachingToggle.IsOn;
    }

    protected override void Leave() => CloseClick();

    void SetFavorites(Json_GetFavorites favorites)
    {
        Fill("SongList", "noSongHintText", favorites.normalPractices);
        Fill("SingleTeachingList", "noSingleTeachingHintText", favorites.singleTutorials);
        var last = ServerText.Flag(StoredSettings.GetString(toggleKey)) ? singTeachingToggle : songToggle;
        last.IsOn = true;
    }

    void Fill(string list, string emptyHint, List<Json_NormalPractice> songs)
    {
        Node[list][emptyHint].Active = songs.Count == 0;
        var grid = Node[list].Require<GridLayoutGroup>("Content");
        if (songs.Count <= SongsOnPage)
        {
            grid.Rows = 0;
            grid.Columns = ColumnsOnPage;
        }
        foreach (var (row, song) in grid.Node.CopyFirstChild(songs.Count).Zip(songs))
            row.Require<CollectionSongItem>().Init(song);
    }
}
