namespace Vesk.Protocol;

/// <summary>
/// How the server tells a running media build what a learner is waiting for, and learns how far it is. An order is an empty file
/// that bears the name of the song, exercise or video; what is being made has a file as long as its percentage, and a longer one
/// while the disk has no room for it.
/// </summary>
public sealed class MediaOrders(string mediaFolder)
{
    const int Whole = 100;

    static readonly TimeSpan RetryPause = TimeSpan.FromMilliseconds(5);
    static readonly Lock Asking = new();

    readonly string folder = Path.Combine(mediaFolder, "orders");
    readonly string making = Path.Combine(mediaFolder, "making");
    readonly string failed = Path.Combine(mediaFolder, "failed");
    readonly string sign = Path.Combine(mediaFolder, "orders.lock");

    /// <summary>Whether a build is at work. The system releases its lock however it ends.</summary>
    public bool AreTaken
    {
        get
        {
            try
            {
                // Whoever asks holds the lock for a moment, and would pass for a build if another asked meanwhile.
                lock (Asking)
                    File.Open(sign, FileMode.Open, FileAccess.Read, FileShare.None).Dispose();
                return false;
            }
            catch (IOException failure)
            {
                return failure is not (FileNotFoundException or DirectoryNotFoundException);
            }
        }
    }

    /// <summary>Lets the server know, until the result is disposed, that waiting is worthwhile.</summary>
    public IDisposable BeginTaking()
    {
        Directory.CreateDirectory(folder);
        foreach (var signs in new[] { making, failed })
            Array.ForEach(Directory.CreateDirectory(signs).GetFiles(), file => file.Delete());
        for (var attemptsLeft = 100; ; attemptsLeft--)
        {
            try
            {
                return File.Open(sign, FileMode.OpenOrCreate, FileAccess.Read, FileShare.Read);
            }
            catch (IOException) when (attemptsLeft > 0)
            {
                // The server was just asking.
                Thread.Sleep(RetryPause);
            }
        }
    }

    public void Place(string name)
    {
        try
        {
            File.WriteAllBytes(Path.Combine(folder, name), []);
        }
        catch (UnauthorizedAccessException)
        {
            // The build is another user's, and comes to it in its turn.
        }
    }

    /// <summary>From 0 to 1; 0 as well for what waits for its turn.</summary>
    public double ProgressOf(string name) => PercentOf(name) is <= Whole and var percent ? percent / (double)Whole : 0;

    public bool LacksRoom(string name) => PercentOf(name) > Whole;

    public void Report(string name, double progress)
    {
        using var file = File.OpenWrite(Path.Combine(making, name));
        file.SetLength((long)(Whole * progress));
    }

    /// <summary>It is made as soon as the disk has room.</summary>
    public void ReportNoRoom(string name) => Report(name, 2);

    /// <summary>Until the next build there is no use in waiting for it.</summary>
    public void GiveUp(string name) => File.WriteAllBytes(Path.Combine(failed, name), []);

    public bool IsGivenUp(string name) => File.Exists(Path.Combine(failed, name));

    /// <summary>The names ordered since the last call.</summary>
    public string[] Take()
    {
        var orders = Directory.GetFiles(folder);
        Array.ForEach(orders, File.Delete);
        return Array.ConvertAll(orders, order => Path.GetFileName(order));
    }

    long PercentOf(string name) => new FileInfo(Path.Combine(making, name)) is { Exists: true, Length: var percent } ? percent : 0;
}
