namespace Vesk.App.Social;

/// <summary>
/// The colours that go with a card's picture: of the marks on it, of the hill below them, and of the ground around.
/// </summary>
public sealed class CardTheme
{
    public Color marks;
    public Color hill;
    public Color ground;
}
