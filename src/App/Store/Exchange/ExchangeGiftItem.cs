/*
 * Draws one gift of the exchange machine and passes taps on to its owner. Init adds a click
 * handler and so should run once for each card, while Show can run after every change of the cart.
 * The card keeps no gift of its own, so the caller hands in the current one each time.
 */
namespace Vesk.App.Store;

/// <summary>A gift on its shelf: free to choose, chosen, or out of stock.</summary>
public sealed class ExchangeGiftItem : Component
{
    const float Pale = 0.5f;
    const float Hop = 8;
    const float HopSeconds = 0.1f;
    const float PushOn = 34;
    const float PushSeconds = 0.4f;

    public Image label = null!;
    public Color uncheckedColor;
    public Color checkedColor;
    public Color forbiddenColor;

    public Color inkColor;

    /// <summary>The writing on the label.</summary>
    public List<Text> words = [];

    /// <param name="onShown">Told once the picture is there or can't be had.</param>
    public void Init(Json_ExchangeGift gift, Action onClick, Action onShown)
    {
        Node.Require<Text>("PriceText").Value = $"{gift.price}";
        Node.Require<Text>("NameText").Value = gift.title;
        Node.Require<Text>("SizeName").Value = gift.size;
        Node.Require<Button>().OnClick.Add(onClick);
        WebPictures.Load(gift.image, picture =>
        {
            // The picture may arrive after the card has gone; then it is dropped and onShown isn't
            // called.
            if (IsDestroyed)
                return;
            Node.Require<RawImage>("ItemImage").Texture = picture;
            onShown();
        });
    }

    /// <summary>The coil turns and pushes the gift towards the hatch.</summary>
    public void Push() =>
        Node["ItemImage"].TweenLocalPosition(new(0, -PushOn), PushSeconds).Relative().Ease(Ease.InOutSine);

    public void Show(Json_ExchangeGift gift)
    {
        // Stock decides first: a gift with an inventory of 0 counts as forbidden even if it is
        // still marked as in the cart.
        var isForbidden = gift.inventory == 0;
        var isChecked = gift is { inventory: > 0, isAddedToCart: true };
        // CheckedBackground still holds the previous state here, so the hop plays only when the
        // gift becomes chosen. Setting it any earlier would suppress the hop.
        if (isChecked && !Node["CheckedBackground"].Active)
        {
            var picture = Node["ItemImage"];
            // The relative moves of 8 and -8 cancel out, so the picture ends where it began.
            Node.Sequence().Append(picture.TweenLocalPosition(new(0, Hop), HopSeconds).Relative())
                .Append(picture.TweenLocalPosition(new(0, -Hop), HopSeconds).Relative());
        }
        Node["CheckedBackground"].Active = Node["Check"].Active = isChecked;
        Node["Price"].Active = !isForbidden;
        Node["NoHaveText"].Active = isForbidden;
        Node.Require<CanvasGroup>("ItemImage").Alpha = isForbidden ? Pale : 1;
        Node.Require<Button>().Interactable = !isForbidden;
        label.Color = isForbidden ? forbiddenColor : isChecked ? checkedColor : uncheckedColor;
        foreach (var word in words)
            word.Color = isChecked ? Color.White : inkColor;
    }
}
