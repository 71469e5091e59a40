namespace Vesk.Server;

/// <summary>The pictures of the kit that replies link to. The content build draws them into the media folder.</summary>
public static class ServedPictures
{
    public const string Folder = "pictures";

    internal const string Bird = "avatar-bird";

    internal const string Listener = "learner-listen";

    static readonly string[] OnPages =
        ["logo", "learner-guitar", "learner-ukulele", "teacher-cheer", "campaign-lamp", "listener-desk", "test-till", Listener];

    internal static readonly string[] Avatars = ["avatar-girl", "avatar-boy", Bird];
    internal static readonly string[] Covers = [.. Enumerable.Range(1, 12).Select(number => $"cover-{number}")];

    /// <summary>What stands for a lesson that has no tune.</summary>
    static readonly Dictionary<string, string> OwnCovers = new()
    {
        [World.Guitar] = "cover-2",
        [World.Ukulele] = "cover-12",
        [World.Keyboard] = "cover-4",
        [World.Musicality] = "cover-11",
    };

    /// <summary>Taken from the kit as they are; the covers of tunes, the stages of shows and the promotions are drawn.</summary>
    public static IEnumerable<string> Of(Worlds worlds) =>
        OnPages.Concat(Avatars).Concat(Covers)
            .Concat(worlds.All.Where(world => world.SongBook.Shows.Count > 0).Select(world => PlayerOf(world.Instrument)))
            .Concat(worlds.Rewards.Shop.Gifts.Select(gift => gift.Picture)).Distinct();

    /// <summary>The two pictures of an instrument's promotion, in one of the two scripts.</summary>
    public static string PromotionOf(string instrument, bool isAfterPurchase, string region) =>
        $"promotion-{instrument.ToLowerInvariant()}-{(isAfterPurchase ? "after" : "before")}-{(region == "CN" ? "cn" : "tw")}";

    /// <summary>The stage on which the player of a show appears.</summary>
    public static string StageOf(Show show) => $"show-stage-{show.Backdrop}";

    internal static string PlayerOf(string instrument) => $"learner-{instrument.ToLowerInvariant()}";

    /// <summary>The address of the tune's cover, or of the instrument's for a lesson without a tune.</summary>
    internal static string CoverOf(Lesson? lesson) =>
        AddressOf(lesson is SongLesson { Song.Cover: { } cover } ? cover.Name : OwnCovers[lesson?.Instrument ?? World.Guitar]);

    internal static string AddressOf(string picture) => $"/media/{Folder}/{picture}.png";

    /// <summary>The address of one of the pictures; always the same for an id.</summary>
    internal static string Pick(string[] pictures, string id) =>
        AddressOf(pictures[Convert.ToInt32(id[^4..], 16) % pictures.Length]);
}
