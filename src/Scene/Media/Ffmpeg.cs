using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Vesk.Scene;

/// <summary>
/// A running ffmpeg or ffprobe that reads or writes one video through a pipe. Every failure is an <see cref="IOException"/>.
/// </summary>
sealed partial class Ffmpeg : IDisposable
{
    const string NetworkTimeoutMicroseconds = "15000000";

    // A set of signals, as Linux has it, holds signal n as its bit n - 1: these are SIGHUP, SIGINT and SIGTERM.
    const ulong EndingSignals = 1 << 0 | 1 << 1 | 1 << 14;
    const int SignalSetLength = 16;
    const int Block = 0, Restore = 2;

    readonly Process process;
    int disposed;

    Ffmpeg(string program, IEnumerable<string> arguments)
    {
        var start = new ProcessStartInfo(Locate(program), ["-loglevel", "error", .. arguments])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            CreateNoWindow = true,

            // The app's server runs on this machine, which no proxy reaches; ffmpeg understands few of the usual exceptions.
            Environment = { ["no_proxy"] = "*" },
        };
        try
        {
            process = StartShielded(start);
        }
        catch (Win32Exception failure)
        {
            throw new IOException($"Videos need the program {program}. Install the package ffmpeg.", failure);
        }
        process.ErrorDataReceived += (_, line) =>
            LastComplaint = string.IsNullOrWhiteSpace(line.Data) ? LastComplaint : line.Data;
        process.BeginErrorReadLine();
        Output = process.StandardOutput.BaseStream;
    }

    public Stream Output { get; }

    public Stream Feed => process.StandardInput.BaseStream;

    public string? LastComplaint { get; private set; }

    public static Ffmpeg Probe(string url, params string[] options) => new("ffprobe", [.. options, .. Input(url)]);

    public static Ffmpeg Decode(string url, double from, params string[] options) =>
        new("ffmpeg", ["-nostdin", "-ss", FormattableString.Invariant($"{from:F5}"), .. Input(url), .. options, "pipe:1"]);

    /// <summary>Nobody waits for its pictures one by one, so whatever plays meanwhile goes first.</summary>
    public static Ffmpeg Encode(params string[] options)
    {
        // Without -xerror some versions end well though the disk had no room for the end of the file.
        var encoder = new Ffmpeg("ffmpeg", ["-nostdin", "-xerror", "-y", .. options]);
        try
        {
            encoder.process.PriorityClass = ProcessPriorityClass.BelowNormal;
        }
        catch (Exception failure) when (failure is Win32Exception or InvalidOperationException)
        {
            // It has ended already.
        }
        return encoder;
    }

    /// <summary>After the output has ended: throws unless the program ended well.</summary>
    public void CheckExit()
    {
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new IOException(LastComplaint ?? $"ffmpeg ended with status {process.ExitCode}.");
    }

    /// <summary>Ends the program; a read that waits on another thread comes back.</summary>
    public void Dispose()
    {
        if (Interlocked.Exchange(ref disposed, 1) == 1)
            return;
        process.Kill();
        process.WaitForExitAsync().ContinueWith(_ =>
        {
            Output.Dispose();
            process.Dispose();
        });
    }

    /// <summary>
    /// Ctrl+C and a closed terminal tell each program of the terminal to end, but the app still waits for its films. A program
    /// keeps the signals blocked that were so where it was started; this one ends when its pipes close.
    /// </summary>
    static Process StartShielded(ProcessStartInfo start)
    {
        if (!OperatingSystem.IsLinux())
            return Process.Start(start)!;
        var ending = new ulong[SignalSetLength];
        var usual = new ulong[SignalSetLength];
        ending[0] = EndingSignals;
        _ = SetSignalMask(Block, ending, usual);
        try
        {
            return Process.Start(start)!;
        }
        finally
        {
            _ = SetSignalMask(Restore, usual, null);
        }
    }

    [LibraryImport("libc", EntryPoint = "pthread_sigmask")]
    private static partial int SetSignalMask(int how, ulong[] signals, [Out] ulong[]? former);

    // Addresses come from a server, so they may name a file or a web resource but none of ffmpeg's other sources.
    static string[] Input(string url)
    {
        Uri.TryCreate(url, UriKind.Absolute, out var address);
        if (address?.Scheme is "http" or "https")
            return ["-protocol_whitelist", "http,https,tcp,tls", "-rw_timeout", NetworkTimeoutMicroseconds, "-i", url];
        var path = url.StartsWith("file:", StringComparison.OrdinalIgnoreCase) && address is not null ? address.LocalPath : url;
        return ["-protocol_whitelist", "file", "-i", "file:" + path];
    }

    static string Locate(string program)
    {
        var beside = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? program + ".exe" : program);
        return File.Exists(beside) ? beside : program;
    }
}
