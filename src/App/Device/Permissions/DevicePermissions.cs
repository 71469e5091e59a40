namespace Vesk.App.Device;

/// <summary>What the learner has allowed. A desktop keeps no such list, so the app asks and remembers by itself.</summary>
public static class DevicePermissions
{
    /// <summary>Allowed until refused, unlike the permissions that the app asks for.</summary>
    public const int Notifications = 100;

    public static void Set(int code, bool allowed) => StoredSettings.SetInt(KeyOf(code), allowed ? 1 : 0);

    /// <summary>The microphone must also be there.</summary>
    public static bool Has(int code) => IsAllowed(code) && !LacksDevice(code);

    /// <summary>The learner was asked and didn't allow it.</summary>
    public static bool IsRefused(int code) => StoredSettings.HasKey(KeyOf(code)) && !IsAllowed(code);

    /// <summary>Asks for what is missing: first the device, then consent. A refusal is asked again next time.</summary>
    internal static void Request(int code, Action<bool> answer)
    {
        if (LacksDevice(code))
            SystemQuestion.AwaitMicrophone(() => Request(code, answer), () => answer(false));
        else if (IsAllowed(code))
            answer(true);
        else
            Ask(code, answer);
    }

    internal static void Ask(int code, Action<bool> answer) => SystemQuestion.Ask(code, allowed =>
    {
        Set(code, allowed);
        answer(allowed);
    });

    internal static bool IsAllowed(int code) => StoredSettings.GetInt(KeyOf(code), code == Notifications ? 1 : 0) == 1;

    static bool LacksDevice(int code) => code == PermissionUtils.Microphone && !PeluAU.Engine.HasMicrophone;

    static string KeyOf(int code) => $"__permission_{code}";
}
