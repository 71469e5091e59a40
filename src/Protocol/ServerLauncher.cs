using System.Diagnostics;
using System.Net.Sockets;

namespace Vesk.Protocol;

/// <summary>Runs the local server as a process of its own for as long as the app needs it.</summary>
public sealed class ServerLauncher : IDisposable
{
    private const string Program = "Vesk.Server";

    private static readonly TimeSpan StartTimeout = TimeSpan.FromSeconds(15);
    private static readonly TimeSpan StopTimeout = TimeSpan.FromSeconds(3);
    private static readonly TimeSpan PollInterval = TimeSpan.FromMilliseconds(10);

    private readonly Uri address;

    private ServerLauncher(Uri address, Process process)
    {
        this.address = address;
        Process = process;
    }

    /// <summary>
    /// Where the server keeps its data unless told otherwise; the app finds its <see cref="Provisioning"/> there.
    /// </summary>
    public static string DefaultDataFolder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "vesk",
        "server");

    public Process Process { get; }

    /// <summary>Starts the server if the address is on this machine and nothing answers there; otherwise returns null.</summary>
    public static ServerLauncher? StartIfNeeded(Uri address, string dataFolder)
    {
        if (!address.IsLoopback || Answers(address))
        {
            return null;
        }

        // The server ends when its input closes, so it goes with the app even if the app crashes.
        var start = new ProcessStartInfo(FindProgram(), ["--port", $"{address.Port}", "--data", dataFolder, "--attached"])
        {
            RedirectStandardInput = true,
        };
        return new ServerLauncher(address, Process.Start(start)!);
    }

    /// <summary>Returns once the port takes requests; false if the server ended or took too long.</summary>
    public bool WaitUntilListening()
    {
        var waited = Stopwatch.StartNew();
        while (!Answers(address))
        {
            if (Process.WaitForExit(PollInterval) || waited.Elapsed > StartTimeout)
            {
                return false;
            }
        }

        return true;
    }

    public void Dispose()
    {
        Process.StandardInput.Close();
        if (!Process.WaitForExit(StopTimeout))
        {
            Process.Kill();
        }

        Process.Dispose();
    }

    private static bool Answers(Uri address)
    {
        try
        {
            using var client = new TcpClient(address.Host, address.Port);
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    /// <summary>The server lies beside the calling program, or in the neighbouring output folder of the same build.</summary>
    private static string FindProgram()
    {
        var name = OperatingSystem.IsWindows() ? Program + ".exe" : Program;
        var own = new DirectoryInfo(AppContext.BaseDirectory);
        string[] places = [Path.Combine(own.FullName, name), Path.Combine(own.FullName, "..", "..", "Server", own.Name, name)];
        return places.FirstOrDefault(File.Exists) ?? throw new FileNotFoundException("The server has not been built.", places[1]);
    }
}
