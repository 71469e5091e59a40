/*
 * Shows the pictures that ExchangePanel left in PurchasesVisit, one place for each, and leads on
 * to the exchange record.
 */
namespace Vesk.App.Store;

/// <summary>The hatch of the exchange machine, with what has just come out of it.</summary>
public sealed class ExchangeSuccessPanel : Panel
{
    public override void OnOpen()
    {
        var shelf = Node["Gifts"];
        var pictures = PurchasesVisit.Current.Gifts;
        foreach (var (place, address) in shelf.CopyFirstChild(pictures.Count).Zip(pictures))
        {
            // The side is limited by height and by an equal share of the width: four gifts on a
            // shelf of 600 by 200 get 150 each.
            place.Size = new(Math.Min(shelf.Height, shelf.Width / pictures.Count));
            WebPictures.Load(address, picture =>
            {
                if (!IsDestroyed)
                    place.Require<RawImage>().Texture = picture;
            });
        }
    }

    public override void OnClose()
    {
    }

    public void OnClickExchangeRecordBtn()
    {
        NewPurchaseAfterPanel.isShowMyExchangeContent = true;
        PopMe();
        app.canvasManager.PushPanel(VeskPanel.NewPurchaseAfterPanel);
    }
}
