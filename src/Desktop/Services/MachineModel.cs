using System.Diagnostics;
using Microsoft.Win32;

namespace Vesk.Desktop;

/// <summary>What its maker calls this computer, such as "ThinkPad X13 Gen 2"; empty where the system doesn't tell.</summary>
static class MachineModel
{
    const string LinuxFile = "/sys/class/dmi/id/product_name";
    const string WindowsKey = @"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\BIOS";

    public static string Read()
    {
        if (OperatingSystem.IsWindows())
            return Registry.GetValue(WindowsKey, "SystemProductName", "") as string ?? "";
        if (OperatingSystem.IsMacOS())
            return AskSystem();
        return File.Exists(LinuxFile) ? File.ReadAllText(LinuxFile).Trim() : "";
    }

    static string AskSystem()
    {
        var question = new ProcessStartInfo("sysctl", ["-n", "hw.model"]) { RedirectStandardOutput = true };
        using var answer = Process.Start(question)!;
        return answer.StandardOutput.ReadToEnd().Trim();
    }
}
