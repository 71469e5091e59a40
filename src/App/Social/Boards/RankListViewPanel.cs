/*
 * Shows a row of tags, one for each board, and the songs of the chosen one. SetRankAllList builds
 * the tags and turns one on, which calls LoadCurrentRankSongs; its reply goes to ChangeSongs,
 * which fades the old songs out before filling in the new. lastRankTagItem holds the current
 * choice: it tells whether a reply is still wanted, and a failed request sets it back.
 */
using System.Collections;

namespace Vesk.App.Social;

/// <summary>All boards of songs, one at a time.</summary>
public sealed class RankListViewPanel : Panel
{
    const float SecondsToLeave = 0.15f;

    public ScrollView tagView = null!;
    public ScrollView songList = null!;
    public GridLayoutGroup songGrid = null!;

    RankTagItem? lastRankTagItem;

    public override void OnOpen()
    {
        app.canvasManager.wishOrCollectionLastPanel = panelTag;
        Stage.Screen.Resized += FitRows;
        FitRows();
        Need(new Http_PracticeLeaderboardSnapshot { userId = ServerInterface.getUserId() }, SetRankAllList);
        // The day's change asks again for the board in view, if one has been chosen.
        Listen<NewDayMessage>(_ =>
        {
            if (lastRankTagItem is { } tag)
                LoadCurrentRankSongs(tag);
        });
    }

    /// <summary>
    /// Ends what OnOpen began, or the screen would go on calling a closed panel.
    /// </summary>
    public override void OnClose() => Stage.Screen.Resized -= FitRows;

    public void OnCloseClick()
    {
        GlobalData.currentSelectLeaderboard = "";
        app.canvasManager.SwitchPanel(VeskPanel.SongBookMapPanel);
    }

    // Shows as many songs below each other as the window has room for.
    void FitRows() =>
        songGrid.Rows = Math.Max(1, (int)((songList.Node.Height + songGrid.Spacing.Y)
            / (songGrid.CellSize.Y + songGrid.Spacing.Y)));

    void SetRankAllList(Json_LeaderboardSnapshot reply)
    {
        var boards = reply.leaderboardSnapshot;
        var tags = tagView.Content!.CopyFirstChild(boards.Count);
        foreach (var (tag, board) in tags.Zip(boards))
            tag.Require<RankTagItem>().Init(board, LoadCurrentRankSongs);
        // The tags have just changed their widths, and turning one on scrolls to its position, so
        // the layout must be up to date first.
        Layout.Rebuild(tagView.Content!);
        // FindIndex gives -1 for an unknown or unset name, which becomes 0, the first board.
        var last = Math.Max(boards.FindIndex(board => board.name == GlobalData.currentSelectLeaderboard), 0);
        tags.ElementAtOrDefault(last)?.Require<Toggle>().IsOn = true;
    }

    void LoadCurrentRankSongs(RankTagItem tag)
    {
        // Kept for the failure below, which goes back to this tag.
        var tagBefore = lastRankTagItem;
        lastRankTagItem = tag;
        SetContentPos(tag.Node);
        var board = GlobalData.currentSelectLeaderboard = tag.Json_Leaderboard.name;
        new Http_PracticeLeaderboard { userId = ServerInterface.getUserId(), leaderboardName = board }.Send(reply =>
        {
            // A reply for a tag that is no longer the chosen one is dropped, so a slow answer
            // can't replace newer songs.
            if (!IsDestroyed && lastRankTagItem == tag)
                RestartRoutine(ChangeSongs(reply));
        }, () =>
        {
            if (IsDestroyed)
                return;
            // Another tap on the tag asks again.
            tag.Node.Require<Toggle>().Group?.SetAllOff();
            // Set silently, since the ordinary way would send a request for the old board, whose
            // songs are still in view.
            tagBefore?.Node.Require<Toggle>().SetSilently(true);
            lastRankTagItem = tagBefore;
        });
    }

    IEnumerator ChangeSongs(Json_Leaderboard board)
    {
        var strips = songGrid.Node.Require<CanvasGroup>();
        yield return strips.TweenAlpha(0, SecondsToLeave);
        LoadRankSongs(board);
        strips.Alpha = 1;
    }

    void LoadRankSongs(Json_Leaderboard board)
    {
        Node.Require<Text>("timeText").Value = board.refreshDesc;
        Node.Require<Text>("detailText").Value = board.desc;
        var type = RankSongTypes.Of(board.name);
        foreach (var (index, row) in songList.Content!.CopyFirstChild(board.leaderboard.Count).Index())
            row.Require<RankSongItem>().Init(board.leaderboard[index], index, type);
        songList.HorizontalPosition = 0;
    }

    /// <summary>Scrolls the row of tags as far as it takes to see that one whole.</summary>
    void SetContentPos(Node tag)
    {
        var strip = tagView.Content!;
        // The distance from the strip's left edge to the tag's.
        var left = tag.LocalPosition.X + tag.Rect.Left - tagView.Content!.Rect.Left;
        // In a view 400 wide, a tag 100 wide at 500 moves the strip from 0 to 400 - 500 - 100 =
        // -200. A tag at 100 with the strip at -300 moves it to -100. A tag already whole in view
        // moves nothing, and for one wider than the view the left edge wins.
        strip.X = Math.Max(Math.Min(strip.X, tagView.Node.Width - left - tag.Width), -left);
    }
}
