/*
 * Guards against a click that was meant for one thing and lands on a button that has just appeared
 * in its place. The theory brings up a box by the steps in its row, clicks where the answer button
 * stands soon after it appears, and expects no effect until some time has passed. The fact holds
 * the opposite case, a harmless offer that must take a quick click.
 */
using System.Numerics;

namespace Vesk.Journeys;

public sealed class HastyAnswerJourneys : StoreJourney
{
    [Theory]
    [InlineData("_cancellationBoard/Button", "include to-settings", "tap Bind/_btn", "run 1", "tap CancelationAccountButton")]
    [InlineData("SocialSignInWindow/Card/Accept", "include to-settings", "tap Bind/_btn", "run 1", "tap qq")]
    [InlineData("SystemQuestion/Board/Question/Allow", "include to-settings", "tap Push/PushBtn")]
    [InlineData("MessageBox/_MainRect/_Button1", "wait TopPanel", "key Escape")]
    [InlineData("TestTill/Till/Pay", "tap MonthCard", "wait ZevorirGoldPanel", "run 1", "tap pay", "run 1", "tap Jar1")]
    [InlineData("okButton", "open NewPurchaseAfterPanel", "run 1", "tap ToggleAddress")]
    [InlineData("_SummitButton", "open OldGiftBagPanel", "run 1", "tap _AddressToggleAP")]
    public void A_click_for_something_else_gives_no_answer_that_cannot_be_taken_back(string answer, params string[] question)
    {
        // Bought through the server before any row's steps run, so all rows start from an account
        // that owns an instrument.
        var instrument = Catalogue().package.products.Find(product => product.productType == "instrumentOnly")!;
        Ask("POST", "product/buyOne", ("productId", instrument.productId));
        Do(question);
        var button = App.Wait(answer).Require<Button>();
        var clicks = 0;
        button.OnClick.Add(() => clicks++);

        // The box has to grow first.
        App.Run(0.36);
        // The node's centre is measured from the middle of the screen with y upwards, a tap from
        // the top left with y downwards. A centre of (100, 50) becomes (1060, 490).
        var place = new Vector2(960, 540) + button.Node.WorldRect.Center * new Vector2(1, -1);
        App.Tap(place);
        Assert.Equal(0, clicks);
        App.Run(0.5);
        // The same place again, about 0.86 seconds after the button was found, now counts. This
        // shows that the first tap failed for its haste and not for its aim.
        App.Tap(place);
        Assert.Equal(1, clicks);
    }

    /// <summary>
    /// The drag starts and ends on one point, so it is a press of 0.08 seconds.
    /// </summary>
    [Fact]
    public void The_offer_to_read_the_sheet_without_a_microphone_takes_a_quick_click() => Do("""
        include tour-done
        advance 0 3
        run 2
        microphone off
        lesson 0 3
        run 2
        tap "以后再"
        run 0.4
        drag 1126,676 1126,676 0.08
        run 3
        wait TablaturePanel 0
        """);
}
