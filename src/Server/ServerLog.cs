namespace Vesk.Server;

/// <summary>
/// The server's own log, in its data folder. It is never given fields of a request: they hold tokens and codes.
/// </summary>
sealed class ServerLog(string dataFolder, ServerClock clock)
{
    readonly Lock gate = new();

    public void Write(string message)
    {
        lock (gate)
        {
            try
            {
                Console.Error.WriteLine($"server: {message}");
                File.AppendAllText(Path.Combine(dataFolder, "server.log"), $"{clock.Now:s} {message}{Environment.NewLine}");
            }
            catch (IOException)
            {
                // A full disk, where the error output may go too, must not keep the server from answering.
            }
        }
    }
}
