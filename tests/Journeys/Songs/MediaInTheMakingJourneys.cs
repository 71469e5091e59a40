/*
 * Opens a lesson whose song is missing from the media folder and follows the Making page until the
 * song arrives. The constructor builds a temporary folder of links to the checkout's media,
 * leaving out one song, and the test plays the build's part through MediaOrders: it takes the
 * order, reports progress and then a full disk. Linking the song at last must bring up the
 * practice panel.
 */
using Vesk.Protocol;
using Vesk.Server;

namespace Vesk.Journeys;

/// <summary>A learner who is faster than the build that makes the songs.</summary>
public sealed class MediaInTheMakingJourneys : Journey
{
    const string Song = "guitar_open-morning_notes";

    /// <summary>
    /// Static, because the base constructor's argument needs it before instance members can be
    /// used.
    /// </summary>
    static readonly string Media = Directory.CreateTempSubdirectory("vesk-media-").FullName;

    public MediaInTheMakingJourneys()
        : base(new Driver { MediaFolder = Media })
    {
        // Its orders are its own, and not links to those of the checkout.
        new MediaOrders(Media).BeginTaking().Dispose();
        Link(Checkout.Media, Media, except: "songs");
        Link(Path.Combine(Checkout.Media, "songs"), Path.Combine(Media, "songs"), except: Song);
    }

    public override void Dispose()
    {
        // The driver goes first, since it works on this folder. The recursive delete removes the
        // links and not what they point to.
        base.Dispose();
        Directory.Delete(Media, recursive: true);
    }

    [Fact]
    public void A_song_says_how_far_it_is_and_lets_the_learner_go_back_or_wait()
    {
        var build = new MediaOrders(Media);
        using var isAtWork = build.BeginTaking();
        Do("sign-in", "include learner", "include tour-done", "advance 0 1", "lesson 0 1", "wait Making");
        Assert.Contains(Song, build.Take());
        build.Report(Song, 0.4);

        Do("run 1.5", "see \"还在准备这部分内容，马上就好。\"");
        var bar = App.Wait("Making/Groove/Bar");
        Assert.Equal(0.4f, bar.Width / bar.Parent!.Width, 2);
        build.ReportNoRoom(Song);
        Do("wait \"磁盘满了\"");

        Do("tap Making/Back", "gone Making", "run 1");
        Assert.False(MessageBox.Instance.IsShow);

        Do("lesson 0 1", "wait Making");
        // Names already linked are passed over, so this adds just the song held back.
        Link(Path.Combine(Checkout.Media, "songs"), Path.Combine(Media, "songs"), except: "");
        Do("wait PracticePanel");
    }

    static void Link(string from, string to, string except)
    {
        Directory.CreateDirectory(to);
        foreach (var entry in new DirectoryInfo(from).GetFileSystemInfos())
        {
            if (entry.Name != except && !Path.Exists(Path.Combine(to, entry.Name)))
                Directory.CreateSymbolicLink(Path.Combine(to, entry.Name), entry.FullName);
        }
    }
}
