namespace Vesk.App.Device;

/// <summary>The codes and answers of permissions, and the way to check or ask without the prompt that gives the reason.</summary>
[Scriptable]
public static class PermissionUtils
{
    public const string SUCCESS = "success";
    public const string FAILED = "failed";

    public const int Camera = 1;
    public const int Microphone = 2;
    public const int Storage = 3;
    public const int RecordingCamera = 7;

    public static bool HasMicrophone => PeluAU.Engine.HasMicrophone;

    public static void CheckPermission(string receiver, string method, int code) =>
        AndroidAgent.HasPermission(receiver, method, code);

    public static void AskPermission(string receiver, string method, int code) =>
        AndroidAgent.GetPermission(receiver, method, code);

    /// <summary>Asks for a microphone in the middle of an exercise; see <see cref="SystemQuestion"/>.</summary>
    public static void AwaitMicrophone(Action found, Action? goOnWithout) =>
        SystemQuestion.AwaitMicrophone(found, () => { }, goOnWithout);

    internal static string StateOf(bool granted) => granted ? SUCCESS : FAILED;
}
