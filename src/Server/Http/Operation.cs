namespace Vesk.Server;

/// <summary>One path of the API: who may call it, and the function that computes the payload of its reply.</summary>
sealed record Operation(string Method, string Path, Func<Call, object?> Handle)
{
    public const string Game = "game";
    public const string Log = "log";
    public const string Warehouse = "store";
    public const string Version = "version";
    public const string Monitor = "monitor";

    /// <summary>The first part of the address.</summary>
    public string Server { get; init; } = Game;

    /// <summary>Whether it can be called without a session.</summary>
    public bool IsOpen { get; init; }

    /// <summary>Whether it changes something; its reply is then kept for repeats of the request.</summary>
    public bool Writes { get; init; }

    /// <summary>The field that carries the session token, where there is one beside the header.</summary>
    public string? TokenField { get; init; }

    /// <summary>The largest file that the request may bring. Zero means none.</summary>
    public long MaxFileBytes { get; init; }

    /// <summary>The log and version servers answer from memory, so that the app doesn't wait for the data file.</summary>
    public bool UsesDatabase { get => field || Server is Game or Warehouse; init; }

    public static Operation Get(string path, Func<Call, object?> handle) => new("GET", path, handle);

    public static Operation Post(string path, Func<Call, object?> handle) => new("POST", path, handle) { Writes = true };

    /// <summary>A POST with nothing to say in reply.</summary>
    public static Operation Command(string path, Action<Call> handle) => Post(path, call =>
    {
        handle(call);
        return new { };
    });
}
