using System.Text;

namespace Vesk.App.Framework;

/// <summary>Writes a file beside its place and renames it, so that nobody ever finds half of it.</summary>
public static class AtomicFile
{
    /// <summary>The text, or null when the file is missing or can't be read.</summary>
    public static string? TryRead(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllText(path) : null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            AppLog.Error($"{path} could not be read: {failure.Message}");
            return null;
        }
    }

    /// <summary>For what the run can do without: a full disk is logged and breaks nothing.</summary>
    public static void TryWrite(string path, string text)
    {
        try
        {
            Write(path, text);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            AppLog.Error($"{path} could not be written: {failure.Message}");
        }
    }

    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public static void Write(string path, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var scratch = $"{path}.{Guid.NewGuid():N}.part";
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
}
