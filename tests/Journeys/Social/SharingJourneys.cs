/*
 * Follows songs, finished days, films and invitations from the app to where they are shared. The
 * tests steer the app with Do scripts and then look at what arrived: the copy in the folder that
 * ShareSdk has for a platform, the link on the last line of the clipboard, or the uploads in the
 * server's data folder. Fetch loads such a link from within the running app. Several tests stop
 * the server or the app between two steps, so the order of the steps is part of what they check.
 */
using System.Text.RegularExpressions;
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Guidance;
using Vesk.App.Practice;
using Vesk.App.Social;

namespace Vesk.Journeys;

public sealed class SharingJourneys : SongJourney
{
    static string Picture => Path.Combine(UConfig.DataFolder, "ScreenShot.jpg");

    [Fact]
    public void The_first_song_is_shared_once_it_is_passed_as_a_picture_then_with_its_recording_and_the_page_plays_it()
    {
        Do("sign-in", "include learner", "include tour-done", "advance 0 1", "course 0", "run 3", "lesson 0 1");
        var me = UserManager.Instance!.me!;
        // Taken out so that the first share is still to come for a learner whose tour is done;
        // after the post the guide must no longer be pending.
        me.navigationProgressList!.Remove("firstshare");
        Do("play 0", "wait ScorePanel 60", "run 10");
        // A failed run ends on the score alone; the run at 0.9 that follows brings up the share
        // panel by itself.
        Assert.False(App.Shows("SharePanel"));
        Do("tap \"再来一次\"", "play 0.9", "wait SharePanel 60", "run 1", "tap ShareButton", "wait SharePlatform", "run 0.5");
        Do("tap QQ", "run 1", "tap Post", "run 1");
        var copy = Assert.Single(Directory.GetFiles(ShareSdk.FolderOf(PlatformType.QQ)));
        Do("tap ToastUpright/Plate");
        // The toast after a post opens the folder of the copy as a file address, which LocalPath
        // turns back into a path for the comparison.
        Assert.Equal(Path.GetDirectoryName(copy), new Uri(App.Devices.OpenedUrls[^1]).LocalPath);
        var card = Texture.Decode(File.ReadAllBytes(copy))!;
        Assert.Equal((944, 1678), (card.Width, card.Height));
        var panel = SharePanel.Instance!;
        // The song title and the code share one card, and a title that ran into the code could
        // keep it from being scanned.
        Assert.False(panel.lesson["Bird"].WorldRect.Overlaps(panel.code.picture.Node.WorldRect));
        Assert.Equal(10, me.PickCoin);
        Assert.False(GuideManager.IsPending("firstshare"));

        // The recording and the song are two sources that must not sound together: playing the
        // recording silences the music, and going back to the score resumes it.
        Do("tap ScoreRecord/Record", "run 1.5", "tap ShareMusic/Play", "run 0.5");
        Assert.False(AudioManager.Instance.musicSource.IsPlaying);
        Do("tap ScoreRecord/Score", "run 0.5");
        Assert.True(AudioManager.Instance.musicSource.IsPlaying);

        Do("tap ScoreRecord/Record", "run 0.5", "tap ShareButton", "wait SharePlatform", "run 0.5",
            "tap WeChat", "run 1", "tap Post", "run 1");
        var page = new Uri(IClipboard.Current.Text.Split('\n')[^1]);
        // The page names its recording by a path from the root, such as /uploads/x.mp3, so it
        // needs the page's own address to become one that can be fetched.
        var recording = Regex.Match(Fetch(page).Text, @"/uploads/[^""]+\.mp3").Value;
        Assert.Equal(File.ReadAllBytes(Song.recordPath), Fetch(new Uri(page, recording)).Bytes);
    }

    [Fact]
    public void The_coins_for_the_first_share_wait_for_the_server_even_if_the_app_is_closed_meanwhile()
    {
        Do("sign-in", "wait TopPanel", "server stop");
        // The claim is made while no server can answer and the app closes a second later. The
        // coins can only arrive if the claim outlives the restart and is sent again.
        App.Act(App.Stage.Live<VeskApplication>()!.campaignManager.Redeem_20180501SharePromote);
        Do("run 1", "stop", "server start", "start", "wait TopPanel");
        Assert.Equal(10, UserManager.Instance!.me!.PickCoin);
    }

    [Fact]
    public void The_card_of_a_day_is_offered_once_the_day_is_finished_and_checks_that_day_in()
    {
        Do("sign-in", "include learner", "include tour-done", "advance 0 3", "course 0", "run 3", "lesson 0 3");
        Do("play 0", "wait ScorePanel 60", "run 10", "tap _ShareButton", "wait SharePanel", "run 1");
        Assert.False(App.Shows("SingleLesson"));

        Do("tap SharePanel/BackButton", "wait ScorePanel", "run 1", "tap \"再来一次\"", "play 0.9", "wait SharePanel 60", "run 1");
        Do("see \"【三根弦的早晨（快一点）】\"", "tap ShareButton", "wait SharePlatform", "run 0.5", "tap QQ", "run 1", "tap Post", "run 2");
        List<string> checkIns = [];
        // The answer comes through a callback, so checkIns stays empty until the app has run on;
        // it must not be read before the next step.
        App.Act(() => new Http_ListOneStudyPlanbyNameAndUserId
        {
            userId = ServerInterface.getUserId(), name = GlobalData.StudyPlanName,
        }.Send(plan => checkIns = [.. plan.lessons.Where(day => day.isCheckIn == "true").Select(day => day.day)]));
        Do("run 1");
        Assert.Equal(["2"], checkIns);

        Do("tap SharePanel/BackButton", "wait ScorePanel", "run 1", "tap \"再来一次\"", "play 0.9", "wait ScorePanel 60", "run 10");
        Do("tap _ShareButton", "wait SharePanel", "run 1");
        // The same day has been checked in by now, so the panel opened a second time comes with
        // its lesson switch off.
        Assert.False(SharePanel.Instance!.toggleLesson.IsOn);
    }

    [Fact]
    public void A_card_that_cannot_be_written_or_sent_is_sent_again()
    {
        Do("sign-in", "include learner", "include tour-done", "advance 0 1", "lesson 0 1", "play 0.9 100", "wait SharePanel 60");
        // Two equal shares would hide a mix-up of the two labels compared next, so the notes are
        // played in a way that makes pitch and rhythm differ.
        Assert.NotEqual(LessonState.pitchScore, LessonState.rhythmScore);
        Assert.Equal(new[] { "Hit/Value", "Rythem/Value" }.Select(App.TextOf),
            new[] { LessonState.pitchScore, LessonState.rhythmScore }.Select(share => $"{ScoreRules.Hundredths(share)}"));

        // A folder in the place of the picture makes writing it fail. It has to go before the next
        // attempt, which needs that path for a file.
        Directory.CreateDirectory(Picture);
        Do("expect \"could not be written\"", "run 1", "tap ShareButton", "wait \"没有保存成功\"", "gone SharePlatform", "tap \"知道了\"");
        Directory.Delete(Picture);

        // Now the picture can be written but the server is gone: the failure must be shown without
        // the loading splash staying on top, and Retry must work once the server is back.
        Do("run 1", "tap ScoreRecord/Record", "run 1.5", "server stop", "tap ShareButton", "wait Failure 200", "run 1");
        Assert.False(CanvasManager.instance.IsLoadingSplashActive());
        Do("server start", "tap Retry", "wait SharePlatform 60", "tap Back", "run 0.5", "tap Along");
        Do("tap ShareButton", "wait SharePlatform", "run 0.5", "tap QZone", "run 1", "tap Refuse");
        // Refusing on the platform's side leaves no copy, not even the folder for one.
        Assert.False(Directory.Exists(ShareSdk.FolderOf(PlatformType.QZone)));
        Do("run 1", "tap SharePlatform/Sheet/Back", "run 0.3", "tap SharePanel/BackButton", "wait ScorePanel", "see \"炫耀一下\"");
        // The share panel is upright; once it is left, the screen must be back to having no
        // upright width.
        Assert.Null(App.Stage.Screen.UprightWidth);
        Assert.True(File.Exists(Picture));
    }

    [Fact]
    public void A_film_plays_after_its_song_is_shared_by_a_link_and_can_be_deleted()
    {
        // Someone else's result is needed for a percentage of beaten players above 0. With 0, the
        // later comparison of film.beyond would also hold for a film that was never given its
        // value.
        LetAnotherPlayFirst();
        SignIn();
        OpenSong();
        Do("run 1.5", "tap ScreenRecordingButton", "tap ok", "tap Allow", "wait StopScreenRecordingButton");
        Do("play-along 0.9", "tap PlayToggle");
        Do("wait ScorePanel 120", "run 8");
        if (!App.Shows("ScreenRecordingSharePanel"))
            App.Tap("_ShareButton");
        Do("wait ProgressDone 60", "run 6", "tap Video", "wait VideoPlayTimeText");
        Assert.False(AudioManager.Instance.musicSource.IsPlaying);
        var film = Assert.Single(PlayRecordValue.All());
        // With the film moved away the upload has nothing to send and must say so; moved back, the
        // same film can be shared after all.
        File.Move(film.FilmPath, $"{film.FilmPath}.away");
        Do("tap ShareButton", "wait \"上传没有成功\"", "run 4");
        File.Move($"{film.FilmPath}.away", film.FilmPath);
        // Shared twice, yet a single upload is expected below: the second platform has to reuse
        // the link of the first.
        foreach (var platform in new[] { "QQ", "WeChat" })
            Do("tap ShareButton", "wait SharePlatform 60", "run 0.5", $"tap {platform}", "run 1", "tap Post", "run 1");
        Assert.NotEqual(0, film.beyond);
        Assert.Equal(LessonState.score, film.score);
        Assert.Equal(LessonState.rhythmScore, film.rhythm);
        Assert.Equal(LessonState.betterThanOtherUsersPercentage, film.beyond);
        var link = new Uri(IClipboard.Current.Text.Split('\n')[^1]);
        Assert.Equal(App.Server.Port, link.Port);
        Assert.Equal(File.ReadAllBytes(film.FilmPath), Fetch(link).Bytes);
        Assert.Single(Directory.GetFiles(Path.Combine(App.Server.DataFolder, "uploads"), "*.mp4"));

        Do("tap RerecordingButton", "wait StopScreenRecordingButton", "run 1", "see \"00:00\"");
        Do("show base/prefabs/ui/panels/playrecordpanel", "run 1");
        // The film leaves the list while the server is down. Its upload can only be deleted later,
        // so the app gets eight seconds after the server's return before both folders are checked.
        Do("server stop", "tap DeleteButton", "tap \"确定\"", "wait NoPlayRecord", "server start", "run 8");
        Assert.Empty(Directory.GetFiles(ScreenRecorder.Folder));
        Assert.Empty(Directory.GetFiles(Path.Combine(App.Server.DataFolder, "uploads"), "*.mp4"));
    }

    [Fact]
    public void Nobody_waits_for_a_film_that_could_not_be_made()
    {
        Do("include home", "open ScreenRecordingSharePanel");
        // Creating the message is enough to announce it, so the result is dropped. The film in it
        // is blank and has no file, and the waiting panel must report that instead of waiting on.
        App.Act(() => _ = new PlayRecordMessage(new(), isScreenRecording: true));
        Do("run 1", "see \"录像没能保存\"", "tap BackButton", "wait TopPanel");
    }

    [Fact]
    public void A_notification_behind_the_mailbox_opens_the_card_of_the_latest_day()
    {
        Do("newcomer", "include learner", "include tour-done", "advance 1", "stop", "start --push \"clockIn;\"");
        // The mailbox comes first and holds back what the notification asked for; the card may
        // open only after Close.
        Do("wait AnnouncementPanel", "run 1", "tap Close", "wait ClockInSharePanel", "run 1", "see \"【三根弦的早晨（快一点）】\"");
        Do("tap ShareButton", "wait SharePlatform", "run 0.5", "tap QQ", "run 1",
            "tap Post", "run 1", "tap BackButton", "wait TopPanel");
        Assert.Single(Directory.GetFiles(ShareSdk.FolderOf(PlatformType.QQ)));
    }

    [Fact]
    public void A_friend_who_enters_the_code_behind_a_card_is_counted_on_the_poster()
    {
        // The way from the home screen to the poster, walked once before and once after the friend
        // redeems the code, so that the count can be seen to go from 00 to 01.
        const string poster = """
            tap "Guitar"
            wait ProfilePanel
            run 1
            tap Invite
            wait InvitationForGiftPanel
            run 1
            """;
        Do("include home", poster, "see \"00\"", "tap Code");
        var page = Fetch(new Uri(App.Devices.OpenedUrls[^1])).Text;
        // The page shows the code as four characters, a space and two more, as in "AB12 C3"; the
        // friend types it with the space.
        var code = Regex.Match(page, "<b>([A-Z0-9]{4} [A-Z0-9]{2})</b>").Groups[1].Value;

        // The friend gets an installation of their own, so the inviter's stays signed in and the
        // plain start further down returns to it.
        Do("stop", "start --installation friend", "board", "tap qq", "tap Accept", "signed-in");
        Do("include tour-done", "stop", "start --installation friend", "include to-settings");
        Do("tap TreasureBox/Open", "tap InputExchangeCode", $"type \"{code}\"", "tap Redeem", "wait \"个拨片币\"");
        Do("stop", "start", "wait TopPanel", "run 2", poster, "see \"01\"");
    }

    [Fact]
    public void A_poster_that_opened_without_the_server_is_shared_only_with_its_code()
    {
        // The error is announced before the server stops, because the tap on Invite already causes
        // it.
        Do("include home", "tap UserName", "wait ProfilePanel", "run 1", "expect \"Error\"", "server stop");
        Do("tap Invite", "wait MessageBox 120", "tap \"好的\"", "tap ShareButton", "wait MessageBox 120",
            "tap \"好的\"", "gone SharePlatform");
        Do("server start", "tap ShareButton", "wait SharePlatform 30", "see \"长按识别二维码\"");
    }

    [Fact]
    public void A_picture_is_painted_over_another_pixel_by_pixel()
    {
        Do("start", "wait LoginPanel");
        // The four pixels are white, white, clear and half white. Laid at (10, 20) they fill the
        // row y = 20, leave (10, 21) black and turn (11, 21) to 0.5.
        var over = new Texture(2, 2);
        over.SetPixels([Color.White, Color.White, Color.Clear, new Color(1, 1, 1, 0.5f)]);
        var card = new Texture(30, 30);
        card.Fill(Color.Black);
        App.Act(() => CaptureTexture.MergeTexture(card, over, new(10, 20), 1));
        // One column to the left of the card: only the right column of the picture lands on it,
        // and with black as the colour its white pixel must leave (0, 0) black.
        App.Act(() => CaptureTexture.MergeTexture(card, over, new(-1, 0), 1, Color.Black));
        var painted = card.GetPixels().Index().Where(pixel => pixel.Item != Color.Black)
            .Select(pixel => (pixel.Index % 30, pixel.Index / 30));
        Assert.Equal([(10, 20), (11, 20), (11, 21)], painted);
        Assert.Equal(0.5f, card.GetPixel(11, 21).R, 0.01f);
    }

    /// <summary>
    /// The request is started on the app's side and the app runs on until it is done, so the server
    /// must be up. The path names the wait if it takes too long.
    /// </summary>
    WebRequest Fetch(Uri address)
    {
        WebRequest? request = null;
        App.Act(() => request = WebRequest.Get(address.AbsoluteUri));
        App.WaitUntil(() => request!.IsDone, address.AbsolutePath);
        return request!;
    }
}
