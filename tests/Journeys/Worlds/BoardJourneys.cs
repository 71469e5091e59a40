/*
 * Goes from the song book to the boards, from there into songs, and back again. Each journey opens
 * the play map, drags the panel up until lookAllRank can be tapped, and then works on
 * RankListViewPanel. Two of them disturb this way, one by a stopped server and one by an offer
 * that comes up in place of a song.
 */
using Vesk.App.Device;
using Vesk.App.Learning;
using Vesk.App.Social;

namespace Vesk.Journeys;

public sealed class BoardJourneys : Journey
{
    [Theory]
    [InlineData("guitar", "PracticePanel", "_BackBtn")]
    [InlineData("keyboard", "PianoMusicalNotationPanel", "BackButton")]
    public void From_the_song_book_to_a_board_to_a_song_and_back(string instrument, string song, string back)
    {
        Do($"""
            sign-in {instrument}
            include learner
            """);
        App.OpenMap(MapName.PlayMap);
        Do($"""
            wait SongBookMapPanel
            run 2
            drag 900,800 900,100 0.4
            run 1
            tap lookAllRank
            wait RankListViewPanel
            wait "每周一重新开始"
            tap "大家都在练"
            gone "每周一重新开始"
            run 1
            tap Songs/Song
            wait {song}
            run 2
            tap {back}
            wait RankListViewPanel
            run 2
            """);
        var chosen = App.Stage.Live<RankListViewPanel>()!.tagView.Content!.Require<ToggleGroup>().Chosen!;
        // The board chosen before the song must still be chosen after it, although another one is
        // shown at first. Leaving for the song book clears the choice.
        Assert.Equal("大家都在练", chosen.Node.Require<Text>("tagName").Value);

        Do("tap Close", "wait SongBookMapPanel");
        Assert.Equal("", GlobalData.currentSelectLeaderboard);
    }

    [Fact]
    public void A_board_that_could_not_be_fetched_can_be_chosen_again()
    {
        Do("sign-in", "include learner");
        App.OpenMap(MapName.PlayMap);
        Do("wait SongBookMapPanel", "run 2", "drag 900,800 900,100 0.4", "run 1", "tap lookAllRank", "wait \"每周一重新开始\"");

        // The failed board is tapped a second time, so a tap on it must fetch again even though it
        // was the last one chosen.
        Do("server stop", "tap \"大家都在练\"", "wait MessageBox 120", "server start", "tap \"好的\"");
        Do("tap \"大家都在练\"", "gone \"每周一重新开始\"");
    }

    [Fact]
    public void The_third_song_of_a_run_gives_way_to_the_offer_of_notifications_when_the_last_one_was_long_ago()
    {
        // Starts and ends on the board, so it can be played several times in a row.
        const string play = """
            tap Songs/Song
            wait PracticePanel
            run 1
            tap _BackBtn
            wait RankListViewPanel
            run 2
            """;
        Do("sign-in", "include learner");
        // Stamp has to come before the date moves on, so that the last offer lies 15 days back.
        App.Act(NotificationOffer.Stamp);
        App.Act(() => DevicePermissions.Set(DevicePermissions.Notifications, false));
        Do("date +15", "wait TopPanel");
        App.OpenMap(MapName.PlayMap);
        Do("wait SongBookMapPanel", "run 2", "drag 900,800 900,100 0.4", "run 1", "tap lookAllRank", "run 2");

        // Two songs open as usual, and the third tap brings the offer where PracticePanel would
        // come. After it is closed the next song opens normally, so the offer is made once.
        Do(play, play, "tap Songs/Song", "wait OpenMessagePushPanel", "wait \"不会真的发通知\"", "tap close", "run 1", play);
    }
}
