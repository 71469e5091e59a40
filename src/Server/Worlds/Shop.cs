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
    int Freight)
{
    public static readonly Shop Empty = new([], [], 0, [], [], [], 0);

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
        file.Integer("freight"));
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

/// <param name="Order">Its place among the app's frames. A learner wears the highest that they have ever got.</param>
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
public sealed record InstrumentProduct(Product Product, string Instrument, string Brand, string Model, Phrase Extras)
{
    internal static InstrumentProduct Read(Entry entry) => new(
        Product.Read(entry),
        entry.OneOf("instrument", [World.Guitar, World.Ukulele, World.Keyboard]),
        entry.Text("brand"),
        entry.Text("model"),
        entry.Phrase("extras"));
}

public sealed record CoinPack(Product Product, int FirstTimeExtra);

/// <param name="SignInExtra">Added to each sign-in that pays pick coins.</param>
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
