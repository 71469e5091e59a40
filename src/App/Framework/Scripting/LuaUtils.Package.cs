/*
 * Loads the script package and passes the Escape key to the scripts. EnterLua requests the bytes,
 * and TryRead hands them through InitInRunTime to SetScripts. If that fails, the shipped copy is
 * tried; only after a successful read does AppStart run, followed by onEnter.
 */
using System.Text;

namespace Vesk.App.Framework;

// Reading the script package, starting the scripts, and the Back key.
public sealed partial class LuaUtils
{
    const string FilesDamagedText = "998192";
    const string PackagePath = $"/bin/{UConfig.LuaScriptFileName}";

    /// <summary>Reads the package, the downloaded one if there is one, and runs the start script.</summary>
    public static void EnterLua(Action? onEnter)
    {
        Logger.Log("launch", "LoadLua()");
        ResLoader.GetInstance().PriorityLoadBytes(PackagePath, bytes =>
        {
            if (!TryRead(() => bytes))
            {
                ResLoader.ForgetDownload(PackagePath);
                if (!TryRead(ReadShippedPackage))
                {
                    MessageBox.Tell(FilesDamagedText).SetRightButtonAction(Stage.Current.Quit);
                    return;
                }
            }
            GetLuaEnv().DoFile("AppStart");
            onEnter?.Invoke();
        });
    }

    /// <summary>Unscrambles a package in place and takes its scripts.</summary>
    public static void InitInRunTime(byte[] zippedBytes)
    {
        // The caller's array is changed here, so the same array cannot be passed in a second time.
        IOTools.Dec(zippedBytes);
        var package = JsonTree.Parse(Encoding.UTF8.GetString(IOTools.UnZipBytes(zippedBytes)));
        SetScripts(package["scripts"].IsArray ? package : throw new InvalidDataException("It lists no scripts."));
    }

    protected override void Update()
    {
        // Without the HasScripts test, a key press before loading would make CallGlobal throw, as
        // no script has defined the function yet.
        if (HasScripts && Input.Current.KeyWentDown(Key.Escape))
            CallGlobal("OnEscapeKeyDown");
    }

    static byte[] ReadShippedPackage() => File.ReadAllBytes($"{UConfig.ContentFolder}/{UConfig.BundlesPlatform}{PackagePath}");

    static bool TryRead(Func<byte[]?> read)
    {
        try
        {
            // The read happens inside the try, so a missing shipped file also gives false. Null
            // bytes become an empty array.
            InitInRunTime(read() ?? []);
            return true;
        }
        catch (Exception failure) when (failure is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Logger.Error("error", $"The script package is damaged: {failure.Message}");
            return false;
        }
    }
}
