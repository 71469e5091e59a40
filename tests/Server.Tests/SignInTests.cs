/*
 * Checks how learners are recognised: by installation, phone number or social account, and what
 * ends or removes that recognition. The tests play both sides, since the server keeps the text
 * messages and social accounts it hands out under "standIn", where the test reads them back. A
 * phone sign-in takes three steps in order: request a code, read it from the last message, send it
 * back with the number. Number, RequestCode and LastCode carry these steps for the tests.
 */
using System.Text.RegularExpressions;

namespace Vesk.Server.Tests;

public class SignInTests : ServerTest
{
    const string Phone = "13800138000";

    [Fact]
    public void Signing_in_elsewhere_ends_only_the_sessions_of_other_installations()
    {
        // App is signed in already. A second sign-in by the same installation must leave the first
        // token valid, so that token is put back and used.
        var firstToken = App.Token;
        App.SignIn().Token = firstToken;
        Assert.Equal(App.UserId, App.Profile().Text("_id"));

        // The same visitor id with a new device id is the same learner on another installation,
        // whose sign-in ends App's session.
        var elsewhere = Install(App.VisitorId);
        elsewhere.Region = "TW";
        elsewhere.SignIn();

        Assert.Equal("TW", elsewhere.Profile().Text("country"));
        Assert.Equal(App.UserId, elsewhere.UserId);
        var answer = App.TryGet("map/list");
        Assert.Equal(401, answer.Status);
        Assert.Equal(ErrorCodes.SessionEnded, answer.Code);
        // The timestamp is in the server's local time, not in UTC, where it would read 02:00.
        Assert.Equal("2027-03-03 10:00", answer.Envelope.Text("payload.timestamp"));
    }

    /// <summary>
    /// Without a chosen name, signing in again under "TW" gives a default name in traditional
    /// characters with four digits. A chosen name stays as typed, even in simplified characters.
    /// </summary>
    [Theory]
    [InlineData(null, "^同學 [0-9]{4}$")]
    [InlineData("同学会 2027", "^同学会 2027$")]
    public void A_nickname_follows_the_region_until_its_owner_has_chosen_one(string? chosen, string expected)
    {
        if (chosen is not null)
            App.Post("user/updateNicknameById", new { nickname = chosen });

        App.Region = "TW";

        Assert.Matches(expected, App.SignIn().Profile().Text("nickname"));
    }

    /// <summary>
    /// The last column is true where the number is refused. The form depends on the area code:
    /// 0912345678 passes under +886 but not under +86 or +852. A number may repeat its own area
    /// code, so 8860912345678 passes under +886, while 886912345678 fails under +852.
    /// </summary>
    [Theory]
    [InlineData("+86", "13800138000", false)]
    [InlineData("+86", "23800138000", true)]
    [InlineData("+86", "1380013800", true)]
    [InlineData("+886", "0912345678", false)]
    [InlineData("+886", "91234x678", true)]
    [InlineData("+886", "13800138000", true)]
    [InlineData("+86", "0912345678", true)]
    [InlineData("+852", "91234567", false)]
    [InlineData("+852", "0912345678", true)]
    [InlineData("+853", "66123456", false)]
    [InlineData("+853", "91234567", true)]
    [InlineData("+65", "0912345678", false)]
    [InlineData("+886", "8860912345678", false)]
    [InlineData("+852", "886912345678", true)]
    public void Phone_numbers_are_checked(string areaCode, string phone, bool isIncorrect) =>
        Assert.Equal(isIncorrect, App.Post("user/createPhoneUser", new { areaCode, phone }).Bool("incorrectPhoneNumber"));

    [Fact]
    public void A_code_works_once_and_goes_to_the_device_that_first_used_the_number()
    {
        // The clock doesn't move here, so the second request comes too soon. A code that has been
        // used answers as expired, not as wrong.
        var code = RequestCode(App);
        Assert.Equal(ErrorCodes.TooOften, App.TryPost("user/createPhoneUser", Number()).Code);
        Assert.Equal(200, App.TryPost("user/checkSMSCode", Number(code)).Status);
        Assert.Equal(ErrorCodes.SmsCodeExpired, App.TryPost("user/checkSMSCode", Number(code)).Code);

        // The clock was ahead by a day, and has been put back.
        Server.AdvanceClock(-Day);
        // The stranger has a new visitor id and a new device id. Its request brings it no message,
        // because App's device used the number first.
        var stranger = Install();
        stranger.Post("user/createPhoneUser", Number());
        Assert.Empty(stranger.Get("standIn/listSmsMessages").List("messages"));
    }

    [Fact]
    public void A_phone_number_is_the_same_with_and_without_its_0_and_with_its_area_code()
    {
        string SignInBy(string phone)
        {
            // Two minutes let the next code be requested without the TooOften answer that an
            // immediate repeat gets.
            Server.AdvanceClock(TimeSpan.FromMinutes(2));
            App.Post("user/createPhoneUser", new { areaCode = "+886", phone });
            return App.Use(App.Post("user/checkSMSCode", new { areaCode = "+886", phone, smsCode = LastCode(App) })).UserId;
        }

        // All three spellings must lead to one user id: with the 0, without it, and with 886 in
        // its place.
        var first = SignInBy("0912345678");
        Assert.Equal(first, SignInBy("912345678"));
        Assert.Equal(first, SignInBy("886912345678"));
    }

    /// <summary>
    /// Four wrong tries and four minutes leave the code usable. The fifth wrong try still answers
    /// "wrong", but after it even the right code has expired; six minutes do the same without a
    /// wrong try.
    /// </summary>
    [Theory]
    [InlineData(4, 4, null)]
    [InlineData(5, 0, ErrorCodes.SmsCodeExpired)]
    [InlineData(0, 6, ErrorCodes.SmsCodeExpired)]
    public void A_code_allows_five_tries_within_five_minutes(int wrongTries, int minutes, string? error)
    {
        var code = RequestCode(App);
        for (var i = 0; i < wrongTries; i++)
            Assert.Equal(ErrorCodes.SmsCodeWrong, App.TryPost("user/checkSMSCode", Number("wrong")).Code);

        Server.AdvanceClock(TimeSpan.FromMinutes(minutes));
        Assert.Equal(error, App.TryPost("user/checkSMSCode", Number(code)).Code);
    }

    [Fact]
    public void A_bound_phone_leads_to_the_visitors_account()
    {
        Assert.Empty(App.Post("user/bind/smsCode", Number()).AsObject());
        App.Post("user/bind", Number(LastCode(App)));
        Assert.True(App.Profile().Bool("hasPhone"));

        Server.AdvanceClock(TimeSpan.FromMinutes(2));
        // The second client shares App's device, because codes for this number go to the device
        // that first used it. Its visitor id is new, so the phone number alone leads to App's
        // account.
        var second = Install(device: App.Device);
        Assert.Equal(App.UserId, second.Use(second.Post("user/checkSMSCode", Number(RequestCode(second)))).UserId);
    }

    [Fact]
    public void A_social_account_has_a_random_id_and_belongs_to_one_learner()
    {
        var app = Install();
        // An id that the server didn't hand out is refused, so the test has one made first.
        Assert.Equal(ErrorCodes.Forbidden, app.TryGet("user/login/qq", new { openid = "13800138000" }).Code);

        var minted = app.Post("standIn/createSocialAccount", new { platform = "qq", nickname = "A&B=1+1" });
        var openid = minted.Text("platformId");
        app.Use(app.Get("user/login/qq", new { openid, nickname = "A&B=1+1", avatar = minted.Text("avatar") }));
        // The second login brings another nickname, yet the profile must keep the first one.
        app.Use(app.Get("user/login/qq", new { openid, nickname = "later" }));

        var profile = app.Profile();
        Assert.Equal("A&B=1+1", profile.Text("nickname"));
        Assert.Equal(minted.Text("avatar"), profile.Text("avatar"));
        Assert.True(profile.Bool("hasQQ"));
        Assert.Equal(ErrorCodes.IdentityTaken, App.TryPost("user/bind", new { platform = "qq", platformId = openid }).Code);
    }

    [Theory]
    [InlineData("wechat", "androidWechat", "hasWechat")]
    [InlineData("wechat", "wechat", "hasWechat")]
    [InlineData("facebook", "facebook", "hasFacebook")]
    [InlineData("google", "google", "hasGoogle")]
    [InlineData("apple", "apple", "hasApple")]
    [InlineData("huawei", "huawei", null)]
    [InlineData("oppo", "oppo", null)]
    public void A_bound_social_account_leads_to_the_visitors_account(string platform, string login, string? flag)
    {
        var platformId = App.Post("standIn/createSocialAccount", new { platform }).Text("platformId");
        App.Post("user/bind", new { platform, platformId });
        var other = Install();

        // The id is sent under two names, so that one call serves each login path in the rows.
        // Note that "wechat" is bound once and reached by two paths.
        other.Use(other.Get($"user/login/{login}", new { openid = platformId, wechatUnionId = platformId, token = "theirs" }));

        Assert.Equal(App.UserId, other.UserId);
        // Rows with no flag check the user id alone.
        Assert.True(flag is null || other.Profile().Bool(flag));
    }

    [Fact]
    public void No_secret_stands_in_the_data_file()
    {
        Server.Stop();
        var stored = File.ReadAllText(Path.Combine(Server.DataFolder, "vesk.db"));

        // Finding the user id proves that the search works on this file; otherwise the absences
        // below could hold just because nothing was readable.
        Assert.Contains(App.UserId, stored, StringComparison.Ordinal);
        Assert.DoesNotContain(App.Token!, stored, StringComparison.Ordinal);
        Assert.DoesNotContain(App.VisitorId, stored, StringComparison.Ordinal);
        foreach (var name in new[] { "vesk.db", "keys.json", Provisioning.FileName })
        {
            const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            // Windows is tested first, since GetUnixFileMode throws there.
            Assert.True(OperatingSystem.IsWindows() || File.GetUnixFileMode(Path.Combine(Server.DataFolder, name)) == OwnerOnly);
        }
    }

    [Fact]
    public void A_deleted_account_takes_its_numbers_along_but_none_of_anybody_else()
    {
        // Three cases: Phone is bound to App, Tried was given by App but never confirmed, and
        // Others belongs to a second learner on the same device.
        const string Tried = "13900139000", Others = "13700137000";
        App.Post("user/createPhoneUser", new { areaCode = "+86", phone = Tried });
        App.Post("user/bind/smsCode", Number());
        App.Post("user/bind", Number(LastCode(App)));
        var other = Install(device: App.Device);
        other.Post("user/createPhoneUser", new { areaCode = "+86", phone = Others });
        other.Use(other.Post("user/checkSMSCode", new { areaCode = "+86", phone = Others, smsCode = LastCode(other) }));

        App.Post("user/applyForDeletion");
        Server.Stop();

        // Keeps the numbers that occur in some file directly in the data folder. Others must
        // remain, which shows both that the search finds numbers and that the deletion didn't go
        // too far.
        Assert.Equal([Others], new[] { Phone, Tried, Others }.Where(number => Directory.GetFiles(Server.DataFolder)
            .Any(file => File.ReadAllText(file).Contains(number, StringComparison.Ordinal))));
    }

    /// <summary>
    /// One body serves requesting, checking and binding; smsCode stays null while a code is being
    /// requested.
    /// </summary>
    static object Number(string? smsCode = null) => new { areaCode = "+86", phone = Phone, smsCode, platform = "phone" };

    static string RequestCode(TestClient app)
    {
        app.Post("user/createPhoneUser", Number());
        return LastCode(app);
    }

    /// <summary>
    /// Relies on the newest message standing last, and takes the first six digits in a row from its
    /// text. With no such digits the result is an empty string.
    /// </summary>
    static string LastCode(TestClient app) =>
        Regex.Match(app.Get("standIn/listSmsMessages").List("messages")[^1].Text("text"), @"\d{6}").Value;
}
