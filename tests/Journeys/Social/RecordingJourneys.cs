/*
 * Checks the panel of kept films with real files: each test has KeepFilms let ffmpeg write short
 * clips and keep them, opens the panel, lets time run and reads the players below it. Films looks
 * the players up anew at each use, so a list of stills taken before a deletion can be compared
 * with the players after it.
 */
using System.Diagnostics;
using System.Numerics;
using Vesk.App.Api;
using Vesk.App.Practice;
using Vesk.App.Social;

namespace Vesk.Journeys;

/// <summary>The list of the films that a learner has kept.</summary>
public sealed class RecordingJourneys : Journey
{
    List<VideoPlayer> Films => App.Wait("PlayRecordPanel").GetAllBelow<VideoPlayer>();

    [Fact]
    public void Only_what_is_in_view_is_opened_and_whoever_deletes_a_film_keeps_the_pictures_of_the_others()
    {
        Do("include home");
        KeepFilms(12);

        Do("show base/prefabs/ui/panels/playrecordpanel", "run 0.5");
        // Half a second in, the six players in view are still running; two seconds later each must
        // have stopped on a frame above 0, which is its still.
        Assert.Equal(6, Films.Count(film => film.IsRunning));
        Do("run 2");
        Assert.DoesNotContain(Films, film => film.IsRunning);
        var stills = Films.ConvertAll(film => film.Frame);
        Assert.Equal(6, stills.Count(still => still > 0));

        Do("tap DeleteButton", "tap \"确定\"", "run 0.3");
        Assert.Equal(11, Films.Count);
        // The first film is gone, so the stills that stood at 1 to 5 must now stand at 0 to 4 with
        // the same frame numbers.
        Assert.Equal(stills[1..6], Films.Take(5).Select(film => film.Frame));

        Do("run 2", "wheel 960,700 -20", "run 3");
        Assert.All(Films, film => Assert.True(film.Frame > 0));
        Assert.DoesNotContain(Films, film => film.IsRunning);
    }

    [Fact]
    public void A_still_is_as_sharp_as_the_window_is_large()
    {
        Do("include home", "window 960 540");
        KeepFilms(1);

        Do("show base/prefabs/ui/panels/playrecordpanel", "run 3");
        var width = Films[0].Texture.Width;
        Do("window 1920 1080", "run 3");

        Assert.Equal(2 * width, Films[0].Texture.Width);
        Assert.False(Films[0].IsRunning);
    }

    [Fact]
    public void The_button_on_a_film_plays_that_film()
    {
        Do("include home");
        KeepFilms(2);

        Do("show base/prefabs/ui/panels/playrecordpanel", "run 1");
        var film = Films[1];
        var button = film.Node.Parent!["PlayButton"];
        // WorldRect counts from the middle of the window with y upwards, a tap from the top left
        // with y downwards: a centre of (100, 50) is tapped at (1060, 490).
        App.Tap(new Vector2(960, 540) + button.WorldRect.Center * new Vector2(1, -1));
        var player = App.Wait("ScreenRecordingSharePanel").Require<ScreenRecordingSharePanel>().video;
        Assert.Equal(film.Url, player.Url);
    }

    static void KeepFilms(int count)
    {
        Directory.CreateDirectory(ScreenRecorder.Folder);
        foreach (var number in Enumerable.Range(10, count))
        {
            // The number is the minute in the name, so twelve films run from 09-10-00 to 09-21-00
            // and no two share a file. The learner is the current one, so sign in first.
            var film = new PlayRecordValue
            {
                url = ScreenRecorder.UrlOf($"2027-02-01_09-{number}-00.mp4"), learner = ServerInterface.getUserId(),
            };
            using var ffmpeg = Process.Start("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", "testsrc=d=2:s=960x540", film.FilmPath]);
            ffmpeg.WaitForExit();
            film.Keep();
        }
    }
}
