using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;
using Vesk.Protocol;

namespace Vesk.Desktop;

/// <summary>One app at a time works on a data folder. A later one calls the first and ends.</summary>
public sealed class SingleRun : IDisposable
{
    static readonly TimeSpan CallPatience = TimeSpan.FromSeconds(3);

    readonly CancellationTokenSource end = new();
    readonly FileStream? hold;

    SingleRun(FileStream? hold, string bell)
    {
        this.hold = hold;
        _ = Listen(bell);
    }

    /// <summary>Another start has called. Raised on any thread.</summary>
    public event Action? Called;

    /// <summary>Null when another app has the folder; that one has been called.</summary>
    public static SingleRun? Begin(string dataFolder)
    {
        var bell = "vesk-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(dataFolder)))[..16];
        try
        {
            Directory.CreateDirectory(dataFolder);
            var path = Path.Combine(dataFolder, "app.lock");
            return new SingleRun(new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None), bell);
        }
        catch (IOException failure) when (DiskFault.IsHeldByAnother(failure))
        {
            Call(bell);
            return null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // The window says what is wrong, as soon as the server is asked for something.
            return new SingleRun(null, bell);
        }
    }

    public void Dispose()
    {
        end.Cancel();
        hold?.Dispose();
    }

    static void Call(string bell)
    {
        try
        {
            using var call = new NamedPipeClientStream(
                ".", bell, PipeDirection.In, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
            call.Connect(CallPatience);

            // The system takes the call also for an app that has been stopped.
            using var patience = new CancellationTokenSource(CallPatience);
            _ = call.ReadAsync(new byte[1], patience.Token).AsTask().GetAwaiter().GetResult();
            Console.WriteLine("Tavo is open already. Close it and start again if this is a new version.");
        }
        catch (Exception failure) when (failure is TimeoutException or OperationCanceledException or IOException
            or UnauthorizedAccessException)
        {
            Console.Error.WriteLine("Tavo is open already, but its window doesn't answer.");
        }
    }

    async Task Listen(string bell)
    {
        // It stays open between two calls: who calls meanwhile waits for the answer.
        await using var line = new NamedPipeServerStream(
            bell, PipeDirection.Out, 1, PipeTransmissionMode.Byte, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
        while (!end.IsCancellationRequested)
        {
            await line.WaitForConnectionAsync(end.Token);
            Called?.Invoke();
            try
            {
                await line.WriteAsync(new byte[1], end.Token);
            }
            catch (IOException)
            {
                // The caller has gone.
            }
            line.Disconnect();
        }
    }
}
