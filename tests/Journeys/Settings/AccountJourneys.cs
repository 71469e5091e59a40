/*
 * Signs users in, binds phone numbers and social accounts to them, signs them out and deletes
 * them, all through the app's screens. The server keeps its users while the app is started anew,
 * so a test can begin with one installation and go on with a second to see whether the same user
 * or another one comes back. Results are read from the user that App.WaitSignedIn returns and from
 * the icons, which are opaque when bound and half transparent when not. The last two tests look at
 * the disk instead and check which traces stay after a log-out or a deletion.
 */
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Practice;

namespace Vesk.Journeys;

/// <summary>Binding and deleting an account.</summary>
public sealed class AccountJourneys : Journey
{
    [Fact]
    public void What_a_visitor_has_bound_opens_the_account_from_other_data_folders()
    {
        Do("include bind", "include to-settings", "wait \"手机号登录\"");

        var user = App.WaitSignedIn();
        Assert.Equal(77, user.PickCoin);
        Assert.True(user.hasPhone);
        Assert.True(user.hasWechat);
        Assert.False(user.hasQQ);
        // Phone and WeChat are bound and therefore opaque; QQ is not and stays at half opacity.
        Assert.Equal([1, 1, 0.5f], IconAlphas("phone", "wechat", "qq"));

        // Tapping a platform that is already bound must start no second binding: it answers with a
        // message and the panel closes.
        Do("tap Bind/_btn", "wait \"微信已绑定\"", "tap _thirdParties/wechat", "wait \"已经绑定过啦\"", "gone _bindPanel");
        App.See(user.wechat);
    }

    /// <summary>
    /// The platforms go with the region: QQ is tried in CN, Facebook and Google in TW.
    /// </summary>
    [Theory]
    [InlineData("CN", "qq")]
    [InlineData("TW", "facebook")]
    [InlineData("TW", "google")]
    public void A_bound_social_account_signs_the_same_user_in_elsewhere(string region, string platform)
    {
        // The app is started twice with the tour skipped in between, and the region is passed both
        // times.
        Do($"start --region {region}", "include skip-tour", $"start --region {region}", "include to-settings");
        Do("tap Bind/_btn", $"tap _thirdParties/{platform}", "tap Accept", $"wait _success/_icons/{platform}");
        var visitor = App.WaitSignedIn();
        Assert.True(visitor.IsThirdPartyBinded(platform));
        Assert.Equal([1], IconAlphas(platform));

        // The second installation knows nothing of the visitor. It gets to the same user through
        // the social account alone.
        Do($"start --region {region} --installation second", "board", $"tap {platform}");
        // The sign-in window must already propose the visitor's name, before anything is accepted.
        Assert.Equal(visitor.NickName, App.Wait("Nickname").Require<InputField>().Text);
        Do("tap Accept");
        // Equal ids prove that it is the same user and not a new one with the same nickname.
        Assert.Equal(visitor.id, App.WaitSignedIn().id);
    }

    [Theory]
    [InlineData("CN", "qq", "已经绑定了别的账号")]
    [InlineData("TW", "facebook", "已經綁定了別的使用者")]
    [InlineData("TW", "google", "已經綁定了別的使用者")]
    public void An_account_of_another_user_is_refused_and_a_cancelled_try_binds_nothing(
        string region, string platform, string refusal)
    {
        // The first installation gives the social account an owner. The visitor of the second one
        // then tries to bind that same account.
        Do($"start --region {region}", "board", $"tap {platform}", "tap Accept", "signed-in");
        Do($"start --region {region} --installation second", "include skip-tour",
            $"start --region {region} --installation second");
        // The first window is cancelled and must leave nothing behind. In the second, Control and
        // A select the proposed name so that the typed one replaces it and points to the first
        // user's account. That text is looked up when this string is built, after the start above,
        // and so in the running app's language.
        Do($"""
            include to-settings
            tap Bind/_btn
            tap _thirdParties/{platform}
            tap SocialSignInWindow/Card/Cancel
            run 1
            tap _thirdParties/{platform}
            tap Card/Nickname
            key A Control
            type "{StrRes.GetText("990933")}"
            tap Accept
            wait "{refusal}"
            wait _noSuccess/_icons/{platform}
            """);

        // Neither the cancelled nor the refused try may have bound anything, for the user or for
        // the icon.
        Assert.False(App.WaitSignedIn().isVisitorBind());
        Assert.Equal([0.5f], IconAlphas(platform));

        // The name that is proposed leads to nobody else.
        Do("tap _bindResult/Done", "run 1", "tap Bind/_btn", "run 1",
            $"tap _thirdParties/{platform}", "tap Accept", "wait _success");
    }

    [Fact]
    public void A_number_abroad_is_bound_with_its_area_code_and_waits_for_another_code_wherever_it_is_typed()
    {
        // The list of area codes closes on Escape and on a tap into the number field. The nine
        // digits are refused under +852 and accepted under +886, which starts the countdown. After
        // the panel is reopened GetCode is offered again, but typing the same number with its area
        // code and hyphens brings the countdown back within 0.1 seconds: the wait belongs to the
        // number, not to the field or the spelling.
        Do("""
            start --region TW
            include skip-tour
            start --region TW
            include to-settings
            tap Bind/_btn
            see "+886"
            tap AreaCode
            key Escape
            gone dropContr
            tap AreaCode
            tap InputTWPhoneNum
            gone dropContr
            type "912345678"
            tap AreaCode
            tap "+852"
            tap GetCode
            wait "+852 沒有這樣的號碼"
            tap AreaCode
            tap "+886"
            tap GetCode
            wait Countdown
            tap 20,600
            see "912345678"
            tap _bindPanel/Board/_close
            tap Bind/_btn
            wait GetCode 0.5
            tap InputTWPhoneNum
            type "+886 912-345-678"
            wait Countdown 0.1
            tap InputTWSMSCode
            type-code
            tap BindPhone
            wait "手機號碼綁定成功"
            tap _bindResult/Done
            run 0.5
            tap Bind/_btn
            wait "手機號碼已綁定"
            tap _bindPanel/Board/_close
            """);

        // The binding has to reach the user, the description in the settings and the list of
        // entries, not just the success message.
        Assert.True(App.WaitSignedIn().hasPhone);
        Assert.Equal(StrRes.GetText("997521"), App.Wait("SettingList").Require<Text>("Bind/DescribeText").Value);
        Assert.False(App.Wait("SettingList")["TreasureBox"].Active);

        // The mainland's sign-in has no other area codes, unless a number needs one.
        Do("""
            credit 77
            wheel 600,600 -20
            run 1
            tap RegionEntry/Open
            tap "简体中文"
            tap _commit
            run 1
            start --region TW
            tap _guitar
            wait LoginBoard
            run 60
            see "+886"
            tap Consent/Box
            tap twInput_phoneNum
            type "912345678"
            tap GetCode
            tap twInput_smsCode
            type-code
            tap PhoneLogin
            wait TopPanel
            wait "77"
            """);
    }

    [Fact]
    public void A_deleted_account_is_gone()
    {
        Do("include delete-account");
        // The marker file tells the app that someone is signed in; if it stayed, the next start
        // would still count on the deleted user.
        Assert.False(File.Exists(Path.Combine(UConfig.DataFolder, LoginBoard.SignedInMarker)));

        // Signing in as a visitor on the same installation must begin at the first map again
        // instead of finding the old progress.
        Do("tap Consent/Box", "tap visitor");
        Assert.True(App.WaitSignedIn().CheckNavigation("studymap1"), "The same visitor begins anew.");
    }

    /// <summary>
    /// The first column lists the films that must be left. Logging out keeps both; deleting the
    /// account removes the learner's own and spares the one of another learner. Whether the own
    /// film is in the list also tells the two cases apart further down.
    /// </summary>
    [Theory]
    [InlineData("他的, 我的", "tap LogOut")]
    [InlineData("他的", "tap Bind/_btn", "tap CancelationAccountButton", "tap \"确认注销\"", "tap _cancellationResult/Button")]
    public void Nothing_of_a_learner_outlives_the_session_and_no_film_the_account(string films, params string[] end)
    {
        // Leaves the traces that are checked later: a played lesson with its recording, and
        // profile data in the settings file after a visit to the profile.
        Do("""
            board
            guides off
            tap wechat
            tap Accept
            signed-in
            include learner
            advance 0 3
            lesson 0 3
            play
            wait ScorePanel
            run 1
            stop
            start
            run 3
            tap UserName
            wait ProfilePanel
            run 2
            tap "音乐细胞"
            run 1
            tap _BackButton
            """);
        // These switches are turned on by hand so that their return to off at the end of the
        // session can be seen.
        GlobalData.ToTeacherQR = GlobalData.isShowTopPanelSettingsButton = SongSettings.SheetToolsHidden.IsOn = true;
        string[] recordings = Directory.GetFiles(UConfig.DataFolder, "record.mp3", SearchOption.AllDirectories);
        // The recording must exist now, otherwise its absence at the end would prove nothing.
        Assert.Single(recordings);
        // A local function, so that the file is read afresh at each check and not once before the
        // session ends.
        string Settings() => File.ReadAllText(Path.Combine(UConfig.DataFolder, "settings.json"));
        Assert.Contains("ProfileData_", Settings(), StringComparison.Ordinal);

        Directory.CreateDirectory(ScreenRecorder.Folder);
        // One film belongs to another learner and one to the current user. An empty file is
        // enough, since the test checks which films are listed and never plays them.
        foreach (var (title, learner) in new[] { ("他的", "another"), ("我的", ServerInterface.getUserId()) })
        {
            var film = new PlayRecordValue { url = ScreenRecorder.UrlOf($"{title}.mp4"), songName = title, learner = learner };
            File.WriteAllText(film.FilmPath, "");
            film.Keep();
        }
        var oldSound = Path.Combine(UConfig.DataFolder, "ScreenRecording.mp3");
        File.WriteAllText(oldSound, "");

        Do("include to-settings");
        Do(end);
        Do("wait LoginBoard");

        Assert.False(GlobalData.ToTeacherQR);
        Assert.False(GlobalData.isShowTopPanelSettingsButton);
        // The recording and the profile data go in both cases, even when the user merely logs out.
        Assert.False(File.Exists(recordings[0]));
        Assert.DoesNotContain("ProfileData_", Settings(), StringComparison.Ordinal);
        // LearnerPower entries and the old sound file follow the account, not the session: they
        // stay after a log-out and go with a deletion.
        Assert.Equal(films.Contains("我的", StringComparison.Ordinal), Settings().Contains("LearnerPower-", StringComparison.Ordinal));
        Assert.False(SongSettings.SheetToolsHidden.IsOn);
        // Ordinal sorting makes the order independent of the machine's culture and of the order in
        // which the films are stored. It puts 他的 before 我的, as in the first column.
        Assert.Equal(films, string.Join(", ", PlayRecordValue.All().Select(film => film.songName).Order(StringComparer.Ordinal)));
        Assert.Equal(films.Contains("我的", StringComparison.Ordinal), File.Exists(oldSound));
        // WeChat has to ask again; a sign-in that went straight through would mean that the old
        // session had survived.
        Do("run 2", "tap Consent/Box", "tap wechat", "wait SocialSignInWindow");
    }

    [Fact]
    public void No_log_tells_an_address_and_a_deleted_account_leaves_nothing_of_its_owner_on_the_disk()
    {
        // Spreads the owner's data widely: a name at sign-in, then a purchase with a delivery
        // address, then a restart and another visit to the store. App and server are stopped
        // before the files are read, so nothing is still being written.
        Do("""
            board
            guides off
            tap wechat
            tap SocialSignInWindow/Card/Nickname
            key A Control
            type "陈小满"
            tap Accept
            signed-in
            include learner
            run 2
            tap PickCoinWidget
            run 2
            tap GiftAndRecharge/GiftAndInstrument
            run 1
            tap InstrumentAndCourse/buyButton
            run 1
            tap TestTill/Till/Pay
            wait NewPurchaseAfterPanel
            run 1
            include label
            tap addCity
            run 0.5
            tap save
            tap okButton
            wait "地址已提交"
            run 1
            stop
            start
            wait TopPanel
            run 2
            tap PickCoinWidget
            run 2
            stop
            server stop
            """);
        // Pieces of the name and the address that the steps above have entered, searched for
        // literally.
        string[] secrets = ["陈小满", "文三路1号", "13800138000", "xiaoman"];
        // Before the deletion the data may be stored, but not in a log.
        Assert.Equal([], FilesWith(secrets).Where(file => Path.GetExtension(file) is ".log" or ".jsonl"));
        // The counter-check: the search does find the texts somewhere. Without it the empty
        // results before and after could come from a search that finds nothing.
        Assert.NotEqual([], FilesWith(secrets));

        Do("""
            server start
            start
            include to-settings
            tap Bind/_btn
            run 0.5
            tap CancelationAccountButton
            run 0.5
            tap "确认注销"
            wait "账号已注销"
            tap _cancellationResult/Button
            wait LoginBoard
            run 3
            tap Consent/Box
            tap wechat
            wait SocialSignInWindow
            gone "陈小满"
            stop
            server stop
            """);
        // After the deletion no exception is made for any kind of file.
        Assert.Equal([], FilesWith(secrets));
    }

    /// <summary>
    /// Files below the parent of the data folder that contain at least one of the texts, so
    /// neighbouring folders are searched too. A file is read once and then asked for the texts in
    /// turn. The search runs when the result is enumerated, which the assertions do at once.
    /// </summary>
    static IEnumerable<string> FilesWith(string[] texts) =>
        Directory.GetFiles(Path.GetDirectoryName(UConfig.DataFolder)!, "*", SearchOption.AllDirectories)
            .Where(file => Array.Exists(texts, File.ReadAllText(file).Contains));

    /// <summary>
    /// The opacity of the platforms' icons in the order they are asked for. Require is used so that
    /// a missing icon is not mistaken for an unbound one.
    /// </summary>
    IEnumerable<float> IconAlphas(params string[] platforms) =>
        platforms.Select(platform => App.Stage.Root.Require<Image>($"Accounts/_icons/{platform}").Color.A);
}
