/*
 * Requests the levels and shows the one whose number the map left in the settings, on one of two
 * cards. A level up to the learner's own goes on the passBg card at once; a higher one goes on the
 * first child, which drops open. A failed request or an unknown number closes the panel and shows
 * a message.
 */
namespace Vesk.App.Learning;

/// <summary>Tells what a level holds, when its sign on the map is tapped.</summary>
public sealed class LevelSpoilerPanel : PreviewPanel
{
    /// <summary>The stored setting in which the map leaves the number of the tapped sign.</summary>
    public const string LevelKey = "levelNum";

    const string NotLoadedText = "301403";

    string levelName = "";

    public override void OnOpen()
    {
        var request = new Http_Levels();
        request.SetHttpErrorHandle(OnHttpError);
        request.SetOnNetError(() => OnHttpError(""));
        request.Send(OnGetLevels);
    }

    public override void OnClose() => LogDuration(levelName, "exit");

    public void OnGetLevels(Json_Levels reply)
    {
        app.playgroundManager.SetLevels(reply);
        // The panel may be gone before the reply comes; the levels are stored all the same.
        if (Node.IsDestroyed)
            return;
        var number = StoredSettings.GetInt(LevelKey, 0);
        if (reply.levels.ElementAtOrDefault(number) is not { } level)
        {
            OnHttpError($"There is no level {number}.");
            return;
        }
        // A learner without a level counts as 0, so sign 0 is still reached.
        var isReached = (app.userManager.me?.MyLevel?.levelNum ?? 0) >= number;
        var card = isReached ? Node["passBg"] : bgRect;
        levelName = level.chineseName;
        Fill(card, levelName, string.Join('、', level.courses.Select(course => course.chineseName)), level.description);
        card.Active = true;
        if (!isReached)
            PullDownWindow();
        LogDuration(levelName, "enter");
    }

    public void OnHttpError(string error)
    {
        AppLog.Info(error);
        PopMe();
        MessageBox.Tell(NotLoadedText);
    }
}
