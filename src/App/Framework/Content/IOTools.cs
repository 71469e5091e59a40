using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Vesk.App.Framework;

/// <summary>Operations on paths, files and folders.</summary>
public static partial class IOTools
{
    /// <summary>Joins two parts of a path or address with one forward slash.</summary>
    [Scriptable]
    public static string Combine(string path1, string path2)
    {
        var head = UniformSlash(path1);
        var tail = UniformSlash(path2);
        return (head.EndsWith('/') ? head : head + "/") + (tail.StartsWith('/') ? tail[1..] : tail);
    }

    /// <summary>The address of a file. <see cref="Uri"/> would take a "%20" in some folders' names for a blank.</summary>
    public static string AddressOf(string path)
    {
        var parts = Path.GetFullPath(path).Split(Path.DirectorySeparatorChar).Select(Uri.EscapeDataString);
        return "file:///" + string.Join('/', parts).Replace("%3A", ":").TrimStart('/');
    }

    /// <summary>
    /// Like <see cref="Combine"/>, for names that come from outside: null if the result would leave the folder.
    /// </summary>
    public static string? CombineWithin(string folder, string name)
    {
        var joined = Combine(folder, name);
        var inside = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        return !name.Contains('\0') && Path.GetFullPath(joined).StartsWith(inside, StringComparison.Ordinal) ? joined : null;
    }

    [Scriptable]
    public static string UniformSlash(string path) => path.Replace('\\', '/');

    public static void UniformSlash(string[] paths)
    {
        for (var i = 0; i < paths.Length; i++)
            paths[i] = UniformSlash(paths[i]);
    }

    /// <summary>Takes a path with backslashes only.</summary>
    [Scriptable]
    public static string GetFileName(string path)
    {
        var last = path.LastIndexOf('\\');
        return last >= 0 ? path[(last + 1)..] : "error path";
    }

    public static void MakeFolderForFile(string path) =>
        Directory.CreateDirectory(path[..(path.Contains('/') ? path.LastIndexOf('/') : path.LastIndexOf('\\'))]);

    public static void CopyFile(string source, string destination)
    {
        MakeFolderForFile(destination);
        File.Copy(source, destination, overwrite: true);
    }

    public static void CopyDirectory(string source, string destination)
    {
        Directory.CreateDirectory(destination);
        foreach (var entry in new DirectoryInfo(source).GetFileSystemInfos())
        {
            var target = Combine(destination, entry.Name);
            if (entry is DirectoryInfo)
                CopyDirectory(entry.FullName, target);
            else
                File.Copy(entry.FullName, target, overwrite: true);
        }
    }

    public static void DeleteFolder(string folder)
    {
        var unlinked = new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.ReparsePoint };
        foreach (var file in new DirectoryInfo(folder).GetFiles("*", unlinked))
            file.IsReadOnly = false;
        Directory.Delete(folder, recursive: true);
    }

    public static byte[] ReadFileByte(string path) => File.ReadAllBytes(path);

    /// <summary>The text "null" for a file that doesn't exist.</summary>
    public static string MD5File(string path)
    {
        Logger.Log("tab", $"md5file:{path}");
        return File.Exists(path) ? MD5Bytes(ReadFileByte(path)) : "null";
    }

    [Scriptable]
    public static string MD5Bytes(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    /// <summary>Scrambles in place with the bytes of the array's own length; doing it again undoes it.</summary>
    [Scriptable]
    public static void Enc(byte[] bytes)
    {
        Span<byte> key = stackalloc byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(key, bytes.Length);
        for (var i = 0; i < bytes.Length; i++)
            bytes[i] ^= key[i % key.Length];
    }

    [Scriptable]
    public static void Dec(byte[] bytes) => Enc(bytes);

    public static void Dec(string source, string destination)
    {
        if (!File.Exists(source))
            return;
        var bytes = ReadFileByte(source);
        Dec(bytes);
        File.WriteAllBytes(destination, bytes);
    }
}
