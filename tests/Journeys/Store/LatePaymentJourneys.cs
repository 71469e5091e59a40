/*
 * Takes a learner to the till, lets the booking fail on the server or the record fail on the
 * device, and checks that the purchase still arrives later. The two constants hold the steps up to
 * the till and through the payment, and Do plays them on the running app. Failure has to be set up
 * before Pay is tapped and lifted before "支付成功" is awaited.
 */
using Vesk.App.Learning;

namespace Vesk.Journeys;

/// <summary>Courses that become the learner's when nobody is at the till any more.</summary>
public sealed class LatePaymentJourneys : StoreJourney
{
    const string ReachTill = """
        open GiftBagPanel
        run 2
        tap GiftAndRecharge/Gift
        run 1
        tap _BeforePurchase/buyButton
        run 0.7
        """;
    const string Pay = $"""
        {ReachTill}
        tap TestTill/Till/Pay
        wait "只会付一次"
        tap "知道了"
        run 1
        """;

    bool IsLastStationOpen =>
        App.Playground.GetCourseState(MapName.StudyMap, App.Playground.GetCourseCount() - 1)!.isEnabled;

    /// <summary>
    /// The steps in meanwhile run between payment and booking. The second case ends the app there,
    /// so the pending payment has to outlive the process.
    /// </summary>
    [Theory]
    [InlineData("tap GiftBagPanel/_CloseButton")]
    [InlineData("stop", "start", "wait TopPanel")]
    public void The_map_that_stands_open_opens_with_the_payment(params string[] meanwhile)
    {
        App.Server.Backstage.FailPurchases(true);
        Do("done studyMapTeaching studyMapGift", "start", "wait TopPanel", "run 2", Pay);
        Do(meanwhile);
        Do("run 2", "tap Study", "wait StudyMapPanel", "run 3");
        // StudyMapPanel is already open here, so the later True shows that an open map takes up
        // the purchase without being left.
        Assert.False(IsLastStationOpen);

        App.Server.Backstage.FailPurchases(false);
        Do("wait \"支付成功\" 70", "run 1");

        Assert.True(IsLastStationOpen);
        Assert.Equal(500, Me.PickCoin);
        Do("tap MyPlanButton", "wait StudyPlanPanel", "run 2", "gone bigBagButton");
    }

    [Fact]
    public void Whoever_pays_and_starts_anew_reads_at_home_that_it_is_paid()
    {
        App.Server.Backstage.FailPurchases(true);
        Do(Pay, "stop");
        App.Server.Backstage.FailPurchases(false);

        Do("start", "wait TopPanel", "wait \"支付成功\"");
    }

    [Fact]
    public void A_payment_that_can_t_be_written_down_is_not_called_noted_before_it_is()
    {
        string[] files = ["reports.bin", "reports.bin.copy"];
        var blocks = Array.ConvertAll(files, file => Path.Combine(UConfig.DataFolder, file));
        // A directory in the place of a file makes writing to that path fail, for the record and
        // its copy alike.
        foreach (var block in blocks)
        {
            File.Delete(block);
            Directory.CreateDirectory(block);
        }

        App.Expect("could not be written");
        Do(ReachTill, "server stop", "tap TestTill/Till/Pay", "wait \"还没有存好\"", "tap \"知道了\"", "run 1");

        // Nor does a later box advise to start anew.
        Do("open CollectionPanel", "wait \"还没有存好\" 40", "tap \"好的\"");
        Array.ForEach(blocks, Directory.Delete);
        Do("wait \"刚才的记录都存好了\"", "stop", "server start", "start", "wait TopPanel", "wait \"支付成功\"");
    }
}
