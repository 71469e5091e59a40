namespace Vesk.Server;

/// <summary>All that a running server has open, shared by its requests.</summary>
internal sealed class Backend : IDisposable
{
    private static readonly TimeSpan LogLifetime = TimeSpan.FromDays(30);

    private DateOnly rivalsPractisedOn;

    public Backend(ServerOptions options, ServerClock clock, string origin, Lazy<string> privateKey, Task<Worlds> worlds)
    {
        Options = options;
        Clock = clock;
        Origin = origin;
        Log = new ServerLog(options.DataFolder, clock);

        var keys = Task.Run(() => KeyRing.Open(options.DataFolder, privateKey));
        Media = new MediaLibrary(options.MediaFolder);
        Uploads = new UploadStore(options.DataFolder);
        Settings.WriteIfMissing(options.DataFolder);
        Database = Database.Open(Path.Combine(options.DataFolder, "vesk.db"), Log);
        try
        {
            Database.Transact(DropOldRecords);
            Worlds = worlds.GetAwaiter().GetResult();
            foreach (var problem in WorldCheck.Run(Worlds))
            {
                Log.Write(problem.ToString());
            }

            Keys = keys.GetAwaiter().GetResult();
        }
        catch
        {
            Database.Dispose();
            throw;
        }

        LogQueue = new WriteQueue(Database, Log);
    }

    public ServerOptions Options { get; }

    public ServerClock Clock { get; }

    /// <summary>Scheme, host and port, without a closing slash.</summary>
    public string Origin { get; }

    public ServerLog Log { get; }

    public Worlds Worlds { get; }

    public KeyRing Keys { get; }

    public MediaLibrary Media { get; }

    public UploadStore Uploads { get; }

    public Database Database { get; }

    public WriteQueue LogQueue { get; }

    /// <summary>Steps of the guided tours that a new learner is spared, beyond those that no learner gets.</summary>
    public IReadOnlyList<string> SparedSteps { get; set; } = [];

    /// <summary>Read afresh each time, so that an operator's change counts at once.</summary>
    public Settings Settings => Settings.Read(Options.DataFolder);

    /// <summary>Lets the invented learners catch up with the calendar; costs nothing after the first call of a day.</summary>
    public async Task CatchUpAsync()
    {
        var today = Clock.Today;
        if (rivalsPractisedOn != today)
        {
            await Database.TransactAsync(sql => Rivals.Practise(sql, Worlds, Clock.Now));
            rivalsPractisedOn = today;
        }
    }

    public void Dispose()
    {
        LogQueue.Dispose();
        Database.Dispose();
    }

    private void DropOldRecords(Sql sql)
    {
        sql.Run($"delete from handled_requests where time < {Clock.Now - HandledRequests.Lifetime}");
        sql.Run($"delete from logs where time < {Clock.Now - LogLifetime}");
    }
}
