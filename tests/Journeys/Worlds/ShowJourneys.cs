/*
 * Plays the way from a show's film to its song and back to the song book, by the practice screen,
 * the sheet and the keyboard's notation. Each scenario is a script for Do, and the playing times
 * on the screen tell whether a drag or a tap has moved the film. GlobalData.json_VeskShowPractices
 * ties a song to its show and has to be null once the learner is back in the book.
 */
using Vesk.App.Device;

namespace Vesk.Journeys;

/// <summary>From the film of a show to its song, and back again.</summary>
public sealed class ShowJourneys : Journey
{
    [Fact]
    public void A_show_leads_to_its_song_whose_video_button_leads_back_to_the_show()
    {
        // Times are given by their beginnings, such as "01:1" for 01:10 to 01:19, because the film
        // runs on while the script waits. After Escape two minutes pass and "00:2" must still
        // stand there, so the film has to halt behind the question.
        Do("""
            include home
            allow
            latency 0
            tap Play
            wait SongBookMapPanel
            run 2
            tap Shows/Show
            wait VeskShowVideoPlayerPanel
            run 2
            drag 340,672 1400,672 0.3
            run 1
            see "01:1"
            tap 1000,672
            run 1
            see "00:4"
            date 0.03
            drag 1000,672 700,672 0.3
            run 2
            see "00:2"
            key Escape
            run 120
            see "00:2"
            tap _Button0
            key Space
            run 1
            drag 900,672 1800,672 0.3
            wait PracticePanel
            run 3
            tap teach_video_perform
            wait VeskShowVideoPlayerPanel
            run 8
            gone goToPlay
            key Space
            wait goToPlay
            tap 960,400
            gone goToPlay
            tap 960,400
            tap goToPlay
            wait PracticePanel
            run 2
            tap PlayToggle
            tap _BackBtn
            wait SongBookMapPanel
            """);

        Assert.Null(GlobalData.json_VeskShowPractices);
    }

    [Fact]
    public void Whoever_has_left_the_song_of_a_show_by_its_sheet_is_shown_the_show_no_more()
    {
        Do("""
            include home
            allow
            latency 0
            tap Play
            wait SongBookMapPanel
            run 2
            tap Shows/Show
            wait VeskShowVideoPlayerPanel
            run 1
            tap goToPlay
            wait PracticePanel
            run 6
            tap PlayToggle
            tap _ReadTab
            wait TablaturePanel
            run 1
            tap _BackBtn
            wait SongBookMapPanel
            """);
        // The sheet's own back button ends the visit here, not the one of the practice screen, so
        // this way out has to clear the show as well.
        Assert.Null(GlobalData.json_VeskShowPractices);
    }

    [Fact]
    public void Whoever_is_invited_to_notifications_at_the_end_of_a_show_goes_on_to_its_song()
    {
        const string show = """
            tap Shows/Show
            wait VeskShowVideoPlayerPanel
            run 2
            """;
        const string played = $"""
            {show}
            tap goToPlay
            wait PracticePanel
            run 2
            tap PlayToggle
            tap _BackBtn
            wait SongBookMapPanel
            run 2
            """;
        // Two songs are played first, because the invitation comes with the third.
        Do("include home", "include learner", "tap Play", "wait SongBookMapPanel", "run 2", played, played);
        // The old opening time and the refused permission are both needed for the invitation to
        // appear.
        App.Act(() => StoredSettings.SetString("OpenMessagePushPanel_OpenTime", "1"));
        App.Act(() => DevicePermissions.Set(DevicePermissions.Notifications, false));

        Do(show, "drag 340,672 1800,672 0.3", "wait OpenMessagePushPanel", "tap ok", "run 5", "see \"允许发送通知吗\"");
        // The song has to wait behind the permission question and open after the answer.
        Do("gone PracticePanel 0", "tap Allow", "wait PracticePanel");
    }

    /// <summary>
    /// The button depends on how the song was reached: a song found by search shows none, even
    /// right after a visit from a show.
    /// </summary>
    [Fact]
    public void A_song_on_the_keyboard_has_a_button_back_to_its_show() => Do("""
        sign-in keyboard
        include learner
        wait TopPanel
        run 2
        tap Play
        wait SongBookMapPanel
        run 2
        tap Shows/Show
        wait VeskShowVideoPlayerPanel
        run 1
        tap goToPlay
        wait PianoMusicalNotationPanel
        run 2
        tap TopRow/Show
        wait VeskShowVideoPlayerPanel
        run 1
        tap goToPlay
        wait PianoMusicalNotationPanel
        run 2
        tap BackButton
        wait SongBookMapPanel
        tap Search
        type "三个"
        tap "三个琴键"
        wait PianoMusicalNotationPanel
        run 2
        gone TopRow/Show
        """);
}
