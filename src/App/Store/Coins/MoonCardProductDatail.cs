/*
 * Shows one monthly card as on offer, as held, or not at all. MoonCard picks the state through
 * Init, ShowYiGou or Hide, and each of them sets both this node and its twin, so that the two
 * never stay active together. ShowRewards fills either face, which is why both need children of
 * the same names.
 */
using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>A monthly card on offer. Its twin shows the same card once it is held.</summary>
public sealed class MoonCardProductDatail : Component
{
    const float SecondsToTurn = 0.35f;

    // The till still covers the card when it has been paid.
    const float SecondsOfTill = 0.35f;

    public Node moonCard_yiGouRTF = null!;

    /// <param name="loss">What the learner gives up for it.</param>
    public void Init(Json_product product, string loss)
    {
        Node.Active = true;
        moonCard_yiGouRTF.Active = false;
        ShowRewards(Node, product, ServerText.Int(product.rewardAmount));
        Node.Require<Text>("price").Value = StrRes.Format("300504", product.price);
        var buy = Node.Require<Button>("Buy");
        buy.OnClick.SafeAddListener(() => TestTill.Buy(product.productId, product.name, product.price, detail: loss));
    }

    public void ShowYiGou(Json_product product, string endDate)
    {
        // An active node means the card was on offer until now. The turn therefore plays on the
        // change to held, but not when a held card is loaded again, and the test must come before
        // the node is switched off.
        if (Node.Active)
            TurnSheet();
        Node.Active = false;
        moonCard_yiGouRTF.Active = true;
        // The held face adds the extra amount: 300 and 30 read +330 here, but +300 on the offer.
        ShowRewards(moonCard_yiGouRTF, product, ServerText.Int(product.rewardAmount) + ServerText.Int(product.rewardExtraAmount));
        // The end is shown as a day in the device's time zone. A date that can't be read leaves
        // the hint as it was.
        if (DateTimeOffset.TryParse(endDate, CultureInfo.InvariantCulture, out var end))
        {
            var day = end.LocalDateTime.ToString(StrRes.GetText("300507"), CultureInfo.InvariantCulture);
            moonCard_yiGouRTF.Require<Text>("dateHint").Value = $"{StrRes.GetText("300506")} {day}";
        }
    }

    public void Hide() => Node.Active = moonCard_yiGouRTF.Active = false;

    // Turns the sheet up over the rings.
    void TurnSheet()
    {
        // The card's upper edge as a share of the stage's height: with a stage from 0 to 800 and
        // the edge at 600, this is 0.75.
        var rings = new Vector2(0.5f, (Node.WorldRect.Max.Y - Stage.Root.WorldRect.Min.Y) / Stage.Root.Height);
        Node["Buy"].Active = false;
        Node.Leave(SecondsToTurn, Ease.InOutSine, (sheet, share) =>
        {
            sheet.Foot = rings;
            sheet.Stretch = new(1, 1 - share);
        }).Delay(SecondsOfTill);
        Node["Buy"].Active = true;
    }

    static void ShowRewards(Node card, Json_product product, int coins)
    {
        card.Require<Text>("boPianBiCount").Value = $"+{coins}";
        card.Require<Text>("dakaCount").Value = $"+{product.attendanceExtraReward}";
        card.Require<Text>("hintText").Value = product.description.Replace("，", "，\n");
        card.Require<Text>("dakaCount_right").Value = $"{product.extraRewardText} {product.attendanceExtraReward}";
        card.Require<Image>("Frame").Sprite = UserManager.Instance!.GetAvatarFrameByOrder(ServerText.Int(product.avatarFrame));
        card.Require<Text>("touXiang_right").Value = StrRes.Format("300503", product.avatarFrameName);
    }
}
