/*
 * Leads a permission from the check to the answer. Both check methods store their callback and the
 * code, then post the present state to GrantOrPrompt, which reports success, asks the system
 * directly or shows the prompt first. The system's answer goes to the stored callback through one
 * of the AskPermission methods. C# code and scripts have separate callbacks but share the code, so
 * begin a check only when the last one is answered.
 */
namespace Vesk.App.Device;

// A permission is checked; when it is missing, a prompt gives the reason before the system asks. One is pending at a time.
public sealed partial class PlatformCommunication
{
    string titleName_permision = "";
    string detailsName_permission = "";
    int permissionCode;
    Action<string>? callbackMethod;
    Action<string>? callbackMethod_Lua;

    /// <param name="callback">Gets "success" or "failed" in a later frame.</param>
    public void CheckPermission(string receiver, Action<string>? callback, int permissionCode)
    {
        callbackMethod = callback;
        this.permissionCode = permissionCode;
        // The state is read now but handled later, so the callback does not run inside this call.
        Answer(CheckPermissionCallBack, DevicePermissions.Has(permissionCode));
    }

    public void CheckPermission_Lua(string receiver, Action<string>? callback, int permissionCode)
    {
        callbackMethod_Lua = callback;
        this.permissionCode = permissionCode;
        Answer(CheckPermissionCallBack_Lua, DevicePermissions.Has(permissionCode));
    }

    public void CheckPermissionCallBack(string state) => GrantOrPrompt(state, callbackMethod, AskPermissionCallBack);

    public void CheckPermissionCallBack_Lua(string state) => GrantOrPrompt(state, callbackMethod_Lua, AskPermissionCallBack_Lua);

    /// <summary>
    /// Passes on a refusal too. It does not go back through GrantOrPrompt, so a refusal brings no
    /// second prompt.
    /// </summary>
    public void AskPermissionCallBack(string state) => callbackMethod?.Invoke(state);

    public void AskPermissionCallBack_Lua(string state) => callbackMethod_Lua?.Invoke(state);

    /// <summary>An unknown code leaves the texts of the last prompt.</summary>
    public void UpdateTitleNameAndDetailsName(int code)
    {
        (titleName_permision, detailsName_permission) = code switch
        {
            PermissionUtils.Camera => Reason("403202"),
            PermissionUtils.Microphone => Reason("403203"),
            PermissionUtils.Storage => Reason("403204"),
            4 => Reason("403205"),
            5 => ("主读写", ""),
            6 => ("通话", ""),
            PermissionUtils.RecordingCamera => (StrRes.GetText("994706"), StrRes.GetText("994707")),
            8 => Reason("403207"),
            _ => (titleName_permision, detailsName_permission),
        };

        // These prompts share one title and differ only in the details.
        static (string, string) Reason(string id) => (StrRes.GetText("403201"), StrRes.GetText(id));
    }

    void Answer(Action<string> operation, bool granted) => Stage.Post(() => operation(PermissionUtils.StateOf(granted)));

    void GrantOrPrompt(string state, Action<string>? callback, Action<string> answer)
    {
        if (state == PermissionUtils.SUCCESS)
        {
            callback?.Invoke(state);
            return;
        }

        // Copied because the prompt may be answered much later, when the field could already hold
        // another code.
        var code = permissionCode;

        // Only the device is missing, which the system says by itself.
        if (DevicePermissions.IsAllowed(code))
        {
            Request();
            return;
        }
        // The texts have to be set before the panel is given them below.
        UpdateTitleNameAndDetailsName(code);
        CanvasManager.instance.PushPanel(VeskPanel.OpenPermissionPushPanel);
        // The panel receives Request as an action, so the system is not asked before the panel
        // runs it.
        OpenPermissionPushPanel.instance?.Init(titleName_permision, detailsName_permission, code, Request);

        void Request() => DevicePermissions.Request(code, granted => Answer(answer, granted));
    }
}
