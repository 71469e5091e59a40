using System.Text.RegularExpressions;
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Guidance;
using Vesk.App.Practice;

namespace Vesk.Journeys;

public sealed class SharingJourneys : SongJourney
{
    static string Picture => Path.Combine(UConfig.DataFolder, "ScreenShot.jpg");

    [Fact]
    public void The_first_song_is_shared_as_a_picture_then_with_its_recording_and_the_page_plays_it()
    {
        Do("sign-in\ninclude learner\ninclude tour-done\nadvance 0 1\ncourse 0\nrun 3\nlesson 0 1");
        var me = UserManager.Instance!.me!;
        me.navigationProgressList!.Remove("firstshare");
        Do("play 0.9\nwait SharePanel 60\nrun 1\ntap ShareButton\nwait SharePlatform\nrun 0.5\ntap QQ\nrun 1\ntap Post\nrun 1");
        var copy = Assert.Single(Directory.GetFiles(ShareSdk.FolderOf(PlatformType.QQ)));
        var card = Texture.Decode(File.ReadAllBytes(copy))!;
        Assert.Equal((944, 1678), (card.Width, card.Height));
        Assert.Equal(10, me.PickCoin);
        Assert.False(GuideManager.IsPending("firstshare"));

        Do("tap ScoreRecord/Record\nrun 1.5\ntap ShareButton\nwait SharePlatform\nrun 0.5\ntap WeChat\nrun 1\ntap Post\nrun 1");
        var page = new Uri(IClipboard.Current.Text.Split('\n')[^1]);
        var recording = Regex.Match(Fetch(page).Text, @"/uploads/[^""]+\.mp3").Value;
        Assert.Equal(File.ReadAllBytes(Song.recordPath), Fetch(new Uri(page, recording)).Bytes);
    }

    [Fact]
    public void A_recording_that_cannot_be_sent_is_sent_again_from_the_same_card()
    {
        Do("sign-in\ninclude learner\ninclude tour-done\nadvance 0 1\nlesson 0 1\nplay 0.9\nwait SharePanel 60");
        Do("run 1\ntap ScoreRecord/Record\nrun 1.5\nserver stop\ntap ShareButton\nwait Failure 200\nrun 1");
        Assert.False(CanvasManager.instance.IsLoadingSplashActive());
        Do("server start\ntap Retry\nwait SharePlatform 60\ntap Back\nrun 0.5\ntap Along\ntap ShareButton\nwait SharePlatform\nrun 0.5\ntap QZone\nrun 1\ntap Refuse");
        Assert.False(Directory.Exists(ShareSdk.FolderOf(PlatformType.QZone)));
        Do("run 1\ntap SharePlatform/Sheet/Back\nrun 0.3\ntap SharePanel/BackButton\nwait ScorePanel\nsee \"炫耀一下\"");
        Assert.Null(App.Stage.Screen.UprightWidth);
        Assert.True(File.Exists(Picture));
    }

    WebRequest Fetch(Uri address)
    {
        WebRequest? request = null;
        App.Act(() => request = WebRequest.Get(address.AbsoluteUri));
        App.WaitUntil(() => request!.IsDone, address.AbsolutePath);
        return request!;
    }
}
