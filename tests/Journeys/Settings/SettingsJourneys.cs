/*
 * Goes through the settings screen: sound switches, profile picture, feedback, copied ids,
 * exchange codes, documents, device permissions, region and the moving head of the help pop-up.
 * Most tests tap through the screen and then compare what is shown with what the app or server
 * holds, often after a restart to see that it was stored. The helpers at the end read controls,
 * put a file before the picture chooser and wait for feedback to reach the server.
 */
using Vesk.App.Guidance;
using Vesk.App.Device;
using Vesk.App.Account;
using Vesk.App.Api;

namespace Vesk.Journeys;

/// <summary>What the settings offer besides the account.</summary>
public sealed class SettingsJourneys : Journey
{
    [Fact]
    public void The_sound_switches_outlast_a_restart()
    {
        // Music is switched once and ends up off, effects twice and end up on. The restart thus
        // has to bring back two different states and not one default.
        Do("include settings", "tap MusicSwitch", "tap SfxSwitch", "tap SfxSwitch", "tap BackButton", "wait TopPanel");
        Do("stop", "start", "include to-settings");

        Assert.False(IsOn("MusicSwitch"));
        Assert.True(IsOn("SfxSwitch"));
        // The manager stores muting, so its values are the reverse of the switches.
        Assert.True(AudioManager.Instance.MusicMute);
        Assert.False(AudioManager.Instance.SFXMute);
    }

    [Fact]
    public void A_new_picture_shows_everywhere_and_stays_while_a_damaged_one_changes_nothing()
    {
        Do("include settings");
        // Storage access is granted beforehand, so that no permission question stands between the
        // tap and the chosen file.
        App.Act(() => DevicePermissions.Set(PermissionUtils.Storage, true));
        var photo = new Texture(64, 48);
        photo.Fill(Color.Rgb(0x20C040));

        Choose(photo.ToPng());
        Assert.Equal(64, PictureOf("OwnAvatar/Avatar").Width);

        // The picture is compared in another panel after a restart, which it passes only if it was
        // stored.
        Do("stop", "start", "wait TopPanel", "run 2");
        Assert.Equal(photo.GetPixel(3, 3), PictureOf("Main/Picture").GetPixel(3, 3));

        Do("include to-settings");
        // Forty bytes keep the PNG signature and the header with its size, 33 bytes in all, but no
        // complete image data. The file looks like a picture at first and fails on decoding, and
        // the old one must stay.
        Choose(photo.ToPng()[..40]);
        Do("wait \"文件太大或格式不支持\"", "tap \"知道了\"", "stop", "start", "include to-settings", "run 1");
        Assert.Equal(64, PictureOf("OwnAvatar/Avatar").Width);

        // A picture 6000 wide must arrive 1024 wide. The Camera button is used here, which first
        // answers that no photo can be taken and then still leads to the file.
        var large = new Texture(6000, 3000);
        large.Fill(Color.Rgb(0x2040C0));
        Choose(large.ToPng(), "Camera", "wait \"这里不能拍照\"");
        Assert.Equal(1024, PictureOf("OwnAvatar/Avatar").Width);
    }

    [Fact]
    public void A_loader_shows_the_last_address_it_was_given_or_else_the_default()
    {
        Do("include settings");
        var picture = App.Stage.Root.AddChild("Row").Add<RawImage>();
        var loader = picture.Node.Add<AvatarLoader>();
        var gif = Convert.FromBase64String("R0lGODlhAQABAIAAAAAAAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==");
        // Hands over the files in one go, so that a later address is set before the earlier one
        // has had time to load, and returns the width then shown. Zero stands for the default
        // picture.
        int WidthAfter(params byte[][] files)
        {
            App.Act(() => Array.ForEach(files, file => loader.Init(new Uri(Save(file)).AbsoluteUri)));
            App.Run(0.2);
            return picture.Texture == UserManager.Instance!.defaultAvatar ? 0 : picture.Texture!.Width;
        }

        // The last address decides: 30 for two good files. When the last is damaged the result is
        // the default, not the good picture before it; the placeholder texture ends at the default
        // as well.
        Assert.Equal(30, WidthAfter(new Texture(20, 20).ToPng(), new Texture(30, 30).ToPng()));
        Assert.Equal(0, WidthAfter(new Texture(20, 20).ToPng(), [1, 2, 3]));
        Assert.Equal(1, WidthAfter(gif));
        Assert.Equal(0, WidthAfter(Texture.Placeholder().ToPng()));
    }

    [Fact]
    public void Feedback_is_kept_until_it_has_arrived_and_the_next_one_begins_empty()
    {
        Do("include settings", "tap Links/Feedback");
        Assert.False(CanCommit);
        // Choosing a subject is not enough here, because this one requires contact details and
        // Commit stays locked. The second subject chosen below makes the report sendable.
        Do("tap \"账号或其他\"", "see \"联系方式（必填）\"");
        Assert.False(CanCommit);
        // The first attempt meets a stopped server, and the text must still be in the field after
        // the error. After the successful second attempt the form is opened again and sent with a
        // subject but no description.
        Do("""
            tap "明明弹对"
            tap Describe/InputField
            type "A & B"
            server stop
            key Enter Control
            key Enter
            wait "反馈没有发出去"
            tap "知道了"
            see "A & B"
            server start
            tap Commit
            tap ProblemFeedbackBg/Board/Done
            tap Links/Feedback
            tap "课程内容"
            tap Commit
            wait "记下来啦"
            """);

        // Two reports and no third: the failed attempt left none. The subjects come in a fixed
        // order, not in the order of tapping, as the second one tapped stands first.
        Assert.Equal(
            [("明明弹对却判错了,账号或其他问题", "A & B"), ("课程内容有问题", "")],
            Reports(2).Select(report => (report["issues"].Text, report["description"].Text)));
    }

    [Fact]
    public void Ids_are_copied_and_the_fifth_copy_of_the_assistants_is_reported()
    {
        Do("include settings", "tap veskBtn", "see \"已复制\"");
        var user = App.WaitSignedIn();
        Assert.Equal(user.veskId, App.Devices.Text);

        Do("tap Chat", "tap copyButton", "tap closeButton", "wait SettingPanel");
        Assert.Equal(user.wechat, App.Devices.Text);

        Do("wheel 600,600 -20");
        // Seven taps go past the reporting threshold, yet a single report may arrive.
        for (var tap = 0; tap < 7; tap++)
            App.Tap("CopyWeChat_ID/Copy");
        Assert.Equal(1, Assert.Single(Reports(1))["test"].AsInt);
    }

    [Fact]
    public void An_exchange_code_pays_once_or_leads_to_the_store()
    {
        Do("include settings");
        // The balance is kept so that the 20 coins can be checked as a difference, whatever the
        // account began with.
        var coins = App.WaitSignedIn().PickCoin;
        (string Code, string Answer)[] tries =
        [
            (" ", "先输入兑换码"), ("NOPE", "没有找到"), ("SPRING", "用过或过期"), (" HELLO ", "20 个拨片币"), ("HELLO", "用过或过期"),
        ];
        foreach (var (code, answer) in tries)
        {
            Do("tap TreasureBox/Open", "run 0.5", $"type \"{code}\"", "tap Redeem", $"wait \"{answer}\"");
            // The tap at the edge closes the box, so that the next round can open it anew with an
            // empty field.
            Do("run 0.5", "tap 20,600");
        }

        Assert.Equal(coins + 20, App.WaitSignedIn().PickCoin);

        // This code takes 30 off a purchase instead of paying coins: 368 becomes 338 and 1147
        // becomes 1117.
        Do("tap TreasureBox/Open", "tap InputExchangeCode", "type \"STUDY30\"", "key Enter", "wait UseCoupon");

        // Of 368 for the courses, and of 1147 for one with a guitar.
        Do("tap UseCoupon", "wait GiftBagPanel", "run 2", "tap GiftAndRecharge/Gift", "run 1", "see \"338\"");
        Do("tap GiftAndRecharge/GiftAndInstrument", "run 1", "tap InstrumentAndCourse/buyButton", "wait \"1117 元\"");
    }

    [Fact]
    public void The_documents_open_and_the_device_items_follow_their_answers()
    {
        Do("include settings");
        foreach (var (button, words) in new[]
                 {
                     ("Privacy", "只保存在本机"), ("Agreement", "不会真的收款"), ("Components", "开源组件"), ("PersonalData", "收货地址"),
                 })
        {
            Do("tap AboutUs", $"tap Documents/{button}", $"see \"{words}\"", "tap Card/CloseButton", $"gone \"{words}\"");
        }

        // Escape leaves the system question unanswered, and the state stays on; Deny turns it off.
        // Permissions are allowed again before the measurement is opened.
        Do("""
            tap PushBtn
            run 0.5
            key Escape
            gone SystemQuestion
            see "当前状态：开启"
            tap PushBtn
            tap Deny
            wait "当前状态：关闭"
            allow
            tap Measure
            wait LatencyMeasurePanel
            """);
    }

    /// <summary>
    /// Three ways to change nothing: confirming the region that is already set after choosing
    /// another language, leaving with Escape, and choosing the language of the current region.
    /// </summary>
    [Theory]
    [InlineData("CN", "tap \"繁體中文\"", "wait _commit", "tap _regions/Option", "tap _commit01")]
    [InlineData("CN", "tap \"繁體中文\"", "wait _commit", "key Escape")]
    [InlineData("HK", "tap \"繁體中文\"", "tap _commit01")]
    public void Only_another_region_and_its_button_change_anything(string region, params string[] steps)
    {
        Do($"""
            start --region {region}
            include skip-tour
            start --region {region}
            include to-settings
            wheel 600,600 -20
            tap RegionEntry/Open
            """);
        Do(steps);
        Do($"""
            gone _regionSubPanel
            stop
            start --region {region}
            wait TopPanel
            """);
        // A stored choice would win over the region passed at the start, as the next test shows,
        // so equality here means that none was stored.
        Assert.Equal(region, AppConst.Region);
    }

    /// <summary>
    /// The last column is the way to sign in. It runs twice, once to create the account and once to
    /// find it again after the change of region.
    /// </summary>
    [Theory]
    [InlineData("CN", "繁體中文", """
        tap wechat
        tap Accept
        """)]
    [InlineData("TW", "简体中文", """
        tap facebook
        tap Accept
        """)]
    [InlineData("TW", "简体中文", """
        tap twInput_phoneNum
        type "0912345678"
        tap GetCode
        tap twInput_smsCode
        type-code
        tap PhoneLogin
        """)]
    public void Whoever_changes_the_region_finds_the_way_back_into_the_account(string region, string other, string signIn)
    {
        // The 77 coins mark the account: seeing them at the end proves that the same user came
        // back. The second start passes the old region on purpose.
        Do($"""
            start --region {region}
            guides off
            board
            {signIn}
            signed-in
            credit 77
            include to-settings
            wheel 600,600 -20
            tap RegionEntry/Open
            tap "{other}"
            tap _commit
            run 1
            date +1
            start --region {region}
            tap _guitar
            wait LoginBoard
            run 1
            see "上次"
            tap Consent/Box
            {signIn}
            wait TopPanel
            wait "77"
            """);
        // The region chosen in the settings must outweigh the one passed at the start.
        Assert.NotEqual(region, AppConst.Region);
    }

    [Fact]
    public void The_head_in_the_help_pop_up_moves_and_never_wanders_off()
    {
        Do("include settings");
        App.Act(() => TeacherHelp.Show(CanvasManager.instance.mainViews));
        var head = App.Wait("content/Image (1)");
        // Half a minute passes first, so that a slow drift away from the resting place would have
        // built up before the measuring.
        App.Run(30);

        var poses = new List<(float Y, float Angle)>();
        // Sixty samples 0.05 seconds apart cover three seconds of movement.
        for (var step = 0; step < 60; step++, App.Run(0.05))
            poses.Add((head.Y, head.Rotation));
        // The resting height comes from a fresh copy of the prefab, since the head on screen is
        // already moving.
        var rest = ((Template)ResLoader.LoadSync("base/prefabs/ui/practice/__helppanel")!).Instantiate(null)["Image (1)"].Y;
        // The head swings about 7 up and down and must stay within that. The lower limit of 6
        // leaves room for samples that miss the turning point and still proves that it moves.
        Assert.InRange(poses.Max(pose => pose.Y) - rest, 6, 7.01);
        Assert.InRange(poses.Min(pose => pose.Y) - rest, -7.01, -6);
        Assert.InRange(poses.Max(pose => pose.Angle), 2.5, 2.91);
    }

    bool CanCommit => App.Wait("Commit").Require<Button>().Interactable;

    bool IsOn(string toggle) => App.Wait(toggle).Require<Toggle>().IsOn;

    Texture PictureOf(string target) => App.Wait(target).Require<RawImage>().Texture!;

    /// <summary>
    /// The file has to be set before the tap, as the device hands it out when the button is
    /// pressed. The answer is an extra step for what appears in between.
    /// </summary>
    void Choose(byte[] file, string button = "Album", string answer = "")
    {
        App.Devices.NextFile = Save(file);
        Do("tap OwnAvatar/Avatar", "run 0.5", $"tap {button}", answer, "run 2");
    }

    /// <summary>
    /// A new random name for each file keeps two pictures from sharing an address, which the loader
    /// test relies on.
    /// </summary>
    static string Save(byte[] bytes)
    {
        var file = Path.Combine(UConfig.DataFolder, Guid.NewGuid().ToString());
        File.WriteAllBytes(file, bytes);
        return file;
    }

    // The server writes them behind its reply, in real time.
    IEnumerable<JsonTree> Reports(int count)
    {
        // Waits at most a minute and then goes on regardless; too few reports show up in the
        // caller's assertion. The result holds every report and not just the requested number, so
        // surplus ones are noticed as well.
        SpinWait.SpinUntil(() => App.Server.Backstage.Feedback().Count >= count, TimeSpan.FromMinutes(1));
        return App.Server.Backstage.Feedback().Select(JsonTree.Parse);
    }
}
