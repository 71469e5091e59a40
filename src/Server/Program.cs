using System.Runtime.InteropServices;
using Microsoft.Data.Sqlite;

namespace Vesk.Server;

/// <summary>Runs the server until it is told to stop or, when attached to an app, until its input closes.</summary>
static class Program
{
    const int DefaultPort = 8801;

    const string Usage = "usage: Vesk.Server [--port NUMBER] [--data FOLDER] [--attached]";

    static int Main(string[] args)
    {
        if (Parse(args) is not (var options, var isAttached))
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }

        // Whoever travels takes the computer along. The app looks less often: what it asks for on a new day has to be of that day.
        using var zone = new Timer(_ => TimeZoneInfo.ClearCachedData(), null, TimeSpan.Zero, TimeSpan.FromSeconds(1));
        try
        {
            using var server = LocalServer.Start(options);
            if (!isAttached)
                Console.WriteLine($"The server listens on {server.Address} and keeps its data in {server.DataFolder}");

            WaitForEnd(isAttached);
            return 0;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException or SqliteException)
        {
            Console.Error.WriteLine($"The server cannot start: {error.Message}");
            return FullDisk.HasCaused(error, options.DataFolder) ? ServerLauncher.FullDisk
                : error is IOException failure && !DiskFault.IsReadOnly(failure) && Directory.Exists(options.DataFolder) ? 1
                : ServerLauncher.UnusableData;
        }
    }

    static (ServerOptions Options, bool IsAttached)? Parse(string[] args)
    {
        var options = new ServerOptions { DataFolder = ServerLauncher.DefaultDataFolder };
        var isAttached = false;
        for (var rest = new Queue<string>(args); rest.TryDequeue(out var option);)
        {
            switch (option)
            {
                case "--port" when rest.TryDequeue(out var number) && ushort.TryParse(number, out var port):
                    options = options with { Port = port };
                    break;
                case "--data" when rest.TryDequeue(out var folder):
                    options = options with { DataFolder = folder };
                    break;
                case "--attached":
                    isAttached = true;
                    break;
                default:
                    return null;
            }
        }

        // Shared pages and codes name the port, so it stays the same for as long as it can.
        return options.Port > 0
            ? (options, isAttached)
            : (options with { Port = ServerDoor.PortOf(options.DataFolder) ?? DefaultPort, MayMove = true }, isAttached);
    }

    static void WaitForEnd(bool isAttached)
    {
        var end = new TaskCompletionSource();
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, OnSignal);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, OnSignal);
        if (isAttached)
            Console.OpenStandardInput().CopyToAsync(Stream.Null).ContinueWith(_ => end.TrySetResult());

        end.Task.Wait();

        void OnSignal(PosixSignalContext signal)
        {
            signal.Cancel = true;
            end.TrySetResult();
        }
    }
}
