/*
 * Signs in by each kind of account the board offers in these cases and checks that the same
 * learner is found again after a restart or a sign-out. SignInAs and ProposedName both begin and
 * end on the login board with the terms accepted, so calls can follow one another. Ask sends a
 * typed request through the running app and waits for its reply. Other tests hold the board itself
 * to its rules: consent, countdown, area codes and keyboard.
 */
using System.Numerics;
using Vesk.App.Account;
using Vesk.App.Api;

namespace Vesk.Journeys;

/// <summary>Every way from an empty data folder to a session.</summary>
public sealed class SignInJourneys : Journey
{
    [Theory]
    [InlineData("sign-in-visitor", "visitor", false)]
    [InlineData("sign-in-phone", "phone", true)]
    [InlineData("sign-in-phone-taiwan", "phone", true)]
    [InlineData("sign-in-social", "wechat", true)]
    public void A_sign_in_outlasts_half_a_year_and_leaves_no_secret_readable(string script, string loginType, bool isBound)
    {
        Do($"include {script}");
        var first = App.WaitSignedIn();
        Do("stop", "date +200", "start");
        // Waits for either outcome, so a session that has run out fails at the next assertion and
        // not by a timeout.
        App.WaitUntil(() => UserManager.Instance?.IsSignedIn == true || App.Shows("LoginBoard"), "the sign-in");

        Assert.False(App.Shows("LoginBoard"));
        var again = App.WaitSignedIn();
        Assert.Equal(first.id, again.id);
        Assert.Equal(loginType, VeskPlatform.getLoginType());
        Assert.Equal(isBound, again.isVisitorBind());
        Assert.NotEmpty(again.levels);
        Assert.Equal(64, EncryptTool.k.Length);
        foreach (var file in Directory.GetFiles(UConfig.DataFolder, "*", SearchOption.AllDirectories))
        {
            // The app is still running and may hold these files open, so the reader has to allow
            // others to write.
            using var reader = new StreamReader(new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
            // Searches each file for the token, the key and the visitor id in plain text; an
            // encrypted or encoded copy wouldn't be noticed.
            Assert.DoesNotMatch($"{again.quorvaneToken}|{EncryptTool.k}|{DeviceIdentity.VisitorId}", reader.ReadToEnd());
        }
    }

    /// <summary>
    /// The last column lists the buttons from left to right, so their order counts as well as their
    /// choice. With region CN, for example, vesk_huawei must give "huawei qq wechat" and no visitor
    /// button.
    /// </summary>
    [Theory]
    [InlineData("CN", "vesk_desktop", "qq", "wechat qq visitor")]
    [InlineData("TW", "vesk_desktop", "facebook", "facebook google visitor")]
    [InlineData("HK", "vesk_google", "google", "facebook google visitor")]
    [InlineData("CN", "vesk_huawei", "huawei", "huawei qq wechat")]
    [InlineData("CN", "vesk_oppo", "oppo", "wechat qq oppo")]
    [InlineData("CN", "vesk_02_toutiaosousuo", "qq", "qq visitor")]
    public void An_account_of_the_region_or_store_is_found_again_after_signing_out(
        string region, string channel, string platform, string offered)
    {
        Do($"start --region {region} --channel {channel}", "board ukulele");
        // Sorted by position, because the order of the children needn't be the order on the
        // screen.
        var buttons = App.Wait("_thirdParties").Children.Where(button => button.Active).OrderBy(button => button.X);
        Assert.Equal(offered, string.Join(' ', buttons.Select(button => button.Name)));

        // Control+A selects the proposed name, so typing replaces it. The blank, "&" and "+" have
        // a meaning of their own in URLs and forms and would come back changed if they were sent
        // without escaping.
        Do($"tap {platform}", "tap Nickname", "key A Control", "type \"Al & Bo+\"", "tap Accept");
        var first = App.WaitSignedIn();
        Assert.Equal("Al & Bo+", first.NickName);
        Assert.Equal(platform, VeskPlatform.getLoginType());

        App.Act(UserManager.Instance!.LogOutReset);
        // Without the sign-out the new start would sign in by the stored token and never reach the
        // board. No name is typed this time.
        Do("stop", $"start --region {region} --channel {channel}", "tap Consent/Box", $"tap {platform}", "tap Accept");
        Assert.Equal(first.id, App.WaitSignedIn().id);
    }

    [Fact]
    public void A_social_account_is_found_by_its_first_name_and_then_by_the_one_that_its_learner_bears_now()
    {
        Do("board", "guides off");
        // The brother was first Momo and is now 大宝; the sister was first 妈妈 and is now momo.
        // "momo" therefore fits both, and must open the brother's account: a first name goes
        // before a present one, and case doesn't count. "大宝" is nobody's first name and finds him
        // by his present one.
        var brother = SignInAs("Momo", rename: "大宝");
        var sister = SignInAs("妈妈", rename: "momo");
        Assert.Equal(brother, SignInAs("momo"));
        Assert.Equal("大宝", ProposedName());
        Assert.Equal(brother, SignInAs("大宝"));
        Assert.Equal("大宝", ProposedName());

        // The present name would open the brother's account.
        Assert.Equal(sister, SignInAs("妈妈"));
        Assert.Equal("妈妈", ProposedName());
    }

    [Fact]
    public void A_newcomer_chooses_an_instrument_also_where_somebody_else_has_had_one()
    {
        // The first learner picks the keyboard and signs out. The visitor who follows on the same
        // device must be asked again and picks the ukulele.
        Do("board keyboard", "guides off", "tap qq", "tap Accept", "signed-in",
            "include to-settings", "tap LogOut", "wait LoginBoard", "run 1");
        App.AcceptTerms();
        Do("guides on", "tap visitor", "tap _ukulele", "wait StudyMapPanel");
        Assert.Equal(Instrument.Ukulele, GlobalData.CurrentInstrument);
        Assert.True(UserManager.Instance!.IsSignedIn);

        App.Act(UserManager.Instance!.LogOutReset);
        App.AcceptTerms();
        // The first learner comes back straight to TopPanel, with the keyboard and not the ukulele
        // used last on this device.
        Do("tap qq", "tap Accept", "wait TopPanel");
        Assert.Equal(Instrument.Keyboard, GlobalData.CurrentInstrument);
    }

    [Fact]
    public void A_board_that_offers_an_apple_account_signs_in_with_it()
    {
        App.ReachLoginBoard();
        // Lays the board out again with apple added to the platforms, as the test doesn't rely on
        // a region or store that offers it.
        App.Act(() => LoginPanel.GetInstance()!.loginBoard.refreshLayout([.. AppConst.LoginPlatforms, VeskPlatform.apple]));
        Do("tap _thirdParties/apple", "tap Accept");
        Assert.True(App.WaitSignedIn().hasApple);
    }

    [Fact]
    public void The_key_of_a_sign_in_unscrambles_the_first_song()
    {
        App.SignIn();
        // Each reply gives the id for the next request: the first course, its first practice
        // lesson, that lesson's details and finally the file of its tablature.
        var firstCourse = Ask(new Http_Levels()).levels[0].courses[0].courseId;
        var song = Ask(new Http_listOneWithUnlock { courseId = firstCourse }).lessons
            .First(lesson => lesson.lessonType == "practice");
        var details = Ask(
            new Http_listOneLessonByLessonInfo<Json_PracticeLessonDetails> { lessonId = song._id, lessonType = "practice" });
        // Goes through GetAudioDataBytes and not the default TransferData, because the contents
        // are wanted as bytes.
        var score = Ask(
            new Http_downloadEncoded { staticFileId = details.tablature._id }, ServerInterface.Instance.GetAudioDataBytes);

        // The score must be unreadable as it arrives and show its "<measure" tags afterwards.
        // Decrypt works in place: its result isn't used, and the same array is searched again.
        Assert.False(score.contents.AsSpan().IndexOf("<measure"u8) >= 0);
        EncryptTool.Decrypt(score.contents);
        Assert.True(score.contents.AsSpan().IndexOf("<measure"u8) >= 0);
    }

    [Fact]
    public void Nothing_is_sent_without_the_terms_or_for_a_short_number()
    {
        // The board is reached with the terms accepted, so this tap on the box takes the consent
        // back. The number typed has ten digits, one too few, and mustn't set off a message.
        Do("""
            board
            tap Consent/Box
            tap visitor
            see "请先阅读并同意"
            tap "知道了"
            tap input_phoneNum
            type "1380013800"
            tap GetCode
            run 2
            """);

        Assert.Equal("", VeskPlatform.getLoginType());
        Assert.Null(App.Server.Backstage.LastSms());

        // The added 0 makes eleven digits. After 59.5 of 60 seconds the half second left is shown
        // rounded up as 1, and the button must be back within another 0.6.
        Do("tap input_phoneNum", "key End", "type \"0\"", "tap GetCode", "run 59.5");
        Assert.Equal("1 秒后重新获取", App.TextOf("Countdown"));
        Do("wait GetCode 0.6");

        // Another number doesn't wait for it.
        Do("tap GetCode", "tap input_phoneNum", "key Backspace", "type \"1\"", "wait GetCode 0.1");
        // With the first number restored its countdown must be back too: the wait belongs to the
        // number, not to the button.
        Do("key Backspace", "type \"0\"", "wait Countdown 0.1");
    }

    [Fact]
    public void The_keyboard_leads_through_boxes_and_the_phone_form()
    {
        // Escape opens the question about quitting and closes it again, and Enter accepts. Tab
        // then reaches the phone field, which must cope with "+86", a blank and hyphens. The code
        // 000000 is tried first, so a refused code mustn't keep the right one from being entered
        // afterwards.
        Do("""
            start
            tap _guitar
            wait AppStartPushPanel
            run 1
            key Escape
            see "要退出"
            run 0.5
            key Escape
            gone MessageBox
            tap "隐私政策"
            key Escape
            gone "只保存在本机"
            run 0.5
            key Enter
            gone AppStartPushPanel
            wait visitor
            run 1
            tap Consent/Box
            tap visitor
            key Enter
            gone TermsHint
            tap Consent/Box
            run 0.5
            key Tab
            type "+86 138-0013-8000"
            key Enter
            run 0.5
            type "000000"
            key Enter
            run 1
            type-code
            key Enter
            signed-in
            """);
        Assert.Equal(VeskPlatform.phone, VeskPlatform.getLoginType());
    }

    /// <summary>
    /// Each number has the form of the other place: 0912345678 is Taiwanese but sent with +852,
    /// 91234567 is from Hong Kong but sent with +886. The word also follows the region, 國碼 in TW
    /// and 區號 in HK.
    /// </summary>
    [Theory]
    [InlineData("TW", "+852", "0912345678", "+852 沒有這樣的號碼，請檢查國碼")]
    [InlineData("HK", "+886", "91234567", "+886 沒有這樣的號碼，請檢查區號")]
    public void A_number_that_another_area_code_needs_gets_no_message_but_a_word(
        string region, string code, string number, string word)
    {
        Do($"start --region {region}", "board", "tap AreaCode", $"tap \"{code}\"",
            "tap twInput_phoneNum", $"type \"{number}\"", "tap GetCode");
        // GetCode must still be offered: a refused number starts no countdown.
        Do($"wait \"{word}\"", "wait GetCode");
        Assert.Null(App.Server.Backstage.LastSms());
    }

    [Fact]
    public void The_list_of_area_codes_comes_to_rest_at_both_ends()
    {
        Do("start --region HK", "board", "see \"+852\"", "tap AreaCode");
        // The row objects are fetched once and kept; later their order and position are read anew,
        // so the checks hold for rows that have moved or been given another entry.
        var rows = App.Wait("dropContr").GetAllBelow<DropItem>().Where(row => row.Node.Active).ToList();
        var top = rows[0].Node.Y;

        // Eight pulls of 360 add up to 2880 in one direction. The list must stop at its end,
        // however much pulling is left over.
        for (var pull = 0; pull < 8; pull++)
            App.Drag(new Vector2(1000, 880), new Vector2(1000, 520), 0.5);
        // Y grows upwards, so the lowest value belongs to the bottom row, which must bear the last
        // entry of the list.
        var last = rows.MinBy(row => row.Node.Y)!;
        Assert.Equal(StrRes.GetAreaCodes().Count - 1, last.order);
        Assert.Equal(-342.75f, MathF.Round(last.Node.Y, 2));

        for (var pull = 0; pull < 8; pull++)
            App.Drag(new Vector2(1000, 520), new Vector2(1000, 880), 0.5);
        // Back at the top the fifteen rows must show entries 0 to 14 in order, with the first at
        // the height it had before the pulling.
        Assert.Equal(Enumerable.Range(0, 15), rows.OrderByDescending(row => row.Node.Y).Select(row => row.order));
        Assert.Equal(top, rows.Max(row => row.Node.Y), 2);

        // The chosen code must also outlast a restart.
        Do("tap \"+853\"", "stop", "start --region HK");
        Assert.Equal("+853", App.TextOf("AreaCode/_code"));
    }

    [Fact]
    public void The_visitor_prompt_shows_after_a_moment_and_closes()
    {
        Do("sign-in keyboard", "run 1");
        App.Act(() => MessageBox.Instance.Hide());
        Do("open VisitorModePointOutPanel");
        // The close button isn't there at once; it has to appear within the next 0.3 seconds.
        Assert.False(App.Shows("VisitorModePointOutPanel/close"));

        Do("run 0.3", "see \"你现在是游客\"");
        Assert.Equal("#2D2A29CC", App.Wait("VisitorModePointOutPanel").Require<Image>().Color.ToString());
        Do("tap VisitorModePointOutPanel/close", "gone VisitorModePointOutPanel");
    }

    /// <summary>Signs in by WeChat, out again, and gives the learner's id.</summary>
    string SignInAs(string name, string? rename = null)
    {
        // Expects the login board with the terms accepted. Control+A makes the typed name replace
        // the proposed one.
        Do("tap wechat", "tap Nickname", "key A Control", $"type \"{name}\"",
            "tap Accept", "signed-in", "wait TopPanel", "run 2");
        if (rename is not null)
        {
            Do("tap UserName", "wait ProfilePanel", "run 1");
            Do("tap _ChangeNameButton", "run 0.5", $"type \"{rename}\"", "key Enter", "run 1");
        }
        // Read before the sign-out, while there is still a profile to read it from.
        var learner = UserManager.Instance!.me!.id;
        App.Act(UserManager.Instance.LogOutReset);
        Do("wait LoginBoard", "run 1");
        App.AcceptTerms();
        return learner;
    }

    /// <summary>
    /// Opens the WeChat form just to read the name in it and leaves by Escape, so nobody is signed
    /// in.
    /// </summary>
    string ProposedName()
    {
        Do("tap wechat", "run 0.5");
        var name = App.Wait("Nickname").Require<InputField>().Text;
        Do("key Escape", "run 0.5");
        return name;
    }

    /// <summary>
    /// The handler stores the reply, and null means that it hasn't come yet. A request that is
    /// never answered ends in the wait, which names its URL. Pass send where a request needs
    /// another method than TransferData.
    /// </summary>
    S Ask<S>(HttpOperate<S> request, Action<HttpOperate<S>>? send = null) where S : class, new()
    {
        S? reply = null;
        request.SetRecieveHandle(data => reply = data);
        App.Act(() => (send ?? ServerInterface.Instance.TransferData)(request));
        App.WaitUntil(() => reply is not null, request.URL);
        return reply!;
    }
}
