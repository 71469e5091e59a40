using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server;

/// <summary>Something that leads to an account: a phone number, a social account or a visitor's id.</summary>
sealed record Identity(string Platform, string Id)
{
    public const string Phone = "phone";
    public const string Visitor = "visitor";
    public const int MaxNicknameLength = 30;

    /// <summary>Letters and signs by name only: the fillers of Korean syllables, and the Braille cell without dots.</summary>
    static readonly int[] BlankLetters = [0x115F, 0x1160, 0x2800, 0x3164, 0xFFA0];

    public static readonly string[] SocialPlatforms = ["wechat", "qq", "facebook", "google", "apple", "huawei", "oppo"];

    /// <summary>The beginning of a nickname until its owner chooses one.</summary>
    public static readonly Phrase NewLearner = new("同学", "同學");

    /// <summary>
    /// The server's ids are random, so whoever has that of an account got it from here. One that was lost with a damaged data file
    /// is noted again.
    /// </summary>
    public static Identity Social(Call call, string platform, string id)
    {
        if (!SocialPlatforms.Contains(platform) || !Ids.IsId(id))
            throw Refusal.Forbidden("The platform doesn't know this account.");

        call.Sql.Run($"insert or ignore into social_accounts values ({platform}, {id})");
        return new Identity(platform, id);
    }

    public static bool IsNickname([NotNullWhen(true)] string? text)
    {
        if (text is null)
            return false;
        var letters = text.EnumerateRunes();
        return letters.Any(IsVisible) && letters.Count() <= MaxNicknameLength && !text.Any(char.IsControl);
    }

    public string? FindLearner(Sql sql) =>
        sql.First<string>($"select learner from identities where platform = {Platform} and id = {Id}");

    public void BindTo(Sql sql, string learner) => sql.Run($"insert into identities values ({Platform}, {Id}, {learner})");

    /// <summary>Makes the account, with the name and picture that the request brings, if any.</summary>
    public string CreateLearner(Call call)
    {
        var request = call.Request;
        var learner = Ids.New();
        var number = NewNumber(call.Sql);
        var wanted = request["nickname"];
        var nickname = IsNickname(wanted) ? wanted : $"{call.Say(NewLearner)} {number[^4..]}";

        // Other learners' apps load the picture, so it must be one of ours.
        var avatar = request["avatar"] is { } address && address.StartsWith(call.Link("/media/"))
            ? address[call.Backend.Origin.Length..]
            : ServedPictures.AddressOf(ServedPictures.Bird);
        call.Sql.Run(
            $"""
             insert into learners (id, vesk_id, nickname, avatar, region, sex, province, created)
             values ({learner}, {number}, {nickname}, {avatar}, {request.Region},
                 {request["sex"] ?? ""}, {request["province"] ?? ""}, {call.Now})
             """);
        BindTo(call.Sql, learner);
        call.Backend.Prepare(new Learner(call.Sql, learner, call.Now));
        return learner;
    }

    /// <summary>Has a nickname that nobody has chosen follow the region.</summary>
    public static void RewordNickname(Call call, string learner)
    {
        foreach (var word in NewLearner.Wordings)
        {
            call.Sql.Run(
                $"""
                 update learners set nickname = replace(nickname, {word}, {call.Say(NewLearner)})
                 where id = {learner} and nickname in ({word}, {word} || ' ' || substr(vesk_id, -4))
                 """);
        }
    }

    /// <summary>Whether something of it can be seen when it stands alone.</summary>
    static bool IsVisible(Rune letter) => !BlankLetters.Contains(letter.Value) && Rune.GetUnicodeCategory(letter) is not (
        UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark
        or UnicodeCategory.SpaceSeparator or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator);

    static string NewNumber(Sql sql)
    {
        var number = RandomNumberGenerator.GetInt32(20_000_000, 100_000_000).Text();
        return sql.Any($"select 1 from learners where vesk_id = {number}") ? NewNumber(sql) : number;
    }
}
