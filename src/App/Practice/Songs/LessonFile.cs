using System.Security.Cryptography;

namespace Vesk.App.Practice;

/// <summary>One scrambled file of a lesson: read from the cache, or downloaded into it. It delivers the plain bytes.</summary>
/// <param name="owner">Nothing is delivered once it is gone.</param>
public sealed class LessonFile(Component owner, string id, string name, Action<byte[]> deliver, Action<float>? onProgress = null)
{
    const int HashDigits = 32;

    readonly string path = $"{Folder}/{name}";

    /// <summary>Runs after the usual box when the server hasn't given the file; if null, the lesson does without the file.</summary>
    public Action? OnFailure { get; init; }

    bool wasDownloaded;

    /// <summary>Says that a lesson can't begin, because its file can't be opened.</summary>
    public const string UnreadableText = "990750";

    public static string Folder => $"{UConfig.DataFolder}/caches";

    /// <summary>The one plain track, which every song overwrites.</summary>
    public static string decreptedPath => $"{Folder}/9bacc878fbbaccdaffe1330.dat";

    /// <summary>Writes a file whole. On a full disk those that have lain in the cache longest make room.</summary>
    public static bool TryStore(string path, byte[] bytes)
    {
        var cached = Directory.CreateDirectory(Folder).GetFiles().Where(file => file.Extension is ".txt" or ".dat")
            .OrderBy(file => file.LastWriteTimeUtc);
        foreach (var file in cached)
        {
            if (!Disk.HasNoRoomFor(bytes.Length))
                break;
            AtomicFile.TryDelete(file.FullName);
        }
        return AtomicFile.TryWrite(path, bytes);
    }

    /// <summary>Whether a name that the server or a setting gave stays inside its folder.</summary>
    public static bool IsPlainName(string name) => !name.Contains("..") && name.IndexOfAny(['/', '\\', '\0']) < 0;

    public void Load()
    {
        if (AtomicFile.TryReadBytes(path) is { } cached)
        {
            var plain = Unscramble(cached);
            if (IsWhole(plain))
            {
                deliver(plain);
                return;
            }
        }
        Download();
    }

    /// <summary>Throws a damaged file away, and fetches it again unless it has just come from the server.</summary>
    /// <returns>False when there is no other copy to try.</returns>
    public bool Replace()
    {
        AtomicFile.TryDelete(path);
        if (wasDownloaded)
            return false;
        Download();
        return true;
    }

    void Download()
    {
        wasDownloaded = true;
        Logger.Log("net", $"staticFileId:{id}");
        var request = new Http_downloadEncoded { staticFileId = id };
        request.SetProgressHandle(share => onProgress?.Invoke(share));
        request.SetRecieveHandle(reply => Receive(reply.contents));
        if (OnFailure is not null)
            request.SetOnFailure(OnFailure);
        ServerInterface.Instance.GetAudioDataBytes(request);
    }

    void Receive(byte[] scrambled)
    {
        if (owner.IsDestroyed)
            return;
        foreach (var outdated in Directory.CreateDirectory(Folder).GetFiles($"{id}*{Path.GetExtension(name)}"))
            AtomicFile.TryDelete(outdated.FullName);
        TryStore(path, scrambled);
        deliver(Unscramble(scrambled));
    }

    /// <summary>The name ends in the hash of the plain content.</summary>
    bool IsWhole(byte[] plain) => Path.GetFileNameWithoutExtension(name)
        .EndsWith(Convert.ToHexStringLower(SHA256.HashData(plain))[..HashDigits], StringComparison.Ordinal);

    static byte[] Unscramble(byte[] bytes)
    {
        EncryptTool.Decrypt(bytes);
        return bytes;
    }
}
