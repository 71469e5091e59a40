using System.Security.Cryptography;
using System.Text;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Keeps slow results by the hash of what they were made from, for all checkouts and processes of a user.</summary>
public sealed class BuildCache(string root)
{
    static readonly TimeSpan Lifetime = TimeSpan.FromDays(30);
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);
    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(100);

    public static string Hash(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes), 0, 16);

    /// <summary>The folder that <paramref name="make"/> filled for these inputs, now or in an earlier run.</summary>
    /// <param name="inputs">All that the result depends on, with a digest of the code that makes it.</param>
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

    /// <summary>The file of a sound that was rendered from these inputs by today's code, now or in an earlier run.</summary>
    /// <param name="extension">Of its format, ".mp3" or ".wav".</param>
    public string Sound(string kind, string extension, IEnumerable<object> inputs, Func<Sound> render)
    {
        var name = "sound" + extension;
        var folder = Folder(kind, [CodeDigest.OfSound, name, .. inputs],
            draft => SoundFile.Write(Path.Combine(draft, name), render()));
        return Path.Combine(folder, name);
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

    static string Mark(string folder)
    {
        Directory.SetLastWriteTimeUtc(folder, DateTime.UtcNow);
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
