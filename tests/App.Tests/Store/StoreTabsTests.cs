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
        { Full with { WantsGift = true }, Promotion, [Course, Coins, Promotion, InstrumentAndCourse, CourseAndMusicality] },
        { Full with { WantsGift = true, HasPromotion = false, HasMusicality = false },
            Course, [Course, Coins, InstrumentAndCourse] },
        { Full with { WantsGift = true, WantsCourse = true, HasBundles = false }, Course,
            [Course, Coins, Promotion, CourseAndMusicality] },
        { Full with { WantsGift = true, WantsInstrument = true }, InstrumentAndCourse,
            [Course, Coins, Promotion, InstrumentAndCourse, CourseAndMusicality] },
        { Full with { WantsGift = true, WantsInstrument = true, SellsInstruments = false }, Promotion,
            [Course, Coins, Promotion, CourseAndMusicality] },
        { Full with { Region = VeskRegion.TW, WantsGift = true, WantsInstrument = true }, Promotion, [Course, Coins, Promotion] },
        { Full with { IsInReview = true, Offer = PrimaryOnly }, Coins, [Course, Coins, Promotion, CourseAndMusicality] },
        { Full with { Offer = NoGrade }, Coins, [Coins, Instruments] },
        { Full with { Offer = NoGrade, WantsGift = true }, Instruments, [Coins, Instruments] },
        { Full with { Offer = NoGrade, WantsGift = true, HasInstruments = false }, Coins, [Coins] },
        { Full with { Offer = NoGrade, WantsGift = true, Region = VeskRegion.HK }, Coins, [Coins] },
        { Full with { Offer = NoGrade, WantsGift = true, IsInReview = true }, Coins, [Coins] },
        { Full with { IsMusicality = true, WantsGift = true }, Course, [Course, Coins, Promotion] },
        { Full with { IsMusicality = true, WantsGift = true, Offer = NoGrade }, Coins, [Coins] },
    };

    [Theory]
    [MemberData(nameof(Visits))]
    public void The_store_opens_with_what_the_learner_came_for(StoreTabs visit, StoreTab first, StoreTab[] shown)
    {
        Assert.Equal(first, visit.First);
        Assert.Equal(shown, visit.Shown);
    }
}
