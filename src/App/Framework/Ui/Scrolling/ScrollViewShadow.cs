namespace Vesk.App.Framework;

/// <summary>Shows a shadow under a list's upper edge while the list is not at its top.</summary>
public sealed class ScrollViewShadow : Component
{
    public Image shadowImg = null!;

    protected override void OnCreate() =>
        Node.Require<ScrollView>().OnValueChanged.Add(place => shadowImg.Node.Active = place.Y < 1);
}
