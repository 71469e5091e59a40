namespace Vesk.App.Framework;

/// <summary>An unseen sheet over one screen that takes all its taps.</summary>
public static class ClickMask
{
    public static void Set(Node screen, bool isActive)
    {
        var sheet = screen.Find(nameof(ClickMask))
            ?? screen.AddChild(nameof(ClickMask)).Add<Image>(image => image.Color = Color.Clear).Node;
        sheet.Stretch();
        sheet.MoveToFront();
        sheet.Active = isActive;
    }
}
