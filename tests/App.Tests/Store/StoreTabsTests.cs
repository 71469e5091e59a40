using Vesk.App.Framework;
using Vesk.App.Store;
using static Vesk.App.Store.GradeOffer;
using static Vesk.App.Store.StoreTab;

namespace Vesk.App.Tests;

/// <summary>Which tabs the store has and which is open, by what is for sale, where, and for whom.</summary>
public sealed class StoreTabsTests
{
    static readonly StoreTabs Full = new()
    {
        Region = VeskRegion.CN, SellsInstruments = true, HasInstruments = true, HasBundles = true, HasPromotion = true,
        HasMusicality = true,
    };

    public static TheoryData<StoreTabs, StoreTab, StoreTab[]> Visits => new()
    {
        { Full, Coins, [Course, Coins, Promotion, InstrumentAndCourse, CourseAndMusicality] },
        { Full with { Wish = StoreWish.Packages }, Promotion, [Course, Coins, Promotion, InstrumentAndCourse, CourseAndMusicality] },
        { Full with { Wish = StoreWish.Packages, HasPromotion = false, HasMusicality = false },
            Course, [Course, Coins, InstrumentAndCourse] },
        { Full with { Wish = StoreWish.Course, HasBundles = false }, Course,
            [Course, Coins, Promotion, CourseAndMusicality] },
        { Full with { Wish = StoreWish.Instrument }, InstrumentAndCourse,
            [Course, Coins, Promotion, InstrumentAndCourse, CourseAndMusicality] },
        { Full with { Wish = StoreWish.Instrument, SellsInstruments = false }, Promotion,
            [Course, Coins, Promotion, CourseAndMusicality] },
        { Full with { Region = VeskRegion.TW, Wish = StoreWish.Instrument }, Promotion, [Course, Coins, Promotion] },
        { Full with { IsInReview = true, Offer = PrimaryOnly }, Coins, [Course, Coins, Promotion, CourseAndMusicality] },
        { Full with { Offer = NoGrade }, Coins, [Coins, Instruments] },
        { Full with { Offer = NoGrade, Wish = StoreWish.Packages }, Instruments, [Coins, Instruments] },
        { Full with { Offer = NoGrade, Wish = StoreWish.Packages, HasInstruments = false }, Coins, [Coins] },
        { Full with { Offer = NoGrade, Wish = StoreWish.Packages, Region = VeskRegion.HK }, Coins, [Coins] },
        { Full with { Offer = NoGrade, Wish = StoreWish.Packages, IsInReview = true }, Coins, [Coins] },
        { Full with { IsMusicality = true, Wish = StoreWish.Packages }, Course, [Course, Coins, Promotion] },
        { Full with { IsMusicality = true, Wish = StoreWish.Packages, Offer = NoGrade }, Coins, [Coins] },
    };

    [Theory]
    [MemberData(nameof(Visits))]
    public void The_store_opens_with_what_the_learner_came_for(StoreTabs visit, StoreTab first, StoreTab[] shown)
    {
        Assert.Equal(first, visit.First);
        Assert.Equal(shown, visit.Shown);
    }
}
