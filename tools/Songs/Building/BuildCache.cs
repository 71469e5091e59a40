using System.Security.Cryptography;
using System.Text;

namespace Vesk.Songs;

/// <summary>Keeps slow results by the hash of what they were made from, for all checkouts and processes of a user.</summary>
public sealed class BuildCache(string root)
{
    static readonly TimeSpan Lifetime = TimeSpan.FromDays(30);
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);
    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(100);

    public static string Hash(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes), 0, 16);

    /// <summary>The folder that <paramref name="make"/> filled for these inputs, now or in an earlier run.</summary>
    /// <param name="inputs">All that the result depends on, with a version number for the code that makes it.</param>
    public string Folder(string kind, IEnumerable<object> inputs, Action<string> make)
    {
        var folder = Path.GetFullPath(Path.Combine(root, kind, Hash(Encoding.UTF8.GetBytes(string.Join('\0', inputs)))));
        if (Directory.Exists(folder))
            return Mark(folder);

        Directory.CreateDirectory(Path.Combine(root, kind));
        using var turn = WaitForTurn(folder + ".lock");
        if (Directory.Exists(folder))
            return folder;
        var draft = folder + ".draft";
        if (Directory.Exists(draft))
            Directory.Delete(draft, recursive: true);
        make(Directory.CreateDirectory(draft).FullName);
        Directory.Move(draft, folder);
        return folder;
    }

    /// <summary>Deletes what no build of any checkout has used for 30 days.</summary>
    public void Sweep()
    {
        var unused = Directory.CreateDirectory(root).GetDirectories().SelectMany(kind => kind.GetFileSystemInfos())
            .Where(entry => entry.LastWriteTimeUtc < DateTime.UtcNow - Lifetime);
        foreach (var entry in unused)
        {
            try
            {
                if (entry is DirectoryInfo folder)
                    folder.Delete(recursive: true);
                else
                    entry.Delete();
            }
            catch (IOException)
            {
                // Another build is deleting it.
            }
        }
    }

    /// <summary>Makes a cached folder appear at another place without copying it.</summary>
    public static void Link(string folder, string place)
    {
        var link = new DirectoryInfo(place);
        if (link.LinkTarget == folder)
            return;
        link.Parent!.Create();
        if (link.LinkTarget != null)
            File.Delete(place);
        else if (link.Exists)
            link.Delete(recursive: true);
        link.CreateAsSymbolicLink(folder);
    }

    /// <summary>Makes a large cached file appear at another place, in one step.</summary>
    public static void LinkFile(string file, string place)
    {
        var link = new FileInfo(place);
        if (link.LinkTarget == file)
            return;
        link.Directory!.Create();
        var draft = File.CreateSymbolicLink(Path.Combine(link.DirectoryName!, $".{Guid.NewGuid():N}"), file);
        File.Move(draft.FullName, place, overwrite: true);
    }

    /// <summary>Copies a cached file unless it is there already; a reader never sees half of it.</summary>
    public static void Copy(string file, string place)
    {
        var (source, target) = (new FileInfo(file), new FileInfo(place));
        if (target.Exists && target.Length == source.Length && target.LastWriteTimeUtc == source.LastWriteTimeUtc)
            return;
        target.Directory!.Create();
        var draft = source.CopyTo(Path.Combine(target.DirectoryName!, $".{Guid.NewGuid():N}"));
        draft.LastWriteTimeUtc = source.LastWriteTimeUtc;
        draft.MoveTo(place, overwrite: true);
    }

    /// <summary>Says that a folder, and whatever its files are links to, is in use.</summary>
    static string Mark(string folder)
    {
        var links = Directory.GetFiles(folder).Select(file => Path.GetDirectoryName(new FileInfo(file).LinkTarget));
        foreach (var used in links.OfType<string>().Where(Directory.Exists).Append(folder))
            Directory.SetLastWriteTimeUtc(used, DateTime.UtcNow);
        return folder;
    }

    /// <summary>Whoever comes second waits for the first one's result instead of making it again.</summary>
    static FileStream WaitForTurn(string lockFile)
    {
        for (var waited = TimeSpan.Zero; ; waited += Pause)
        {
            try
            {
                return new FileStream(lockFile, FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            }
            catch (IOException) when (waited < Patience && File.Exists(lockFile))
            {
                Thread.Sleep(Pause);
            }
        }
    }
}
