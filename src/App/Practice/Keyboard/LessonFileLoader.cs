using System.Text;
using Vesk.App.Notation;
using Vesk.Hearing;

namespace Vesk.App.Practice;

/// <summary>Brings a script the files of its lesson, ready for use. Nothing arrives once the panel is gone.</summary>
[Scriptable]
public sealed class LessonFileLoader : Component
{
    /// <summary>
    /// Called with the id of the text that says why, for a file that can't be had or is damaged even when it comes fresh from the
    /// server, and for one that finds no room on the disk.
    /// </summary>
    public Action<string>? onFailure;

    readonly HashSet<string> plainTracks = [];

    public void Json(string id, string hash, Action<JsonTree> deliver) =>
        Load(id, hash, bytes => JsonTree.Parse(Encoding.UTF8.GetString(bytes)) is { IsObject: true } json ? json : null, deliver);

    public void Picture(string id, string hash, Action<Texture> deliver) =>
        Load(id, hash, bytes => Texture.Decode(bytes), deliver);

    /// <summary>Delivers what a <see cref="LyricStrip"/> takes.</summary>
    public void Words(string id, string hash, Action<string> deliver) => Load(id, hash, IfReadable, deliver);

    /// <summary>Delivers the path of a plain copy, which lasts as long as the panel.</summary>
    public void Track(string id, string hash, Action<string> deliver) => Load(id, hash, IfPlayable, bytes =>
    {
        var path = Path.Combine(LessonFile.Folder, $"{id}.mp3");
        plainTracks.Add(path);
        if (LessonFile.TryStore(path, bytes))
            deliver(path);
        else
            GiveUp(id, Disk.NotSavedText);
    });

    protected override void OnDestroy()
    {
        foreach (var path in plainTracks)
            AtomicFile.TryDelete(path);
    }

    static string? IfReadable(byte[] bytes)
    {
        var words = Encoding.UTF8.GetString(bytes);
        try
        {
            return new KSC().Parse(words, Logger.Warn).Add.Count > 0 ? words : null;
        }
        catch (FormatException)
        {
            return null;
        }
    }

    static byte[]? IfPlayable(byte[] bytes)
    {
        try
        {
            SoundFile.Read(bytes);
            return bytes;
        }
        catch (SoundFileException)
        {
            return null;
        }
    }

    /// <param name="read">Runs in the background; gives null for a damaged file.</param>
    void Load<T>(string id, string hash, Func<byte[], T?> read, Action<T> deliver) where T : class
    {
        var name = $"{id}{hash}.dat";
        if (id == "" || !LessonFile.IsPlainName(name))
        {
            GiveUp(id);
            return;
        }

        LessonFile file = null!;
        file = new(this, id, name, bytes => Stage.Background(() => read(bytes), Receive))
        {
            OnFailure = () =>
            {
                if (!IsDestroyed)
                    onFailure?.Invoke(LessonFile.UnreadableText);
            },
        };
        file.Load();

        void Receive(Job<T?> job)
        {
            if (IsDestroyed)
                return;
            if (job is { Error: null, Result: { } content })
                deliver(content);
            else if (!file.Replace())
                GiveUp(id);
        }
    }

    void GiveUp(string id, string textId = LessonFile.UnreadableText)
    {
        AppLog.Error($"The lesson's file \"{id}\" can't be used.");
        onFailure?.Invoke(textId);
    }
}
