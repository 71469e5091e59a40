namespace Vesk.App.Practice;

/// <summary>One scrambled file of a lesson: read from the cache, or downloaded into it. It delivers the plain bytes.</summary>
/// <param name="owner">Nothing is delivered once it is gone.</param>
public sealed class LessonFile(Component owner, string id, string name, Action<byte[]> deliver, Action<float>? onProgress = null)
{
    readonly string path = $"{Folder}/{name}";
    bool wasDownloaded;

    /// <summary>The texts that say why a lesson can't begin.</summary>
    public const string UnreadableText = "990750";
    public const string DiskFullText = "990921";

    public static string Folder => $"{UConfig.DataFolder}/caches";

    /// <summary>The one plain track, which every song overwrites.</summary>
    public static string decreptedPath => $"{Folder}/9bacc878fbbaccdaffe1330.dat";

    /// <summary>Whether a name that the server or a setting gave stays inside its folder.</summary>
    public static bool IsPlainName(string name) => !name.Contains("..") && name.IndexOfAny(['/', '\\', '\0']) < 0;

    public void Load()
    {
        if (AtomicFile.TryReadBytes(path) is { } cached)
            Unscramble(cached);
        else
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
        ServerInterface.Instance.GetAudioDataBytes(request);
    }

    void Receive(byte[] scrambled)
    {
        if (owner.IsDestroyed)
            return;
        AtomicFile.TryWrite(path, scrambled);
        Unscramble(scrambled);
    }

    void Unscramble(byte[] bytes)
    {
        EncryptTool.Decrypt(bytes);
        deliver(bytes);
    }
}
