namespace Vesk.Scene;

/// <summary>Keeps its object just before the first letter of a centred text, however long that is.</summary>
public class IconBesideText : Component
{
    public const float Gap = 14;

    public Text? Label { get; set; }

    protected internal override void LateUpdate()
    {
        if (Label?.Node is not { } box)
            return;
        var textLeft = box.LocalPosition.X + box.Rect.Center.X - Math.Min(Label.PreferredWidth, box.Width) / 2;
        Node.LocalPosition = Node.LocalPosition with { X = textLeft - Gap - Node.Rect.Right };
    }
}
