/*
 * Opens the sheet of a song and checks that it plays from the right place, works without the
 * microphone and keeps a favourite while the server is away. The steps are scripts given to Do,
 * one command a line or one a string, and the checks between them read the play time from the live
 * TablaturePanel. Each script carries on from the state the last one left, so their order matters.
 */
using Vesk.App.Notation;

namespace Vesk.Journeys;

public sealed class SheetJourneys : Journey
{
    TablaturePanel Sheet => App.Stage.Live<TablaturePanel>()!;

    [Theory]
    [InlineData("guitar", 3)]
    [InlineData("ukulele", 3)]
    public void A_song_is_read_to_its_end_from_a_tapped_place(string instrument, int lesson)
    {
        Do($"""
            sign-in {instrument}
            include learner
            lesson 0 {lesson}
            wait PracticePanel
            play-along 1
            run 8
            tap PlayToggle
            tap _ReadTab
            wait TablaturePanel
            run 1
            tap PlayMenu/Play
            run 2
            """);
        // Two seconds were run, but the sheet's time starts a little after the tap.
        Assert.InRange(Sheet.GetPlayTime(), 1.5, 1.7);

        Do("""
            tap PlayMenu/Play
            run 1
            tap 1300,520
            drag 1200,900 1200,400 0.4
            tap Menu/Tuner
            wait TunerPanel
            run 1
            tap BackButton
            wait TablaturePanel
            run 2
            tap PlayMenu/Play
            wait countDownBG
            tap PlayMenu/Play
            tap PlayMenu/Play
            gone countDownBG
            run 0.1
            """);
        var score = App.Stage.Live<TabView>()!.musicData!;
        // The tap chose a place two measures in. It has to outlast the scrolling, the visit to the
        // tuner and a count-down that was broken off and begun again.
        Assert.InRange(Sheet.GetPlayTime() / score.NominalMeasureSeconds, 2, 2.1);

        App.WaitUntil(() => !Sheet.IsPlaying(), "the end of the song", 120);
        Do("""
            tap PlayMenu/Play
            run 0.5
            """);
        // After the end, Play starts from the beginning and not from the tapped place.
        Assert.InRange(Sheet.GetPlayTime(), 0.2, 0.6);

        Do("""
            tap hidTabToggle
            gone PlayMenu
            run 1
            tap 1300,520
            tap hidTabToggle
            run 1
            tap PlayMenu/Play
            run 0.5
            """);
        // The point that led two measures in before was tapped while PlayMenu was gone, and the
        // song must still be within its first 2 seconds.
        Assert.InRange(Sheet.GetPlayTime(), 0, 2);
        Do("""
            tap _BackBtn
            wait StudyCoursePanel
            """);
    }

    [Fact]
    public void Whoever_refuses_the_microphone_can_still_read_the_song()
    {
        Do("""
            sign-in
            lesson 0 3
            tap ok
            tap Deny
            tap "看谱"
            wait TablaturePanel
            run 1
            tap PlayMenu/Play
            run 2
            """);

        Assert.InRange(Sheet.GetPlayTime(), 1.5, 1.7);
        // The sheet plays on its own after the refusal, and the engine must not have begun to
        // listen.
        Assert.False(App.Room.Engine.Listening);
    }

    [Fact]
    public void A_heart_shows_at_the_tap_and_reaches_a_server_that_was_away()
    {
        Do("sign-in", "include learner", "lesson 0 3", "play-along",
            "tap PlayToggle", "tap _ReadTab", "wait TablaturePanel", "run 1");
        // With the server stopped, the heart has 0.2 s to appear, so it cannot wait for an answer.
        // The 20 seconds after it give a failed request time to disturb the playing.
        Do("server stop", "tap PlayMenu/Play", "tap favoriteToggle", "wait favoriteTrueImg 0.2", "run 20");
        Assert.True(Sheet.IsPlaying());
        Assert.False(App.Shows("MessageBox"));

        // The heart is taken off and set again just before the app closes, all without a server.
        // The last choice must survive the restart and put the song in the collection.
        Do("tap favoriteToggle", "gone favoriteTrueImg 0.2",
            "tap favoriteToggle", "stop", "server start", "start", "wait TopPanel", "run 2");
        Do("open CollectionPanel", "wait \"三根弦的早晨（快一点）\"");
    }
}
