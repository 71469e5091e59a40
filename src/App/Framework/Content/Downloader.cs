namespace Vesk.App.Framework;

/// <summary>One download at a time. After three failed tries, all downloads of the run go to the backup host.</summary>
public sealed class Downloader
{
    const int TriesBeforeBackup = 3;
    const double TimeLimit = 15;

    string url = "";
    WebRequest? www;
    double startTime;

    public int triedTimes { get; private set; }

    public bool isFinished => www is { IsDone: true } && !isError;

    public bool isError => !string.IsNullOrEmpty(www?.Error);

    static Hosts Run => Stage.Current.Shared<Hosts>();

    /// <summary>The hosts are settings of the deployment. The local server answers under both of the default names.</summary>
    public static string TransformUrl(string url) =>
        Run.UseBackup ? url.Replace(Host("ResHost", "127.0.0.1"), Host("ResBackupHost", "localhost")) : url;

    public void Start(string url)
    {
        this.url = url;
        triedTimes = 1;
        startTime = Stage.Current.Clock.Time;
        Request();
    }

    public void Redownload()
    {
        Run.UseBackup |= ++triedTimes > TriesBeforeBackup;
        Request();
    }

    public void Abort() => www?.Abort();

    public float GetDownloaded() => www?.ReceivedBytes ?? 0;

    public bool isOverTime() => Stage.Current.Clock.Time - startTime > TimeLimit;

    public WebRequest GetWWW() => www ?? throw new InvalidOperationException("No download has been started.");

    static string Host(string key, string fallback) => UConfig.Config[key].Text is { Length: > 0 } host ? host : fallback;

    void Request()
    {
        Abort();
        www = WebRequest.Get(TransformUrl(url));
    }

    sealed class Hosts
    {
        public bool UseBackup;
    }
}
