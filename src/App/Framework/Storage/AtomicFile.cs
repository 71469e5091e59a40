using System.Text;

namespace Vesk.App.Framework;

/// <summary>Writes a file beside its place and renames it, so that nobody ever finds half of it.</summary>
public static class AtomicFile
{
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
