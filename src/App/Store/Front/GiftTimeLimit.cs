/*
 * Writes the reward terms of the current instrument's courses. Init only stores the terms and the
 * grade; SetAllTimeLimitText then picks the matching ones and sends them to the table or the board
 * through FillRow, which the tab with musicality courses uses too.
 */
namespace Vesk.App.Store;

/// <summary>The terms under which a finished course is rewarded: in a table for all grades, on a board for one.</summary>
public sealed class GiftTimeLimit : VeskElement
{
    const float RoomForStars = 22;

    /// <summary>The board, and the picture behind it.</summary>
    public Node oneTimeLimitRTF = null!;
    public RawImage oneSkuBg = null!;

    List<Json_scholarshipPromotionPayload> scholarshipPromotions = [];
    GiftCourseType giftCourseType;

    /// <summary>
    /// Has to come before SetAllTimeLimitText, which would otherwise find an empty list and write
    /// no terms.
    /// </summary>
    public void Init(List<Json_scholarshipPromotionPayload> records, GiftCourseType grade)
    {
        scholarshipPromotions = records;
        giftCourseType = grade;
    }

    /// <summary>Runs once the package's details stand, since these hold the table.</summary>
    public void SetAllTimeLimitText()
    {
        var instrument = GlobalData.CurrentInstrument.ToString();
        foreach (var terms in scholarshipPromotions.Where(terms => terms.instrumentName == instrument))
        {
            // Terms without a grade have no row in the table. With All chosen, Primary fills the
            // row "primary"; with Primary chosen, only its own terms reach the board.
            if (giftCourseType == GiftCourseType.All && terms.giftCourseType != GiftCourseType.none)
                FillRow(Node["allTimeLimit"], $"{terms.giftCourseType}".ToLowerInvariant(), "302648", terms);
            else if (terms.giftCourseType == giftCourseType)
                FillRow(oneTimeLimitRTF, "universal", "302658", terms);
        }
        SetTimeLimit();
    }

    protected override void OnCreate()
    {
        // The title's background and the line about stars exclude each other: on the mainland the
        // keyboard gets the stars, other instruments the background.
        oneTimeLimitRTF["titleBg"].Active = AppConst.IsRegion_CN && !GlobalData.IsKeyboard;
        var asksForStars = AppConst.IsRegion_CN && GlobalData.IsKeyboard;
        oneTimeLimitRTF["universalStarLimit"].Active = asksForStars;
        if (asksForStars)
            oneTimeLimitRTF.Y += RoomForStars;
    }

    /// <summary>
    /// The name is the prefix of three texts: "primary" fills primaryFinish, primaryPracticeHours
    /// and primaryShareDays.
    /// </summary>
    internal static void FillRow(Node place, string name, string finishText, Json_scholarshipPromotionPayload terms)
    {
        place.Require<Text>($"{name}Finish").Value = StrRes.Format(finishText, terms.finishWithinDays);
        place.Require<Text>($"{name}PracticeHours").Value = StrRes.Format("302649", terms.totalPracticeHours);
        place.Require<Text>($"{name}ShareDays").Value = StrRes.Format("302650", terms.shareDays);
    }

    void SetTimeLimit() => app.resourceManager.ShowImageFromName("timelimit", oneSkuBg);
}
