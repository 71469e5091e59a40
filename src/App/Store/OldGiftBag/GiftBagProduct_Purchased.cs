/*
 * Shows the terms for the grade of the owned courses, or hides itself when the promotion has none
 * for it. Days, practice hours and shares come from those terms.
 */
namespace Vesk.App.Store;

/// <summary>What a learner does to win the price of the owned courses back.</summary>
public sealed class GiftBagProduct_Purchased : Component
{
    public void Init(Json_scholarshipPromotion offers, GiftCourseType grade)
    {
        var terms = offers.TermsOf(grade);
        Node.Active = terms is not null;
        if (terms is null)
            return;
        // Only a primary course outside musicality shows the degree, and it picks the wording
        // below.
        var isPrimary = grade == GiftCourseType.Primary && !GlobalData.IsMusicality;
        Node["Degree"].Active = isPrimary;
        Node.Require<Text>("universalFinishText").Value =
            StrRes.Format(isPrimary ? "400712" : "302647", terms.finishWithinDays);
        Node.Require<Text>("universalPracticeHoursText").Value = StrRes.Format("400711", terms.totalPracticeHours);
        Node.Require<Text>("universalShareDaysText").Value = StrRes.Format("400709", terms.shareDays);
        // Other courses show the days of sharing only in the CN region.
        Node["ShareDays"].Active = isPrimary || AppConst.IsRegion_CN;
    }
}
