namespace Vesk.App.Practice;

/// <summary>A script panel that listens to the learner's keyboard.</summary>
public abstract class KeyboardLessonPanel : LuaPanel
{
    public override void OnOpen()
    {
        base.OnOpen();
        EngoThread.initEngoThread();
    }

    /// <summary>The device answers the script's permission check here, by name.</summary>
    public void RecordPermissionCallback(string state)
    {
        Logger.Log("调用请求录音权限回调");
        LuaUtils.CallGlobal($"{GetType().Name}.{nameof(RecordPermissionCallback)}", state);
    }
}
