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

    public override void OnClose()
    {
        base.OnClose();
        if (app.socialSdk.shareHandler == OnShareComplete)
            app.socialSdk.shareHandler = null;
    }

    void OnShareComplete(int reqID, ResponseState state, PlatformType type)
    {
        // The store may lie above it, where friends are invited.
        if (state == ResponseState.Success && !isFrozen)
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
