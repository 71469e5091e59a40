namespace Vesk.App.Device;

/// <summary>Registers the device for notifications and leads an opened one to its screen.</summary>
/// <remarks>A desktop has no push service: the device's id is its registration, and only a host can open a message.</remarks>
public sealed class VeskNotiq : Component
{
    public static void Init() => GetInstance();

    public static VeskNotiq GetInstance() =>
        Stage.Current.Live<VeskNotiq>() ?? Stage.Current.Root.AddChild(nameof(VeskNotiq)).Add<VeskNotiq>();

    /// <summary>Turns {"type":"course","id":12} into "type;course;id;12;".</summary>
    public static string RouteOf(string pushData) =>
        string.Concat(pushData.Where(c => c is not ('{' or '}' or '"')).Select(c => c is ':' or ',' ? ';' : c)) + ";";

    public void OnMessageOpened(JsonTree result) =>
        VeskApplication.getInstance()?.LocateTo(RouteOf(result["extrasMap"]["pushData"].Text), false);

    protected override void OnStart() => PushRegister.Register($"{DeviceIdentity.DeviceId}|{PushRegister.DefaultProvider}", "");
}
