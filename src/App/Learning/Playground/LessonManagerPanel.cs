using Vesk.Protocol;

namespace Vesk.App.Learning;

/// <summary>
/// The lessons of a musicality station. It is a script's screen; this tells script and server of a share that succeeded.
/// </summary>
public sealed class LessonManagerPanel : LuaPanel
{
    public override void OnOpen()
    {
        base.OnOpen();
        app.socialSdk.shareHandler = OnShareComplete;
    }

    static void OnShareComplete(int reqID, ResponseState state, PlatformType type)
    {
        if (state == ResponseState.Success)
        {
            LuaUtils.CallGlobal("LessonManager_Manager.OnShareSuccess");
            new Http_createOneShareActivity
            {
                userId = ServerInterface.getUserId(), lessonId = Fields.NullText, targetDestination = "musicalityCourse",
            }.Send();
        }
        AppLog.Info($"Share {state}");
    }
}
