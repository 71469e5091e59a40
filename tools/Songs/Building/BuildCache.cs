using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Keeps slow results by the hash of what they were made from, for all checkouts and processes of a user.</summary>
public sealed partial class BuildCache(string root)
{
    static readonly TimeSpan Lifetime = TimeSpan.FromDays(30);
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);
    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(100);

    /// <summary>Some USB sticks keep no finer times.</summary>
    static readonly TimeSpan TimeGrain = TimeSpan.FromSeconds(2);

    readonly DateTime opened = DateTime.UtcNow;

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
        Discard(draft);
        try
        {
            make(Directory.CreateDirectory(draft).FullName);
            Array.ForEach(Directory.GetFiles(draft), Flush);
            Directory.Move(draft, folder);
        }
        finally
        {
            // What is half made takes room, perhaps the last there was.
            Discard(draft);
        }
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
        // What this build has used may bear the time of a clock that has been set right meanwhile.
        var now = DateTime.UtcNow;
        var oldest = (now < opened ? now : opened) - Lifetime;
        var unused = Directory.CreateDirectory(root).GetDirectories().SelectMany(kind => kind.GetFileSystemInfos())
            .Where(entry => entry.LastWriteTimeUtc < oldest);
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

    /// <summary>
    /// Puts a large cached file at another place, in one step. There it outlasts the cache, and others can read it. Both may be the
    /// same file, so neither is ever written to.
    /// </summary>
    public static void LinkFile(string file, string place)
    {
        var cached = new FileInfo(file);
        var placed = new FileInfo(place);
        if (placed.Exists && placed.Length == cached.Length
            && (placed.LastWriteTimeUtc - cached.LastWriteTimeUtc).Duration() <= TimeGrain)
        {
            return;
        }

        var draft = Path.Combine(Directory.CreateDirectory(placed.DirectoryName!).FullName, $".{Guid.NewGuid():N}");
        try
        {
            // Between two disks, and on some drives, there are no such links.
            if (OperatingSystem.IsWindows() || AddName(file, draft) != 0)
            {
                File.Copy(file, draft);
                Flush(draft);
            }
            File.Move(draft, place, overwrite: true);
        }
        finally
        {
            // If another build was quicker, both are names of one file, and moving leaves them as they are.
            File.Delete(draft);
        }
    }

    [LibraryImport("libc", EntryPoint = "link", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int AddName(string file, string name);

    /// <summary>A file that has got its name passes for whole, also after a power cut.</summary>
    static void Flush(string path)
    {
        using var file = File.OpenHandle(path);
        RandomAccess.FlushToDisk(file);
    }

    static void Discard(string draft)
    {
        if (Directory.Exists(draft))
            Directory.Delete(draft, recursive: true);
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
