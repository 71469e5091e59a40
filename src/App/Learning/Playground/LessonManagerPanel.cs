namespace Vesk.App.Learning;

/// <summary>
/// The lessons of a musicality station. It is a script's screen; this tells the script of a share that succeeded.
/// </summary>
public sealed class LessonManagerPanel : LuaPanel
{
    public override void OnOpen()
    {
        base.OnOpen();
        app.socialSdk.shareHandler = OnShareComplete;
    }

    static void OnShareComplete(PlatformType platform, bool isShared)
    {
        if (isShared)
            LuaUtils.CallGlobal("LessonManager_Manager.OnShareSuccess");
        AppLog.Info(isShared ? "Share Success" : "Share Fail");
    }
}
