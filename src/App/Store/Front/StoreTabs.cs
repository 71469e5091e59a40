namespace Vesk.App.Store;

/// <summary>A tab of the store, in the order in which a shown one that is on is looked for.</summary>
public enum StoreTab
{
    Course,
    Coins,
    Promotion,
    Instruments,
    InstrumentAndCourse,
    CourseAndMusicality,
}

/// <summary>What a learner comes to the store for.</summary>
public enum StoreWish
{
    Coins,
    Packages,

    /// <summary>The price of a course, whatever event there is.</summary>
    Course,

    /// <summary>The learner has said that they own none.</summary>
    Instrument,
}

/// <summary>Which tabs the store has, and with which it opens.</summary>
public sealed record StoreTabs
{
    public string Region { get; init; } = "";
    public bool IsMusicality { get; init; }
    public bool IsInReview { get; init; }

    /// <summary>Whether anything that is shipped may be shown.</summary>
    public bool SellsInstruments { get; init; }

    public GradeOffer Offer { get; init; }
    public bool HasInstruments { get; init; }

    /// <summary>Whether there is an instrument that the learner doesn't own yet, with a course.</summary>
    public bool HasBundles { get; init; }

    public bool HasPromotion { get; init; }
    public bool HasMusicality { get; init; }

    public StoreWish Wish { get; init; }

    public IReadOnlyList<StoreTab> Shown => Enum.GetValues<StoreTab>().Where(IsShown).ToList();

    public StoreTab First =>
        Wish == StoreWish.Instrument && IsShown(StoreTab.InstrumentAndCourse) ? StoreTab.InstrumentAndCourse
        : Wish == StoreWish.Coins ? StoreTab.Coins
        : Wish == StoreWish.Course && IsShown(StoreTab.Course) ? StoreTab.Course
        : new[] { StoreTab.Promotion, StoreTab.Course, StoreTab.Instruments }.FirstOrDefault(IsFirstChoice, StoreTab.Coins);

    bool ShipsHere => Region == VeskRegion.CN && !IsInReview && SellsInstruments && !IsMusicality;

    bool IsShown(StoreTab tab) => tab switch
    {
        StoreTab.Coins => true,
        StoreTab.Instruments => Offer == GradeOffer.NoGrade && HasInstruments && ShipsHere,
        _ when Offer == GradeOffer.NoGrade => false,
        StoreTab.Promotion => HasPromotion,
        StoreTab.InstrumentAndCourse => HasBundles && ShipsHere,
        StoreTab.CourseAndMusicality => HasMusicality && Region == VeskRegion.CN && !IsMusicality,
        _ => true,
    };

    // Musicality's event is a campaign among friends, which is no reason to come.
    bool IsFirstChoice(StoreTab tab) => IsShown(tab) && !(IsMusicality && tab == StoreTab.Promotion);
}
