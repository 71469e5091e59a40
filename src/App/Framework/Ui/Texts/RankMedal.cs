using System.Globalization;

namespace Vesk.App.Framework;

/// <summary>Shows a medal in place of the first ranks that its text may hold.</summary>
public sealed class RankMedal : Component
{
    public Image medal = null!;
    public List<Sprite> medals = [];

    Text text = null!;
    string? shown;

    protected override void OnCreate() => text = Node.Require<Text>();

    protected override void LateUpdate()
    {
        if (text.Value == shown)
            return;
        shown = text.Value;
        var isRank = int.TryParse(shown, CultureInfo.InvariantCulture, out var rank);
        medal.Sprite = isRank ? medals.ElementAtOrDefault(rank - 1) : null;
        medal.Node.Active = medal.Sprite is not null;
        text.Enabled = !medal.Node.Active;
    }
}
