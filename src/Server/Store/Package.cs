namespace Vesk.Server;

/// <summary>A course, an instrument or musicality, or a course with one of the other two. A learner buys each once.</summary>
/// <param name="Grades">Those whose study courses it opens.</param>
sealed record Package(string Instrument, Product Product, IReadOnlyList<Grade> Grades)
{
    public string Id => Ids.Of($"product/{Instrument}/{Product.Key}");

    public Product? Course { get; private init; }

    public Product? Musicality { get; private init; }

    public InstrumentProduct? Shipped { get; private init; }

    public bool IsMusicalityAlone => Musicality is not null && Course is null;

    public static List<Package> All(Worlds worlds) =>
        [.. worlds.All.SelectMany(world => In(worlds, world)).DistinctBy(package => package.Id)];

    /// <summary>Each course of a world, alone and with every addition, and then the additions alone.</summary>
    public static IEnumerable<Package> In(Worlds worlds, World world)
    {
        var shop = worlds.Rewards.Shop;
        Package[] additions = [.. InstrumentsOf(shop, world), .. MusicalityOf(shop, worlds.Find(World.Musicality))];
        return CoursesOf(shop, world)
            .SelectMany(course => additions.Select(addition => course.With(addition, shop.PackageDiscount)).Prepend(course))
            .Concat(additions);
    }

    /// <summary>Discount codes are for guitar and ukulele courses.</summary>
    public Coupon? Accept(Coupon? discount) =>
        Course is not null && Instrument is World.Guitar or World.Ukulele ? discount : null;

    public int PriceWith(Coupon? discount) => Math.Max(0, Product.Price - (Accept(discount)?.Amount ?? 0));

    static IEnumerable<Package> CoursesOf(Shop shop, World world) =>
        from course in shop.Courses
        let grades = world.Grades.Where(grade => course.Degrees.Contains(grade.Degree)).ToList()
        where world.Instrument != World.Musicality && grades.Count > 0 && grades.Count == course.Degrees.Count
        select new Package(world.Instrument, course.Product, grades) { Course = course.Product };

    static IEnumerable<Package> InstrumentsOf(Shop shop, World world) =>
        from model in shop.Instruments
        where model.Instrument == world.Instrument
        select new Package(world.Instrument, model.Product, []) { Shipped = model };

    static IEnumerable<Package> MusicalityOf(Shop shop, World? musicality) =>
        from course in shop.Courses
        where musicality is not null && course.Degrees.Count == 0
        select new Package(World.Musicality, course.Product, musicality!.Grades) { Musicality = course.Product };

    Package With(Package addition, int discount) => this with
    {
        Product = Product with
        {
            Key = $"{Product.Key}+{addition.Product.Key}",
            Name = Phrase.Join("＋", [Product.Name, addition.Product.Name]),
            Price = Product.Price + addition.Product.Price - discount,
            OriginPrice = Product.OriginPrice + addition.Product.OriginPrice,
            PickCoins = Product.PickCoins + addition.Product.PickCoins,
        },
        Grades = [.. Grades, .. addition.Grades],
        Musicality = addition.Musicality,
        Shipped = addition.Shipped,
    };
}
