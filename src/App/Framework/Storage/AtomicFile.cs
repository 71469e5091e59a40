using System.Text;

namespace Vesk.App.Framework;

/// <summary>Writes a file beside its place and renames it, so that nobody ever finds half of it.</summary>
public static class AtomicFile
{
    const string Scrap = ".part";

    /// <summary>The text, or null when the file is missing or can't be read.</summary>
    public static string? TryRead(string path) => TryRead(path, File.ReadAllText);

    public static byte[]? TryReadBytes(string path) => TryRead(path, File.ReadAllBytes);

    /// <summary>Writes what the run can do without: a full disk is logged and breaks nothing.</summary>
    public static bool TryWrite(string path, string text) => Try(() => Write(path, text), $"{path} could not be written");

    public static bool TryWrite(string path, byte[] bytes) => Try(() => Write(path, bytes), $"{path} could not be written");

    public static bool TryDelete(string path) => Try(() => File.Delete(path), $"{path} could not be deleted");

    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public static void Write(string path, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var scratch = $"{path}.{Guid.NewGuid():N}{Scrap}";
        try
        {
            File.WriteAllBytes(scratch, bytes);
            File.Move(scratch, path, overwrite: true);
        }
        finally
        {
            File.Delete(scratch);
        }
    }

    /// <summary>Makes the folder its owner's alone, and deletes what a killed run has left half written.</summary>
    public static bool TryOpenFolder(string path) => Try(
        () =>
        {
            var folder = Directory.CreateDirectory(path);
            if (!OperatingSystem.IsWindows())
                folder.UnixFileMode = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
            foreach (var scrap in folder.EnumerateFiles($"*{Scrap}*", SearchOption.AllDirectories))
                TryDelete(scrap.FullName);
        },
        $"{path} can't be used");

    static T? TryRead<T>(string path, Func<string, T> read) where T : class
    {
        T? content = null;
        if (File.Exists(path))
            Try(() => content = read(path), $"{path} could not be read");
        return content;
    }

    static bool Try(Action work, string complaint)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            AppLog.Error($"{complaint}: {failure.Message}");
            return false;
        }
    }
}
