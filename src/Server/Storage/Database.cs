using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Vesk.Server;

/// <summary>The data file. Transactions take turns here, because SQLite's own lock sleeps too long between tries.</summary>
sealed class Database : IDisposable
{
    static readonly TimeSpan PauseAfterFailedCopy = TimeSpan.FromMinutes(1);

    readonly SemaphoreSlim turn = new(1);
    readonly string folder;
    readonly ServerClock clock;
    readonly DataCopies copies;
    readonly DiskReserve reserve;
    readonly Sql sql;

    bool isCopyDue;
    DateTimeOffset copiedAt;
    Task<bool> copying = Task.FromResult(true);

    Database(string path, DataCopies copies, DiskReserve reserve, ServerClock clock)
    {
        folder = Path.GetDirectoryName(path)!;
        this.clock = clock;
        this.copies = copies;
        this.reserve = reserve;
        sql = Connect(path);
    }

    public static Database Open(string path, DiskReserve reserve, ServerClock clock, ServerLog log)
    {
        var copies = new DataCopies(path, clock, log);
        var repaired = path + ".repaired";
        if (!File.Exists(path) && File.Exists(repaired))
        {
            // The server was killed between setting the damaged file aside and putting this one in its place.
            File.Move(repaired, path);
        }

        if (new FileInfo(path) is not { Exists: true, Length: > 0 } && copies.LastWhole is not null)
            return Rescue("It is missing or empty.");

        if (copies.HaveOtherTables())
            return Rescue("Its list of tables has changed.");

        try
        {
            return new Database(path, copies, reserve, clock);
        }
        catch (SqliteException error) when (!IsDamage(error) && reserve.Release())
        {
            // Even a file that is only read needs some room beside it.
            return new Database(path, copies, reserve, clock);
        }
        catch (SqliteException error) when (IsDamage(error))
        {
            return Rescue(error.Message);
        }

        Database Rescue(string finding)
        {
            log.Write($"The data file is damaged: {finding}");
            OwnerOnly.Touch(path);
            var outcome = Salvage.Run(path, copies.LastWhole, repaired, clock.Now);
            log.Write($"It is kept as {copies.SetAside()}. {outcome.Simplified.ReplaceLineEndings("")}");
            File.Move(repaired, path);

            var database = new Database(path, copies, reserve, clock);
            database.Transact(sql => Notices.Add(sql, outcome));
            return database;
        }
    }

    public async Task<T> TransactAsync<T>(Func<Sql, T> work)
    {
        await turn.WaitAsync().ConfigureAwait(false);
        try
        {
            return sql.InTransaction(work);
        }
        catch (SqliteException error) when (FullDisk.HasCaused(error, folder) && reserve.Release())
        {
            return sql.InTransaction(work);
        }
        finally
        {
            BeginCopyIfDue();
            turn.Release();
        }
    }

    public Task TransactAsync(Action<Sql> work) => TransactAsync(each =>
    {
        work(each);
        return true;
    });

    public T Transact<T>(Func<Sql, T> work) => TransactAsync(work).GetAwaiter().GetResult();

    public void Transact(Action<Sql> work) => TransactAsync(work).GetAwaiter().GetResult();

    /// <summary>
    /// Has the file copied after the current transaction, for the day when it can't be read. Nobody waits meanwhile.
    /// </summary>
    public void CopyAfterwards() => isCopyDue = true;

    /// <summary>Removes all that still holds what the current transaction deletes.</summary>
    public void RemoveCopies() => copies.RemoveAll();

    public void Dispose()
    {
        turn.Wait();

        // A copy can't begin while the file is being closed.
        copying.Wait();
        sql.Dispose();
        turn.Release();
    }

    static bool IsDamage(SqliteException error) =>
        error.SqliteErrorCode is SQLITE_CORRUPT or SQLITE_NOTADB || error.SqliteExtendedErrorCode == SQLITE_IOERR_READ;

    static Sql Connect(string path)
    {
        OwnerOnly.Touch(path);
        var sql = new Sql(path);
        try
        {
            sql.Check();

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

    void BeginCopyIfDue()
    {
        var hasFailed = copying is { IsCompleted: true, Result: false };
        if (isCopyDue || (hasFailed && (clock.Now - copiedAt).Duration() > PauseAfterFailedCopy))
        {
            isCopyDue = false;
            copiedAt = clock.Now;
            copying = copying.ContinueWith(_ => copies.TryAdd(), TaskScheduler.Default);
        }
    }
}
