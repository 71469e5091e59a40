namespace Vesk.Server;

/// <summary>All that a running server has open, shared by its requests.</summary>
sealed class Backend : IDisposable
{
    static readonly TimeSpan LogLifetime = TimeSpan.FromDays(30);

    readonly SettingsFile settings;

    DateOnly caughtUpOn;

    public Backend(ServerOptions options, ServerClock clock, string origin, Lazy<string> privateKey, Task<Worlds> worlds)
    {
        Options = options;
        Clock = clock;
        Origin = origin;
        Log = new ServerLog(options.DataFolder, clock);

        var keys = Task.Run(() => KeyRing.Open(options.DataFolder, privateKey));
        try
        {
            Media = new MediaLibrary(options.MediaFolder);
            Uploads = new UploadStore(options.DataFolder);
            settings = new SettingsFile(options.DataFolder, Log);
            var reserve = new DiskReserve(options.DataFolder);
            Database = new Database(Path.Combine(options.DataFolder, "vesk.db"), reserve, clock, Log);
            reserve.Fill();
            Database.Transact(DropOldRecords);
            Database.Transact(Uploads.DeleteObsolete);
            Worlds = worlds.GetAwaiter().GetResult();
            foreach (var problem in WorldCheck.Run(Worlds))
                Log.Write(problem.ToString());

            Keys = keys.GetAwaiter().GetResult();
        }
        catch
        {
            Database?.Dispose();
            // The folder is free for another server only when nothing writes there any more.
            Task.WaitAny(keys);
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

    /// <summary>Runs for each new learner, so that tests and the driver can put them further along.</summary>
    public Action<Learner> Prepare { get; set; } = _ => { };

    public Settings Settings => settings.Read();

    /// <summary>
    /// With the first call of a run and of a day, lets the invented learners catch up with the calendar and copies the data.
    /// </summary>
    public async Task CatchUpAsync()
    {
        if (caughtUpOn != Clock.Today)
            await Database.TransactAsync(CatchUp);
    }

    public void Dispose()
    {
        LogQueue.Dispose();
        Database.Dispose();
    }

    void CatchUp(Sql sql)
    {
        if (caughtUpOn != Clock.Today)
        {
            Rivals.Practise(sql, Worlds, Clock.Now);
            caughtUpOn = Clock.Today;
            Database.CopyAfterwards();
        }
    }

    void DropOldRecords(Sql sql)
    {
        sql.Run(
            $"delete from handled_requests where rowid <= (select max(rowid) from handled_requests) - {HandledRequests.Count}");
        sql.Run($"delete from logs where time < {Clock.Now - LogLifetime}");
    }
}
