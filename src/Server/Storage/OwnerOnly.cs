using System.Text.Json;

namespace Vesk.Server;

/// <summary>Creates files and folders that other users of the machine cannot read.</summary>
static class OwnerOnly
{
    const UnixFileMode ReadWrite = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    static readonly JsonSerializerOptions Indented = new() { WriteIndented = true };

    public static void CreateFolder(string path)
    {
        if (OperatingSystem.IsWindows())
            Directory.CreateDirectory(path);
        else
            Directory.CreateDirectory(path, ReadWrite | UnixFileMode.UserExecute);
    }

    public static void Touch(string path) => Open(path, FileMode.OpenOrCreate).Dispose();

    /// <summary>Keeps every other process from calling this with the same path until the result is disposed.</summary>
    /// <exception cref="IOException">Another one holds it.</exception>
    public static IDisposable Hold(string path) => Open(path, FileMode.OpenOrCreate, FileShare.None);

    /// <summary>The file appears whole or not at all. One that says the same already needs no room on the disk.</summary>
    public static void WriteJson<T>(string path, T value)
    {
        var json = JsonSerializer.SerializeToUtf8Bytes(value, Indented);
        if (File.Exists(path) && File.ReadAllBytes(path).AsSpan().SequenceEqual(json))
            return;

        var draft = path + ".new";
        using (var file = Open(draft, FileMode.Create))
        {
            file.Write(json);
            file.Flush(flushToDisk: true);
        }

        File.Move(draft, path, overwrite: true);
    }

    static FileStream Open(string path, FileMode mode, FileShare share = FileShare.ReadWrite)
    {
        var options = new FileStreamOptions { Mode = mode, Access = FileAccess.Write, Share = share };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = ReadWrite;

        return new FileStream(path, options);
    }
}
