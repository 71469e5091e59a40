using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Vesk.Server;

/// <summary>The data file. Transactions take turns here, because SQLite's own lock sleeps too long between tries.</summary>
sealed class Database : IDisposable
{
    /// <summary>Should the file be damaged, learners may lose what they have done in this time.</summary>
    static readonly TimeSpan PauseBetweenCopies = TimeSpan.FromMinutes(5);

    static readonly TimeSpan PauseAfterFailedCopy = TimeSpan.FromMinutes(1);

    static readonly Phrase Repaired = new(
        "保存学习记录的文件坏了一处。\n已经修好，不过可能少了一些记录。",
        "儲存學習紀錄的檔案壞了一處。\n已經修好，不過可能少了一些紀錄。");

    static readonly Phrase Lost = new(
        "保存学习记录的文件坏了，没能修好。\n只好从头开始，旧文件还留着。",
        "儲存學習紀錄的檔案壞了，沒能修好。\n只好從頭開始，舊檔案還留著。");

    readonly SemaphoreSlim turn = new(1);
    readonly string path;
    readonly string folder;
    readonly DiskReserve reserve;
    readonly ServerClock clock;
    readonly ServerLog log;
    readonly DataCopies copies;

    Sql sql;

    /// <summary>Whether a copy has come upon damage. The next request begins with the repair.</summary>
    volatile bool isDamaged;

    bool isCopyDue;

    /// <summary>Whether the last copy may lack anything but log records.</summary>
    bool hasChanged;

    DateTimeOffset copiedAt;
    Task<bool> copying = Task.FromResult(true);

    public Database(string path, DiskReserve reserve, ServerClock clock, ServerLog log)
    {
        this.path = path;
        folder = Path.GetDirectoryName(path)!;
        this.reserve = reserve;
        this.clock = clock;
        this.log = log;
        copies = new DataCopies(path, clock);
        sql = Open();
        copiedAt = clock.Now;
    }

    /// <param name="isLog">No learner would miss what is written, so that it needs no copy.</param>
    public async Task<T> TransactAsync<T>(Func<Sql, T> work, bool isLog = false)
    {
        await turn.WaitAsync().ConfigureAwait(false);
        try
        {
            if (isDamaged)
                Reopen();

            var changesBefore = sql.Changes;
            var result = Run(work);
            hasChanged |= !isLog && sql.Changes != changesBefore;
            return result;
        }
        finally
        {
            BeginCopyIfDue();
            turn.Release();
        }
    }

    public Task TransactAsync(Action<Sql> work, bool isLog = false)
    {
        return TransactAsync(Work, isLog);

        bool Work(Sql each)
        {
            work(each);
            return true;
        }
    }

    public T Transact<T>(Func<Sql, T> work) => TransactAsync(work).GetAwaiter().GetResult();

    public void Transact(Action<Sql> work) => TransactAsync(work).GetAwaiter().GetResult();

    /// <summary>Has the file copied after the current transaction, however young the last copy is. Nobody waits meanwhile.</summary>
    public void CopyAfterwards() => isCopyDue = true;

    /// <summary>Removes all that still holds what the current transaction deletes.</summary>
    public void RemoveCopies() => copies.RemoveAll();

    public void Dispose()
    {
        turn.Wait();
        var hasCopied = copying.GetAwaiter().GetResult();
        sql.Dispose();
        if (!isDamaged && (isCopyDue || hasChanged || !hasCopied))
            TryCopy();

        turn.Release();
    }

    static bool IsDamage(SqliteException error) =>
        error.SqliteErrorCode is SQLITE_CORRUPT or SQLITE_NOTADB || error.SqliteExtendedErrorCode == SQLITE_IOERR_READ;

    /// <summary>Opens the file or, should it be damaged, the newest whole copy in its place.</summary>
    Sql Open()
    {
        if (new FileInfo(path) is not { Exists: true, Length: > 0 } && copies.LastWhole is not null)
            return Repair("It is missing or empty.");

        try
        {
            return Connect();
        }
        catch (SqliteException error) when (IsDamage(error))
        {
            return Repair(error.Message);
        }
    }

    Sql Repair(string finding)
    {
        log.Write($"The data file is damaged: {finding}");
        var copy = copies.LastWhole;
        log.Write($"It is kept as {copies.SetAside()}.");
        if (copy is not null)
            File.Move(copy, path);

        var repaired = Connect();
        Notices.Add(repaired, copy is null ? Lost : Repaired);
        isCopyDue = true;
        return repaired;
    }

    Sql Connect()
    {
        try
        {
            return Connect(path);
        }
        catch (SqliteException error) when (!IsDamage(error) && reserve.Release())
        {
            // Even a file that is only read needs some room beside it.
            return Connect(path);
        }
    }

    static Sql Connect(string path)
    {
        OwnerOnly.Touch(path);
        var sql = new Sql(path);
        try
        {
            DataCopies.Check(sql);

            // With a write-ahead log, a commit survives the end of the process without waiting for the disk. Deleted accounts
            // leave nothing in unused corners of the file.
            sql.RunScript(
                "pragma journal_mode = wal; pragma synchronous = normal; pragma foreign_keys = on; pragma secure_delete = on");
            Migrations.Apply(sql, path);
            return sql;
        }
        catch
        {
            sql.Dispose();
            throw;
        }
    }

    /// <summary>Without this, all later work would go into a file that the next start sets aside.</summary>
    void Reopen()
    {
        // Should anything fail here, the next request tries again.
        isDamaged = true;

        // Windows renames no file that is being copied.
        copying.Wait();
        sql.Dispose();
        sql = Open();
        isDamaged = false;
    }

    T Run<T>(Func<Sql, T> work)
    {
        try
        {
            return sql.InTransaction(work);
        }
        catch (SqliteException error) when (FullDisk.HasCaused(error, folder) && reserve.Release())
        {
            return sql.InTransaction(work);
        }
        catch (SqliteException error) when (IsDamage(error))
        {
            Reopen();
            return sql.InTransaction(work);
        }
    }

    void BeginCopyIfDue()
    {
        var hasFailed = copying is { IsCompleted: true, Result: false };
        var pause = hasFailed ? PauseAfterFailedCopy : PauseBetweenCopies;
        var isOld = (clock.Now - copiedAt).Duration() > pause;
        if (!isDamaged && (isCopyDue || (isOld && (hasChanged || hasFailed))))
        {
            isCopyDue = false;
            hasChanged = false;
            copiedAt = clock.Now;
            copying = copying.ContinueWith(_ => TryCopy(), TaskScheduler.Default);
        }
    }

    /// <summary>Returns whether there is a new copy now.</summary>
    bool TryCopy()
    {
        try
        {
            copies.Add();
            return true;
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            if (error is SqliteException failure && IsDamage(failure))
                isDamaged = true;

            log.Write($"The data could not be copied: {error.Message}");
            return false;
        }
    }
}
