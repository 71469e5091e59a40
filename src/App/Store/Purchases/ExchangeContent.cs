/*
 * Lists the exchanged gifts by copying the first cell once per record and filling each copy with
 * count, title, size and picture.
 */
namespace Vesk.App.Store;

/// <summary>What has been exchanged for biscuits, each kind of gift in its parcel.</summary>
public sealed class ExchangeContent : Component
{
    public Node exchangeItemContent = null!;

    public void InitExchangeGiftRecord(List<Json_GiftRecord> records)
    {
        // Zip pairs cells and records by position, so the parcels keep the order of the records.
        foreach (var (cell, record) in exchangeItemContent.CopyFirstChild(records.Count).Zip(records))
        {
            cell.Require<Text>("num").Value = $"x{record.count}";
            cell.Require<Text>("giftName").Value = record.product.title;
            cell.Require<Text>("giftSize").Value = record.product.size;
            var image = cell.Require<RawImage>("Image");
            WebPictures.Load(record.product.image, picture =>
            {
                // Pictures arrive later, when the cell may already be gone.
                if (!image.IsDestroyed)
                    image.Texture = picture;
            });
        }
    }
}
