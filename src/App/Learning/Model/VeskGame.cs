/*
 * Adds to the common lesson data the payload type from the detail, and maps it to the panel that
 * plays the game.
 */
namespace Vesk.App.Learning;

/// <summary>A mini-game; its detail says which of the four it is.</summary>
[Scriptable]
public sealed class VeskGame() : VeskLesson(LessonType.Game)
{
    public string _id = "";
    public string payloadType = "";
    public VeskPanel panel = VeskPanel.NullPanel;

    public void SetData(Json_MiniLessonDetails detail)
    {
        _id = detail._id;
        payloadType = detail.payload.data;
        // An unknown type keeps the panel as it was, which is NullPanel if no known type has been
        // read.
        panel = payloadType switch
        {
            "type1" => VeskPanel.FirstMiniGamePanel,
            "type2" => VeskPanel.SecondMiniGamePanel,
            "type3" => VeskPanel.ThirdMiniGamePanel,
            "type4" => VeskPanel.FourthMiniGamePanel,
            _ => panel,
        };
    }
}
