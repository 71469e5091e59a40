using ICSharpCode.SharpZipLib.Zip;
using ZipArchive = System.IO.Compression.ZipArchive;

namespace Vesk.App.Framework;

public static partial class IOTools
{
    /// <summary>The one entry of what <see cref="ZipBytes"/> makes.</summary>
    public const string ZippedEntryName = "_uzbs";

    public static string TmpUnZippedFilePath => Combine(UConfig.DataFolder, ZippedEntryName);

    public static string TmpZippedFilePath => Combine(UConfig.DataFolder, "_zbs");

    /// <summary>Packs all files below the folder, under names that begin with "/" and the folder's own name.</summary>
    public static byte[] BundleFolder(string folder, string path)
    {
        var root = new DirectoryInfo(Path.TrimEndingDirectorySeparator(UniformSlash(folder)));
        var files = root.GetFiles("*", SearchOption.AllDirectories).Where(file => file.Extension is not (".DS_Store" or ".meta"))
            .ToList();
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(files.Count);
        foreach (var file in files)
        {
            var content = ReadFileByte(file.FullName);
            writer.Write(Combine("/" + root.Name, Path.GetRelativePath(root.FullName, file.FullName)));
            writer.Write(content.Length);
            writer.Write(content);
        }
        var pack = stream.ToArray();
        File.WriteAllBytes(path, pack);
        return pack;
    }

    public static void UnBundleFolder(string path, string folder) => UnBundleFolder(ReadFileByte(path), folder);

    /// <summary>Entries that would leave the folder are passed over.</summary>
    public static void UnBundleFolder(byte[] bytes, string folder)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        for (var left = reader.ReadInt32(); left > 0; left--)
        {
            var name = reader.ReadString();
            var size = reader.ReadInt32();
            if (size > bytes.Length - reader.BaseStream.Position)
                throw new EndOfStreamException($"The pack ends inside {name}.");
            var content = reader.ReadBytes(size);
            if (CombineWithin(folder, name) is not { } target)
                continue;
            MakeFolderForFile(target);
            File.WriteAllBytes(target, content);
        }
    }

    /// <summary>False on any failure.</summary>
    public static bool ZipFile(string file, string zipFile, string? password = null) => File.Exists(file) && Succeeds(() =>
    {
        var content = ReadFileByte(file);
        using var zip = new ZipOutputStream(File.Create(zipFile)) { Password = password };
        zip.PutNextEntry(new ZipEntry(Path.GetFileName(file))
        {
            Size = content.Length,
            AESKeySize = string.IsNullOrEmpty(password) ? 0 : 256,
        });
        zip.Write(content, 0, content.Length);
    });

    /// <summary>
    /// False on any failure; what was written before stays. Entries that would leave the folder are passed over.
    /// </summary>
    public static bool UnZip(string zipFile, string folder, string? password = null) =>
        File.Exists(zipFile) && Succeeds(() =>
        {
            Directory.CreateDirectory(folder);
            using var zip = new ZipFile(zipFile) { Password = password };
            foreach (ZipEntry entry in zip)
                Extract(zip, entry, folder);
        });

    public static byte[]? ZipBytes(byte[] bytes, string? zipFilePath, bool requireReturnData)
    {
        File.WriteAllBytes(TmpUnZippedFilePath, bytes);
        var target = string.IsNullOrEmpty(zipFilePath) ? TmpZippedFilePath : zipFilePath;
        if (!ZipFile(TmpUnZippedFilePath, target))
            throw new IOException($"{target} could not be written.");
        return requireReturnData ? ReadFileByte(target) : null;
    }

    /// <summary>Unpacks in memory, since the app must start on a full disk too.</summary>
    public static byte[] UnZipBytes(byte[] zipped)
    {
        try
        {
            using var zip = new ZipArchive(new MemoryStream(zipped));
            using var entry = zip.GetEntry(ZippedEntryName)?.Open() ?? throw new InvalidDataException(
                $"{TmpUnZippedFilePath}未找到！不是用ZipBytes压缩的文件，不能用UnZipBytes()解压，这2个必须成对调用！");
            using var bytes = new MemoryStream();
            entry.CopyTo(bytes);
            return bytes.ToArray();
        }
        finally
        {
            File.Delete(TmpZippedFilePath);
            File.Delete(TmpUnZippedFilePath);
        }
    }

    static void Extract(ZipFile zip, ZipEntry entry, string folder)
    {
        if (Path.IsPathRooted(UniformSlash(entry.Name)) || CombineWithin(folder, entry.Name) is not { } target)
            return;
        if (entry.IsDirectory)
        {
            Directory.CreateDirectory(target);
            return;
        }
        using var content = zip.GetInputStream(entry);
        using var copy = File.Create(target);
        content.CopyTo(copy);
    }

    static bool Succeeds(Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception failure)
            when (failure is IOException or ZipException or UnauthorizedAccessException or ArgumentException)
        {
            return false;
        }
    }
}
