using System.Collections.Concurrent;
using Vesk.App.Framework;

namespace Vesk.Pack;

/// <summary>A file that was packed: the key of its sources, the digest of its bytes, and its size.</summary>
sealed record PackedFile(string Key, string Hash, long Size);

/// <summary>The folder of packed content, in which only those files are written whose sources changed.</summary>
sealed class OutputFolder
{
    readonly string root;
    readonly string ledger;
    readonly Dictionary<string, PackedFile> before = [];
    readonly ConcurrentDictionary<string, PackedFile> files = new();
    int written;

    public OutputFolder(string root)
    {
        this.root = root;
        ledger = Path.Combine(root, ".packed");
        foreach (var line in File.Exists(ledger) ? File.ReadAllLines(ledger) : [])
        {
            if (line.Split('\t') is [var path, var key, var hash, var size])
                before[path] = new PackedFile(key, hash, long.Parse(size));
        }
        // A run that is broken off leaves files behind that the ledger doesn't describe.
        if (before.Count > 0)
            File.Delete(ledger);
    }

    public IReadOnlyDictionary<string, PackedFile> Files => files;

    public int Written => written;

    public void Put(string path, byte[] bytes) => Put(path, Digest.Of(bytes), () => bytes);

    public void Put(string path, string key, Func<byte[]> make)
    {
        var file = new FileInfo(Path.Combine(root, path));
        if (before.TryGetValue(path, out var known) && known.Key == key && IsWhole(file, known))
        {
            files[path] = known;
            return;
        }
        var bytes = make();
        ClearTheWay(file);
        AtomicFile.Write(file.FullName, bytes);
        files[path] = new PackedFile(key, Digest.Of(bytes), bytes.Length);
        Interlocked.Increment(ref written);
    }

    /// <summary>Deletes what is no longer made, and notes the rest for the next run.</summary>
    public void Finish()
    {
        foreach (var stale in before.Keys.Except(files.Keys).Select(path => Path.Combine(root, path)).Where(File.Exists))
            File.Delete(stale);
        Directory.CreateDirectory(Path.GetDirectoryName(ledger)!);
        File.WriteAllLines(ledger, files.Select(file => $"{file.Key}\t{file.Value.Key}\t{file.Value.Hash}\t{file.Value.Size}"));
    }

    /// <summary>After a power cut a file can be as long as it was, and full of zeros.</summary>
    static bool IsWhole(FileInfo file, PackedFile known)
    {
        if (!file.Exists)
            return false;
        using var stream = file.OpenRead();
        return Digest.Of(stream) == known.Hash;
    }

    /// <summary>When a folder has become an archive or the other way round, the old one stands in the way.</summary>
    void ClearTheWay(FileInfo file)
    {
        lock (files)
        {
            if (Directory.Exists(file.FullName))
                Directory.Delete(file.FullName, recursive: true);
            for (var folder = file.Directory; folder is { Exists: false }; folder = folder.Parent)
            {
                if (File.Exists(folder.FullName))
                    File.Delete(folder.FullName);
            }
        }
    }
}
