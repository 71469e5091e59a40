namespace Vesk.App.Framework;

/// <summary>The request for one run of the content update: where from, which modules, and whom to tell.</summary>
public sealed partial class HotUpdater
{
    string server = "";
    List<string>? modules;
    Action<string>? onStartOne;
    Action<float>? onProgress;
    Action? onComplete;
    Action<int>? onTotalSize;
    Action<int>? onDownloadedSize;
    Action<string>? onNetFail;
    Action<Exception>? onWriteFileException;

    /// <summary>Tries the failed download again after the delay, unless a retry is already due.</summary>
    public static void Resume(float delay) => Updater.GetInstance().ResumeUpdate(delay);

    public HotUpdater SetServer(string address) => With(out server, address);

    public HotUpdater SetModules(params IEnumerable<string>? names) =>
        With(out modules, names?.Select(name => name.ToLowerInvariant()).ToList() is { Count: > 0 } list ? list : null);

    public HotUpdater SetOnStartOne(Action<string> callback) => With(out onStartOne, callback);

    public HotUpdater SetOnProgress(Action<float> callback) => With(out onProgress, callback);

    public HotUpdater SetOnComplete(Action callback) => With(out onComplete, callback);

    public HotUpdater SetOnTotalSize(Action<int> callback) => With(out onTotalSize, callback);

    public HotUpdater SetOnDownloadSize(Action<int> callback) => With(out onDownloadedSize, callback);

    public HotUpdater SetOnNetFail(Action<string> callback) => With(out onNetFail, callback);

    public HotUpdater SetOnWriteFileException(Action<Exception> callback) => With(out onWriteFileException, callback);

    /// <summary>Ends a run that is still under way.</summary>
    public void Start() => Updater.GetInstance().CheckUpdate(this);

    HotUpdater With<T>(out T setting, T value)
    {
        setting = value;
        return this;
    }
}
