using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>A monthly card on offer. Its twin shows the same card once it is held.</summary>
public sealed class MoonCardProductDatail : Component
{
    // The name of an avatar frame has that many characters and stands first.
    const int FrameNameLength = 4;

    public Node moonCard_yiGouRTF = null!;

    public void Init(Json_product product, Action onBought)
    {
        (Node.Active, moonCard_yiGouRTF.Active) = (true, false);
        ShowRewards(Node, product, ServerText.Int(product.rewardAmount));
        Node.Require<Text>("price").Value = StrRes.Format("300504", product.price);
        var buy = Node.Require<Button>("Buy");
        buy.OnClick.Clear();
        buy.OnClick.Add(() => TestTill.Buy(product.productId, product.name, product.price, onBought));
    }

    public void ShowYiGou(Json_product product, string endDate)
    {
        (Node.Active, moonCard_yiGouRTF.Active) = (false, true);
        ShowRewards(moonCard_yiGouRTF, product, ServerText.Int(product.rewardAmount) + ServerText.Int(product.rewardExtraAmount));
        if (DateTimeOffset.TryParse(endDate, CultureInfo.InvariantCulture, out var end))
        {
            var day = end.LocalDateTime.ToString(StrRes.GetText("300507"), CultureInfo.InvariantCulture);
            moonCard_yiGouRTF.Require<Text>("dateHint").Value = $"{StrRes.GetText("300506")} {day}";
        }
    }

    public void Hide() => Node.Active = moonCard_yiGouRTF.Active = false;

    static void ShowRewards(Node card, Json_product product, int coins)
    {
        card.Require<Text>("boPianBiCount").Value = $"+{coins}";
        card.Require<Text>("dakaCount").Value = $"+{product.attendanceExtraReward}";
        card.Require<Text>("hintText").Value = product.description;
        card.Require<Text>("dakaCount_right").Value = $"{product.extraRewardText} {product.attendanceExtraReward}";
        card.Require<Image>("Frame").Sprite = UserManager.Instance!.GetAvatarFrameByOrder(ServerText.Int(product.avatarFrame));
        var frame = StrRes.Format("300503", product.avatarFrameName);
        card.Require<Text>("touXiang_right").Value =
            frame.Length < FrameNameLength ? frame : $"“{frame[..FrameNameLength]}”{frame[FrameNameLength..]}";
    }
}
