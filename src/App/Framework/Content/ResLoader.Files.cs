using System.Collections;
using System.Text;

namespace Vesk.App.Framework;

public sealed partial class ResLoader
{
    const string LeftOversKey = "leftOverDownloads";

    /// <summary>Downloaded for an older build of the app, but they can't be deleted. The shipped files count in their place.</summary>
    static IEnumerable<string> LeftOvers
    {
        get => StoredSettings.GetString(LeftOversKey).Split('\n', StringSplitOptions.RemoveEmptyEntries);
        set => StoredSettings.SetString(LeftOversKey, string.Join('\n', value));
    }

    public static string GetPersistentPathForBundle(string name) => IOTools.Combine(UConfig.BundlesFolder, name);

    public static string GetStreamingPathForBundle(string name) =>
        IOTools.Combine(IOTools.Combine(UConfig.ContentFolder, UConfig.BundlesPlatform), name);

    /// <summary>One archive, uncounted. A downloaded copy that is damaged gives way to the shipped one.</summary>
    public static Archive? PriorityLoadAB(string name)
    {
        if (UConfig.EnableUpdate && FindDownload(name) is { } downloaded)
        {
            if (ReadArchive(name, downloaded) is { } archive)
                return archive;
            ForgetDownload(name);
        }
        return ReadArchive(name, GetStreamingPathForBundle(name));
    }

    /// <summary>Takes a damaged file from the list of those that are there, so that the next start fetches it again.</summary>
    [NotScriptable]
    public static void ForgetDownload(string name)
    {
        if (AtomicFile.TryRead(UConfig.FileList_PersistentPath) is not { } list)
            return;
        var file = GetPersistentPathForBundle(name);
        var others = IOTools.ParseDescriptions(list).FindAll(entry => GetPersistentPathForBundle(entry.getPath()) != file);
        AtomicFile.TryWrite(UConfig.FileList_PersistentPath, HotUpdater.Updater.Format2FileList(others));
    }

    /// <summary>
    /// Hands over a downloaded file at once, a shipped one when it is read; no bytes when there is neither. A downloaded one that
    /// can't be read gives way to the shipped one.
    /// </summary>
    [NotScriptable]
    public Routine PriorityLoadBytes(string path, Action<byte[]> onRead) => StartRoutine(ReadPreferred(path, onRead));

    public static Routine PriorityLoadFileList(Action<string> onRead)
    {
        Logger.Log("launch", File.Exists(UConfig.FileList_PersistentPath)
            ? $"load from persistent {UConfig.FileList_PersistentPath}"
            : $"load from streamingassets:{IOTools.Combine(UConfig.GetStreamingAssetsPlatformUrl(), UConfig.FileList)}");
        return GetInstance().PriorityLoadBytes(UConfig.FileList, bytes => onRead(Encoding.UTF8.GetString(bytes)));
    }

    /// <summary>After an update of the app, its shipped files replace their downloaded copies.</summary>
    public static void ClearAll(string streamingText)
    {
        if (!File.Exists(UConfig.FileList_PersistentPath))
            return;
        var shipped = IOTools.ParseDescriptions(streamingText);
        var persisted = IOTools.ParseDescriptions(AtomicFile.TryRead(UConfig.FileList_PersistentPath));
        // A list that can't be read doesn't tell what was downloaded.
        var merged = MergeDes(persisted.Count > 0 ? persisted : shipped, shipped);
        var text = HotUpdater.Updater.Format2FileList(merged);
        AtomicFile.TryWrite(UConfig.FileList_PersistentPath, text);
        ParseAtlas(merged);
        Logger.Log(Tag, $"filelist:{text}");
    }

    [NotScriptable]
    public static List<BundleDes> MergeDes(List<BundleDes> prevFiles, List<BundleDes> newFiles)
    {
        var shipped = newFiles.Select(entry => entry.getPath()).ToHashSet();
        var isReplaced = prevFiles.ToLookup(entry => shipped.Contains(entry.getPath()));
        foreach (var entry in isReplaced[true])
            DeleteBundle(entry.getPath());
        return [.. newFiles, .. isReplaced[false]];
    }

    [NotScriptable]
    public static void DeleteBundle(string path)
    {
        if (IOTools.CombineWithin(UConfig.BundlesFolder, path) is not { } file || !File.Exists(file))
            return;
        if (AtomicFile.TryDelete(file))
            Logger.Log(Tag, $"delete:{path}");
        else
            LeftOvers = LeftOvers.Append(path).Distinct();
    }

    /// <summary>Whatever held them may have let go.</summary>
    [NotScriptable]
    public static void DeleteLeftOvers()
    {
        var paths = LeftOvers.ToList();
        LeftOvers = [];
        paths.ForEach(DeleteBundle);
    }

    [NotScriptable]
    public static string? FindDownload(string name)
    {
        var file = GetPersistentPathForBundle(name);
        return File.Exists(file) && !LeftOvers.Select(GetPersistentPathForBundle).Contains(file) ? file : null;
    }

    /// <summary>A file has been downloaded for this build.</summary>
    internal static void Renew(string path) => LeftOvers = LeftOvers.Where(leftOver => leftOver != path);

    internal static Archive? ReadArchive(string name, string file) =>
        File.Exists(file) ? OpenArchive(name, file, () => File.ReadAllBytes(file)) : null;

    internal static Archive? OpenArchive(string name, string file, Func<byte[]> read)
    {
        try
        {
            return new Archive(name, read(), Library);
        }
        catch (Exception failure) when (failure is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            Stage.Current.Warn($"The archive {file} can't be used: {failure.Message}");
            return null;
        }
    }

    IEnumerator ReadPreferred(string path, Action<byte[]> onRead)
    {
        if (FindDownload(path) is { } downloaded)
        {
            if (AtomicFile.TryReadBytes(downloaded) is { } content)
            {
                onRead(content);
                yield break;
            }
            ForgetDownload(path);
        }
        var shipped = GetStreamingPathForBundle(path);
        var reading = Stage.Background(() => File.ReadAllBytes(shipped));
        yield return reading;
        if (reading.Error is { } failure)
            Stage.Warn($"{shipped} can't be read: {failure.Message}");
        onRead(reading.Error is null ? reading.Result : []);
    }
}
