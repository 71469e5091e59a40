namespace Vesk.App.Worlds;

/// <summary>The search field of the song book. What was found stands in a crate below it, the best match in front.</summary>
public sealed class SongBookSearch : VeskElement
{
    const int MostResults = 6;
    const float RowHeight = 87.26f;
    const float CrateEdges = 20;
    const float SecondsBetween = 0.03f;

    public Node songNameItemGO = null!;
    public Node content = null!;

    /// <summary>Where the first sleeve stands, how far the next one is below it, and how much wider it is.</summary>
    public Vector3 sleeveSteps = new(14, 84, 8);

    InputField inputField = null!;
    Node searchSongRect = null!;
    string wanted = "";
    bool hasFound;

    public static SongBookSearch? Instance => Stage.Current.Live<SongBookSearch>();

    public void HideSearchSongRect() => searchSongRect.Active = false;

    protected override void OnCreate()
    {
        inputField = Node.Require<InputField>();
        searchSongRect = Node["SearchSong"];
        inputField.OnValueChanged.Add(OnValueChanged);
        inputField.OnSelected.Add(OnSelected);
        inputField.OnEndEdit.Add(OnEndEdit);
    }

    // The songs lie within the field, so a press on one selects it. To search anew would take that song away under the pointer.
    void OnSelected()
    {
        if (!searchSongRect.Active)
            OnValueChanged(inputField.Text);
    }

    void OnValueChanged(string songName)
    {
        wanted = songName.Trim();
        if (wanted == "")
            CleanSearchResultList();
        else
            SearchSongChanged(wanted);
    }

    // Replies may overtake each other; only the one to the last keystroke counts.
    void SearchSongChanged(string songName) =>
        new Http_PracticeSearch { userId = ServerInterface.getUserId(), keyword = songName }.Send(reply =>
        {
            if (!IsDestroyed && songName == wanted)
                SetSearchResultChange(reply);
        });

    void SetSearchResultChange(Json_PracticeSearch reply)
    {
        RemoveResults();
        hasFound = reply.practices.Count > 0;
        List<Json_SongInfo> nothing = [new() { chineseName = StrRes.GetText("994309") }];
        RefreshSearchSongResultList(hasFound ? reply.practices : nothing);
    }

    void RefreshSearchSongResultList(List<Json_SongInfo> songs)
    {
        var count = Math.Min(songs.Count, MostResults);
        searchSongRect.Height = (count + 1) * RowHeight + CrateEdges;
        for (var i = 0; i < count; i++)
        {
            var sleeve = songNameItemGO.Clone(content);
            // While typing goes on, the sleeves are exchanged without moving.
            var arrival = sleeve.Require<Arrival>();
            arrival.Enabled = !searchSongRect.Active;
            arrival.delay = i * SecondsBetween;
            sleeve.Active = true;
            sleeve.Y = -sleeveSteps.X - i * sleeveSteps.Y;
            sleeve.Width += i * sleeveSteps.Z;
            sleeve.Require<SongNameItem>().Init(songs[i], i);
        }
        searchSongRect.Active = true;
    }

    void CleanSearchResultList()
    {
        HideSearchSongRect();
        hasFound = false;
        RemoveResults();
    }

    void RemoveResults()
    {
        foreach (var row in content.GetAllBelow<SongNameItem>())
        {
            if (row.Node != songNameItemGO)
                row.Node.Destroy();
        }
    }

    // The hint that there is no such song goes with the search; songs that were found stay to be tapped.
    void OnEndEdit(string songName)
    {
        if (songName.Trim() != "" && !hasFound)
            CleanSearchResultList();
    }
}
