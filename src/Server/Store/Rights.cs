namespace Vesk.Server;

/// <summary>What a learner owns, known by its parts: courses, and instruments by their model, whatever package brought them.</summary>
sealed class Rights
{
    readonly Progress progress;
    readonly List<Purchase> purchases;

    Rights(Call call)
    {
        progress = call.Learner.ReadProgress();
        var packages = Package.All(call.Worlds);
        Musicality = packages.First(package => package.IsMusicalityAlone);
        purchases = [.. Order.AllOf(call.Learner).Join(packages, order => order.Product, package => package.Id,
            (order, package) => new Purchase(package, order))];
    }

    /// <summary>The musicality course alone.</summary>
    public Package Musicality { get; }

    public static Rights Of(Call call) => new(call);

    public bool Owns(Grade grade) => progress.Owns(grade.StudyMap);

    public bool Owns(InstrumentProduct model) => purchases.Exists(purchase => purchase.Package.Shipped == model);

    public bool OwnsPartOf(Package package) => package.Grades.Any(Owns) || (package.Shipped is { } model && Owns(model));

    /// <summary>
    /// Whether it opens or brings anything. By passing lessons one gets to the end of a course too, but not of musicality.
    /// </summary>
    public bool IsOfUse(Package package) =>
        package is not { Shipped: null, Musicality: null } || !package.Grades.All(grade => progress.IsOpen(grade.StudyMap));

    /// <summary>The purchases for one instrument, oldest first. Of a course with musicality, only this belongs to its world.</summary>
    public IEnumerable<Purchase> BoughtFor(World world) =>
        from purchase in purchases
        let isWhole = purchase.Package.Instrument == world.Instrument
        where isWhole || (world.Instrument == World.Musicality && purchase.Package.Musicality is not null)
        select isWhole ? purchase : purchase with { Package = Musicality };

    public sealed record Purchase(Package Package, Order Order);
}
