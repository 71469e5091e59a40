namespace Vesk.Server;

/// <summary>What the store sells for yuan, and what the exchange gives for biscuits.</summary>
/// <param name="PackageDiscount">What a course and an instrument, or a course and musicality, cost less together.</param>
/// <param name="Cards">The lower tier first.</param>
/// <param name="Freight">What sending the gifts of one order costs.</param>
public sealed record Shop(
    IReadOnlyList<CourseProduct> Courses,
    IReadOnlyList<InstrumentProduct> Instruments,
    int PackageDiscount,
    IReadOnlyList<CoinPack> CoinPacks,
    IReadOnlyList<MonthlyCard> Cards,
    IReadOnlyList<Gift> Gifts,
    int Freight,
    IReadOnlyList<TuitionOffer> TuitionOffers,
    IReadOnlyList<Promotion> Promotions)
{
    public static readonly Shop Empty = new([], [], 0, [], [], [], 0, [], []);

    public IEnumerable<Product> Products =>
    [
        .. Courses.Select(each => each.Product), .. Instruments.Select(each => each.Product),
        .. CoinPacks.Select(each => each.Product), .. Cards.Select(each => each.Product),
    ];

    internal static Shop Read(Entry file) => new(
        file.List("courses").ConvertAll(CourseProduct.Read),
        file.List("instruments").ConvertAll(InstrumentProduct.Read),
        file.Integer("packageDiscount"),
        file.List("coinPacks").ConvertAll(entry => new CoinPack(Product.Read(entry), entry.Integer("firstTimeExtra"))),
        file.List("monthlyCards").ConvertAll(entry => new MonthlyCard(Product.Read(entry), entry.Integer("signInExtra"))),
        file.List("gifts").ConvertAll(Gift.Read),
        file.Integer("freight"),
        file.List("tuitionOffers").ConvertAll(TuitionOffer.Read),
        file.List("promotions").ConvertAll(Promotion.Read));
}

/// <summary>What everything on sale has: a price in yuan, and the pick coins and avatar frame that come with it.</summary>
public sealed record Product(
    string Key, Phrase Name, Phrase Description, int Price, int OriginPrice, int PickCoins, AvatarFrame Frame, Place Place)
{
    public string Id => Ids.Of($"product/{Key}");

    internal static Product Read(Entry entry) => new(
        entry.Text("key"),
        entry.Phrase("name"),
        entry["description"]?.Phrase() ?? Phrase.Empty,
        entry.Integer("price"),
        entry.Integer(entry["originPrice"] is null ? "price" : "originPrice"),
        entry.Integer("reward"),
        entry["frame"] is { } frame ? new AvatarFrame(frame.Integer("order"), frame.Phrase("name")) : AvatarFrame.Plain,
        entry.Place);
}

/// <param name="Order">Its place among the app's frames. The boards of practice take the first two for plain.</param>
public sealed record AvatarFrame(int Order, Phrase Name)
{
    public static readonly AvatarFrame Plain = new(0, Phrase.Empty);
}

/// <summary>Some grades of any instrument; without grades, the musicality course.</summary>
public sealed record CourseProduct(Product Product, IReadOnlyList<string> Degrees)
{
    internal static CourseProduct Read(Entry entry) => new(
        Product.Read(entry), entry.OptionalList("degrees").ConvertAll(degree => degree.OneOf(Grade.Primary, Grade.Intermediate)));
}

/// <summary>An instrument to be shipped. Brand and model together name its pictures in the app.</summary>
/// <param name="Extras">What comes in the box with it.</param>
/// <param name="Challenge">Null where songs can't be filmed.</param>
public sealed record InstrumentProduct(
    Product Product, string Instrument, string Brand, string Model, Phrase Extras, Challenge? Challenge)
{
    internal static InstrumentProduct Read(Entry entry) => new(
        Product.Read(entry),
        entry.OneOf("instrument", [World.Guitar, World.Ukulele, World.Keyboard]),
        entry.Text("brand"),
        entry.Text("model"),
        entry.Phrase("extras"),
        entry["challenge"] is { } challenge ? Challenge.Read(challenge) : null);
}

/// <summary>The films that a learner shares to win the price of an instrument back. Nothing is ever paid.</summary>
/// <param name="Seconds">The least length of each film.</param>
/// <param name="Likes">What each film needs.</param>
public sealed record Challenge(int FinishWithinDays, int Videos, int Seconds, int Likes)
{
    internal static Challenge Read(Entry entry) =>
        new(entry.Integer("finishWithinDays"), entry.Integer("videos"), entry.Integer("seconds"), entry.Integer("likes"));
}

/// <summary>What it takes to win the price of a course back. Nothing is ever paid.</summary>
/// <param name="Degrees">Empty for the musicality course.</param>
public sealed record TuitionOffer(
    string Instrument, IReadOnlyList<string> Degrees, int FinishWithinDays, int PracticeHours, int ShareDays, Place Place)
{
    internal static TuitionOffer Read(Entry entry) => new(
        entry.OneOf("instrument", [World.Guitar, World.Ukulele, World.Keyboard, World.Musicality]),
        entry.List("degrees").ConvertAll(degree => degree.OneOf(Grade.Primary, Grade.Intermediate)),
        entry.Integer("finishWithinDays"),
        entry.Integer("practiceHours"),
        entry.Integer("shareDays"),
        entry.Place);
}

/// <summary>What the store says in a picture, from Monday to Sunday of each week.</summary>
/// <param name="Picture">Who stands on it.</param>
/// <param name="After">For those who have bought a course.</param>
public sealed record Promotion(string Instrument, string Picture, Placard Before, Placard After)
{
    internal static Promotion Read(Entry entry) => new(
        entry.OneOf("instrument", [World.Guitar, World.Ukulele, World.Keyboard, World.Musicality]),
        entry.Text("picture"),
        entry.Required("before") is { } before ? Placard.Read(before) : Placard.Empty,
        entry.Required("after") is { } after ? Placard.Read(after) : Placard.Empty);
}

public sealed record Placard(Phrase Title, Phrase Text, IReadOnlyList<Phrase> Points)
{
    internal static readonly Placard Empty = new(Phrase.Empty, Phrase.Empty, []);

    internal static Placard Read(Entry entry) =>
        new(entry.Phrase("title"), entry.Phrase("text"), entry.List("points").ConvertAll(point => point.Phrase()));
}

public sealed record CoinPack(Product Product, int FirstTimeExtra);

/// <param name="SignInExtra">The pick coins that it adds to each day's sign-in.</param>
public sealed record MonthlyCard(Product Product, int SignInExtra);

/// <param name="Stock">How many there were before any learner took one.</param>
public sealed record Gift(
    string Id, Phrase Title, Phrase Description, Phrase Size, string Picture, int Biscuits, int Stock, Place Place)
{
    internal static Gift Read(Entry entry) => new(
        Ids.Of($"gift/{entry.Text("key")}"),
        entry.Phrase("title"),
        entry.Phrase("description"),
        entry.Phrase("size"),
        entry.Text("picture"),
        entry.Integer("biscuits"),
        entry.Integer("stock"),
        entry.Place);
}
