/*
 * Shows a board's name on a toggle as wide as its text and reports itself when turned on.
 */
namespace Vesk.App.Social;

/// <summary>The button that chooses one of the boards.</summary>
public sealed class RankTagItem : VeskElement
{
    const float Margins = 72;

    public Json_Leaderboard Json_Leaderboard { get; private set; } = new();

    public void Init(Json_Leaderboard board, Action<RankTagItem> onChosen)
    {
        Json_Leaderboard = board;
        var label = Node.Require<Text>("tagName");
        label.Value = board.displayName;
        Node.Width = label.PreferredWidth + Margins;
        // Turning off is not reported, so a change of tag leads to one call, from the new one.
        Node.Require<Toggle>().OnValueChanged.Add(isOn =>
        {
            if (isOn)
                onChosen(this);
        });
    }
}
