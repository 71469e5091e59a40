/*
 * Keeps the map's songs in allMusicInfoList and filters that list on every change of the input
 * field. Init has to run before a search can find anything, since nothing else here passes the
 * list on to be filled. Search writes currentSearchResult and lays it over a fixed set of rows,
 * where row number and result number are the same; a tapped row therefore opens the song at its
 * own index. Either way out, by choice or by cancelling, goes through ExitSearchFrame.
 */
using System.Globalization;
using Vesk.App.Learning;
using Vesk.Protocol;

namespace Vesk.App.Worlds;

/// <summary>Finds songs in the albums of the map by their names, without asking the server for each keystroke.</summary>
public sealed class SearchMusicWidget : VeskElement
{
    /// <summary>Around the rows of the list.</summary>
    public float margins = 40;

    readonly List<MusicInfo> allMusicInfoList = [];
    List<MusicInfo> currentSearchResult = [];
    PlayMapPanel map = null!;
    InputField inputField = null!;
    Node searchResultParent = null!;
    Node searchNoResultFrame = null!;
    Button[] searchResultItems = [];

    /// <summary>What contains the words, whatever their case and width; the larger their share of the name, the further in front.</summary>
    public static List<MusicInfo> GetMatchMusicList(IEnumerable<MusicInfo> songs, string searchKey) =>
    [
        .. songs.Where(song => Names.IsFound(song.musicInfo.chineseName, searchKey))
            .Where(song => int.TryParse(song.musicInfo.order, CultureInfo.InvariantCulture, out _))
            .Select(song => song with { matchLevel = (float)searchKey.Length / song.musicInfo.chineseName.Length })
            .OrderByDescending(song => song.matchLevel),
    ];

    public void Init(PlayMapPanel map)
    {
        this.map = map;
        // The list itself is handed over and no code here adds to it, so the songs come from this
        // call.
        app.playgroundManager.SearchMusic(map.getAllMusicStyleCardOrder(), allMusicInfoList);
    }

    protected override void OnCreate()
    {
        inputField = Node.Require<InputField>("input");
        searchResultParent = Node["music_list"];
        searchNoResultFrame = Node["no_result"];
        searchResultItems = [.. searchResultParent.Children.Select(row => row.Require<Button>())];
        // Each handler captures its own index, not a song, so the rows can be wired once and still
        // open whatever the latest search put there.
        foreach (var (index, row) in searchResultItems.Index())
            row.OnClick.Add(() => OpenSelectedMusicPanel(index));
        inputField.OnValueChanged.Add(_ => Search());
        Node.Require<Button>("bottom").OnClick.Add(() => ExitSearchFrame("cancel"));
    }

    void Search()
    {
        var key = inputField.Text.Trim();
        // The order comes from key length divided by name length: a key of two characters scores
        // 0.5 on a name of four and 0.25 on one of eight, so the shorter name stands first.
        currentSearchResult = key == "" ? [] : GetMatchMusicList(allMusicInfoList, key);
        foreach (var (index, row) in searchResultItems.Index())
        {
            // Rows past the end of the result are hidden, and results past the last row are not
            // shown.
            row.Node.Active = index < currentSearchResult.Count;
            if (row.Node.Active)
                row.Node.Require<Text>("name").Value = currentSearchResult[index].musicInfo.chineseName;
        }
        var shown = Math.Min(currentSearchResult.Count, searchResultItems.Length);
        searchResultParent.Active = shown > 0;
        // Three rows of height 100 with margins of 40 give 340. The first row serves as the
        // measure for all.
        searchResultParent.Height = shown * searchResultItems[0].Node.Height + margins;
        // With no songs in the list yet, an empty result says nothing about the key, so the
        // message stays hidden.
        searchNoResultFrame.Active = key != "" && shown == 0 && allMusicInfoList.Count > 0;
        Node["bottom"].Active = key != "";
    }

    /// <summary>Opens the album at that song.</summary>
    void OpenSelectedMusicPanel(int index)
    {
        // Only rows below the result's count are active, which keeps the index in range. The
        // number parsed further down has already passed TryParse in GetMatchMusicList.
        var song = currentSearchResult[index];
        map.CheckCardAndClick(song.musicCourseOrder);
        app.canvasManager.setParam(JsonTree.From(new Dictionary<string, object>
        {
            ["courseOrder"] = song.musicCourseOrder,
            ["lessonIdx"] = int.Parse(song.musicInfo.order, CultureInfo.InvariantCulture),
            ["lessonName"] = song.musicInfo.chineseName,
        }));
        ExitSearchFrame("play");
    }

    void ExitSearchFrame(string option)
    {
        // The log reads the text, so it must be sent before the field is emptied.
        new LogRequest("searchSong").set("target", inputField.Text).set("option", option).send();
        inputField.Text = "";
    }
}
