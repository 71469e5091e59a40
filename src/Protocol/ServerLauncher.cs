using System.Diagnostics;

namespace Vesk.Protocol;

/// <summary>Runs the server of a data folder as a process of its own, whenever the app misses it.</summary>
public sealed class ServerLauncher(string dataFolder) : ServerDoor(dataFolder), IDisposable
{
    /// <summary>The status with which a server ends that can't use its data.</summary>
    public const int UnusableData = 3;

    /// <summary>The status with which it ends when the disk has no room for it.</summary>
    public const int FullDisk = 4;

    const string Program = "Vesk.Server";

    static readonly TimeSpan StartTimeout = TimeSpan.FromMinutes(1);
    static readonly TimeSpan StopTimeout = TimeSpan.FromSeconds(3);
    static readonly TimeSpan PollInterval = TimeSpan.FromMilliseconds(20);

    /// <summary>The port may still be that of a stranger who says nothing; the server is about to note another one.</summary>
    static readonly TimeSpan PatienceAtStart = TimeSpan.FromSeconds(1);

    /// <summary>A server ends at once while another one, perhaps just ending, holds the data.</summary>
    static readonly TimeSpan StartInterval = TimeSpan.FromSeconds(0.5);

    /// <summary>Bytes; with less on a full disk a server would only end again.</summary>
    const long LeastRoom = 1_000_000;

    readonly string program = FindProgram();
    readonly SemaphoreSlim turn = new(1);
    long startedAt;
    int? trouble;

    /// <summary>Where the server keeps its data unless told otherwise.</summary>
    public static string DefaultDataFolder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "vesk",
        "server");

    public override bool HasUnusableData => trouble == UnusableData;

    public override bool HasFullDisk => trouble == FullDisk;

    /// <summary>The server that this app has started, if it had to.</summary>
    public Process? Process { get; private set; }

    bool IsWorthAnotherStart =>
        Stopwatch.GetElapsedTime(startedAt) >= StartInterval
        && (trouble != FullDisk || DiskRoom.For(DataFolder) >= LeastRoom);

    /// <summary>Starts the server if it isn't there, without waiting for it.</summary>
    public void Begin() => Task.Run(async () => (await ConnectAsync(CancellationToken.None)).Dispose());

    public override async Task<Stream> ConnectAsync(CancellationToken cancel)
    {
        if (await TryConnectAsync(Patience, cancel) is { } open)
            return open;

        await turn.WaitAsync(cancel);
        try
        {
            for (var waited = Stopwatch.StartNew(); waited.Elapsed < StartTimeout;)
            {
                StartUnlessRunning();
                await Task.Delay(PollInterval, cancel);
                if (await TryConnectAsync(PatienceAtStart, cancel) is { } connection)
                {
                    trouble = null;
                    return connection;
                }

                if (Process is { HasExited: true, ExitCode: UnusableData or FullDisk })
                {
                    trouble = Process.ExitCode;
                    break;
                }
            }

            throw new IOException("The local server doesn't start.");
        }
        finally
        {
            turn.Release();
        }
    }

    public void Dispose()
    {
        if (Process is null)
            return;

        Process.StandardInput.Close();
        if (!Process.WaitForExit(StopTimeout))
        {
            Process.Kill();
            Process.WaitForExit();
        }

        Process.Dispose();
    }

    void StartUnlessRunning()
    {
        if (Process is { HasExited: false } || (Process is not null && !IsWorthAnotherStart))
            return;

        // Whoever looks at it meanwhile finds the last one, which has ended.
        using var last = Process;
        startedAt = Stopwatch.GetTimestamp();

        // The server ends when its input closes, so it goes with the app even if the app crashes.
        var start = new ProcessStartInfo(program, ["--data", DataFolder, "--attached"]) { RedirectStandardInput = true };
        Process = Process.Start(start)!;
    }

    /// <summary>The server lies beside the calling program, or in the neighbouring output folder of the same build.</summary>
    static string FindProgram()
    {
        var name = OperatingSystem.IsWindows() ? Program + ".exe" : Program;
        var own = new DirectoryInfo(AppContext.BaseDirectory);
        string[] places = [Path.Combine(own.FullName, name), Path.Combine(own.FullName, "..", "..", "Server", own.Name, name)];
        return places.FirstOrDefault(File.Exists) ?? throw new FileNotFoundException("The server has not been built.", places[1]);
    }
}
