namespace Vesk.App.Device;

/// <summary>Shows what a permission is about.</summary>
public sealed class PermissionIcon : Component
{
    public Sprite? microphone;
    public Sprite? camera;
    public Sprite? storage;
    public Sprite? notifications;
    public Sprite? other;

    public void Show(int code) => Node.Require<Image>().Sprite = code switch
    {
        PermissionUtils.Microphone => microphone,
        PermissionUtils.Camera or PermissionUtils.RecordingCamera => camera,
        PermissionUtils.Storage => storage,
        DevicePermissions.Notifications => notifications,
        _ => other,
    };
}
