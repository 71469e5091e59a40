/*
 * Walks the play map from the song book to albums and songs, by scrolling and by search, and
 * checks that the map keeps its place and recovers from a lost server. The height of the scrolled
 * content, read from the live PlayMapPanel, serves as the measure of position. A second journey
 * covers the first visit, when the map moves by itself.
 */
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Worlds;

namespace Vesk.Journeys;

public sealed class PlayMapJourneys : Journey
{
    /// <summary>
    /// Read afresh at each use: 0 is the start of the map, and larger values lie further down. The
    /// panel must exist.
    /// </summary>
    static float Height => PlayMapPanel.instance!.Node["PlayMap/Scroll View/Viewport/Content"].Y;

    [Fact]
    public void From_the_song_book_to_an_album_far_down_and_to_a_song_by_its_name()
    {
        App.SignIn();
        App.OpenMap(MapName.PlayMap);
        Do("""
            wait SongBookMapPanel
            run 1
            tap IndexBtn
            wait SongBookIndexPanel
            run 1
            tap Albums
            wait PlayMapPanel
            tap Songs
            wait SongBookIndexPanel
            tap Albums
            wait PlayMapPanel
            run 1
            wheel 900,500 -30
            run 2
            """);
        Assert.Equal("乐感", App.TextOf("_Level/_Text"));
        // Equal tops mean that the two labels stand in one row.
        Assert.Equal(App.Wait("improve_label").WorldRect.Top, App.Wait("thrum_label").WorldRect.Top);
        var height = Height;
        Do("""
            tap "听懂音乐"
            wait PlayCoursePanel
            run 1
            tap BackButton
            wait PlayMapPanel
            run 1
            """);
        // One unit of tolerance is left for rounding; the map must otherwise return to where the
        // album was opened.
        Assert.Equal(height, Height, 1f);

        Do("""
            tap SearchMusicWidget/input
            type "茉莉"
            run 1
            tap "茉莉花"
            wait PlayCoursePanel
            wait "3/8"
            tap BackButton
            wait PlayMapPanel
            tap SearchMusicWidget/input
            type "没有的歌"
            wait no_result
            tap Key
            gone no_result
            """);

        // The song is found while the server still runs, and only its opening fails. After the
        // message the map must still work, so another album is opened without leaving it.
        Do("""
            expect "Error"
            tap SearchMusicWidget/input
            type "茉莉"
            run 1
            server stop
            tap "茉莉花"
            wait MessageBox 120
            server start
            tap "好的"
            run 1
            tap "听懂音乐"
            wait PlayCoursePanel
            wait "1/4"
            """);
    }

    [Fact]
    public void At_the_first_visit_the_map_runs_past()
    {
        Do("newcomer ukulele", "done flow1", "start", "wait TopPanel", "run 2");
        App.OpenMap(MapName.PlayMap);
        Do("wait SongBookMapPanel", "run 1", "tap IndexBtn", "wait SongBookIndexPanel", "run 1",
            "tap Albums", "wait PlayMapPanel", "run 0.5");
        // Half a second in, the map is still far from its start. After the run it must rest
        // exactly at 0, and the guide must be done so that it does not play again.
        Assert.True(Height > 100);
        Do("run 4", "see \"新歌\"");
        Assert.Equal(0f, Height);
        Assert.False(GuideManager.IsPending("playmap1"));
    }
}
