namespace Vesk.App.Framework;

/// <summary>The only files that scripts reach: those in the folder "scripts" of the data folder.</summary>
[Scriptable]
public static class DataFiles
{
    public static bool Exists(string name) => File.Exists(PathOf(name));

    /// <summary>The names of the files in a folder; none when there is no such folder.</summary>
    public static string[] List(string folder) =>
        Directory.Exists(PathOf(folder)) ? [.. Directory.GetFiles(PathOf(folder)).Select(Path.GetFileName)!] : [];

    public static byte[] ReadBytes(string name) => File.ReadAllBytes(PathOf(name));

    public static string ReadText(string name) => File.ReadAllText(PathOf(name));

    public static void WriteBytes(string name, byte[] bytes) => AtomicFile.Write(PathOf(name), bytes);

    public static void WriteText(string name, string text) => AtomicFile.Write(PathOf(name), text);

    public static void Delete(string name)
    {
        if (Exists(name))
            File.Delete(PathOf(name));
    }

    /// <summary>The full path, to hand to a player.</summary>
    public static string PathOf(string name)
    {
        var folder = Path.GetFullPath(Path.Combine(UConfig.DataFolder, "scripts")) + Path.DirectorySeparatorChar;
        var path = Path.GetFullPath(Path.Combine(folder, name));
        return path.StartsWith(folder, StringComparison.Ordinal)
            ? path
            : throw new ArgumentException($"\"{name}\" lies outside the scripts' folder.");
    }
}
