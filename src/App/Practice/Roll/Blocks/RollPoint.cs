namespace Vesk.App.Practice;

/// <summary>A dot of the line that joins blocks which are played together.</summary>
public sealed class RollPoint : Component
{
    public const string Template = "rollPoint";
    public const int Stock = 160;

    Color originColor;

    public Image image { get; private set; } = null!;

    public void InitColor(Color color) => image.Color = originColor = color;

    public void ResetColor() => image.Color = originColor;

    protected override void OnCreate() => image = Node.Require<Image>();
}
