using System.Diagnostics;
using SDL;

namespace Vesk.Benchmarks;

/// <summary>Makes sure that windows can be opened: on a Linux machine without a display it runs a virtual one.</summary>
sealed class Display : IDisposable
{
    const string Variable = "DISPLAY";

    readonly Process? server;

    public Display()
    {
        if (!OperatingSystem.IsLinux() || IsSet(Variable) || IsSet("WAYLAND_DISPLAY"))
            return;
        string[] arguments = ["-displayfd", "1", "-screen", "0", "1920x1080x24", "-nolisten", "tcp", "-noreset"];
        server = Process.Start(new ProcessStartInfo("Xvfb", arguments) { RedirectStandardOutput = true })!;
        var name = ":" + server.StandardOutput.ReadLine();

        // Child processes read the runtime's copy of the environment, native libraries the original.
        Environment.SetEnvironmentVariable(Variable, name);
        SDL3.SDL_setenv_unsafe(Variable, name, 1);
    }

    public void Dispose()
    {
        if (server is null)
            return;
        Environment.SetEnvironmentVariable(Variable, null);

        // Ended by force, the server would leave its socket behind.
        using (Process.Start("kill", $"{server.Id}"))
            server.WaitForExit();
        server.Dispose();
    }

    static bool IsSet(string variable) => Environment.GetEnvironmentVariable(variable) is { Length: > 0 };
}
