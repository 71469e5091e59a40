using Vesk.App.Framework;

namespace Vesk.Songs;

/// <summary>Writes the files of the build, which the server and the packer may be reading.</summary>
public static class Output
{
    /// <summary>Leaves an unchanged file alone, with its time, and never shows a reader half of a new one.</summary>
    public static void Write(string path, byte[] content)
    {
        if (!File.Exists(path) || !File.ReadAllBytes(path).AsSpan().SequenceEqual(content))
            AtomicFile.Write(path, content);
    }
}
