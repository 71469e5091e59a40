namespace Vesk.Server;

/// <summary>Every price and reward, with the quests, codes and mails that carry them.</summary>
/// <param name="Week">What signing in pays, from Monday to Sunday.</param>
public sealed record Rewards(
    int LessonBiscuits,
    int CourseBiscuits,
    int SharePickCoins,
    InvitationTerms Invitations,
    IReadOnlyList<Reward> Week,
    IReadOnlyList<QuestTemplate> Quests,
    IReadOnlyList<Coupon> Coupons,
    IReadOnlyList<Mail> Mails,
    Shop Shop,
    Place Place)
{
    internal static Rewards Read(Entry? file) => file is null
        ? new Rewards(0, 0, 0, InvitationTerms.None, [], [], [], [], Shop.Empty, new Place("rewards.json", 1))
        : new Rewards(
            file.Integer("lessonBiscuits"),
            file.Integer("courseBiscuits"),
            file.Integer("sharePickCoins"),
            file.Required("invitations") is { } terms ? InvitationTerms.Read(terms) : InvitationTerms.None,
            file.List("week").ConvertAll(Reward.Read),
            file.List("quests").ConvertAll(QuestTemplate.Read),
            file.List("coupons").ConvertAll(Coupon.Read),
            file.List("mails").ConvertAll(Mail.Read),
            Shop.Read(file),
            file.Place);
}

/// <summary>What invitations bring.</summary>
/// <param name="FriendPickCoins">For the friend who enters the code.</param>
/// <param name="Cash">In yuan, for whoever invited that friend. It is only shown, never paid.</param>
/// <param name="CampaignTarget">How many friends the musicality course takes.</param>
public sealed record InvitationTerms(int FriendPickCoins, int Cash, int LeastCashOut, int CampaignTarget)
{
    internal static readonly InvitationTerms None = new(0, 0, 0, 0);

    internal static InvitationTerms Read(Entry entry) => new(
        entry.Integer("friendPickCoins"),
        entry.Integer("cash"),
        entry.Integer("leastCashOut"),
        entry.Integer("campaignTarget"));
}

public sealed record Reward(int Amount, string Currency)
{
    public const string PickCoin = "pickCoin";
    public const string Biscuit = "biscuit";

    internal static Reward Read(Entry entry) => new(entry.Integer("reward"), entry.OneOf("currency", [PickCoin, Biscuit]));
}

public sealed record QuestTemplate(
    string Key, string Category, int Target, float MinScore, Reward Reward, Phrase Title, Phrase Description)
{
    public const string Minutes = "activeTimePerDay";
    public const string Cells = "musicCellIncrementPerDay";
    public const string Songs = "finishPracticesWithRequirement";
    public const string Shares = "initOneShareActivity";

    public static readonly string[] Categories = [Minutes, Cells, Songs, Shares];

    internal static QuestTemplate Read(Entry entry) => new(
        entry.Text("key"),
        entry.OneOf("category", Categories),
        entry.Integer("target"),
        entry["minScore"]?.Number() ?? 0,
        Reward.Read(entry),
        entry.Phrase("title"),
        entry.Phrase("description"));
}

/// <summary>A code that pays pick coins or lowers the price of a course. A learner can use it once.</summary>
/// <param name="IsOneTime">Whether only the first learner can.</param>
public sealed record Coupon(string Code, string Type, int Amount, bool IsOneTime, DateOnly? Expires, Phrase Description)
{
    public const string Gift = "gift";
    public const string Discount = "discountGuitarAndUkuleleCoursePackage";

    internal static Coupon Read(Entry entry) => new(
        entry.Text("code"),
        entry.OneOf("type", [Gift, Discount]),
        entry.Integer("amount"),
        entry.Flag("isOneTime"),
        entry["expires"]?.Date(),
        entry.Phrase("description"));
}

/// <summary>A letter that every learner finds in the mail box.</summary>
public sealed record Mail(
    string Id, string Category, Phrase Title, Phrase Text, string? Picture, string TextToCopy, Reward? Reward)
{
    public const string ToShow = "toPlayWorldWithVeskShow";
    public const string ToInvitation = "toProfileWithInvitationForGift";

    /// <summary>These have a list of their own, and a picture in place of a sender.</summary>
    public const string Event = "event";

    public static readonly string[] Categories =
        ["plainText", "plainTextWithTextToCopy", ToShow, ToInvitation, Event];

    public string Type => Reward is null ? "normal" : "reward";

    internal static Mail Read(Entry entry) => new(
        Ids.Of($"mail/{entry.Text("key")}"),
        entry.OneOf("category", Categories),
        entry.Phrase("title"),
        entry.Phrase("text"),
        entry["picture"]?.OneOf([.. ServedPictures.Avatars, .. ServedPictures.Covers]),
        entry["textToCopy"]?.Text() ?? "",
        entry["reward"] is null ? null : Reward.Read(entry));
}
