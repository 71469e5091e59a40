using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Vesk.Server;

/// <summary>The data file. Transactions take turns here, because SQLite's own lock sleeps too long between tries.</summary>
sealed class Database : IDisposable
{
    const string CopySuffix = ".copy";

    readonly SemaphoreSlim turn = new(1);
    readonly string path;
    readonly DiskReserve reserve;
    readonly Sql sql;

    Database(string path, DiskReserve reserve)
    {
        this.path = path;
        this.reserve = reserve;
        sql = Connect(path);
    }

    public static Database Open(string path, DiskReserve reserve, ServerClock clock, ServerLog log)
    {
        var repaired = path + ".repaired";
        if (!File.Exists(path) && File.Exists(repaired))
        {
            // The server was killed between setting the damaged file aside and putting this one in its place.
            File.Move(repaired, path);
        }

        try
        {
            return new Database(path, reserve);
        }
        catch (SqliteException error) when (!Salvage.IsDamage(error) && reserve.Release())
        {
            // Even a file that is only read needs some room beside it.
            return new Database(path, reserve);
        }
        catch (SqliteException error) when (Salvage.IsDamage(error))
        {
            log.Write($"The data file is damaged: {error.Message}");
            var outcome = Salvage.Run(path, path + CopySuffix, repaired, clock.Now);
            log.Write($"It is kept as {SetAside(path)}. {outcome.Simplified.ReplaceLineEndings("")}");
            if (File.Exists(repaired))
                File.Move(repaired, path);

            var database = new Database(path, reserve);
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
        catch (SqliteException error) when (error.SqliteErrorCode == SQLITE_FULL && reserve.Release())
        {
            return sql.InTransaction(work);
        }
        finally
        {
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

    /// <summary>Puts a copy beside the file, for the day when that can't be read. Nobody waits meanwhile.</summary>
    public void KeepCopy()
    {
        var draft = path + CopySuffix + ".new";
        try
        {
            OwnerOnly.Touch(draft);
            using (var source = new Sql(path))
            using (var copy = new Sql(draft))
            {
                source.CopyTo(copy);
                copy.RunScript("pragma journal_mode = delete");
                Check(copy);
            }

            File.Move(draft, path + CopySuffix, overwrite: true);
        }
        finally
        {
            File.Delete(draft);
        }
    }

    public void Dispose()
    {
        turn.Wait();
        sql.Dispose();
        turn.Release();
    }

    static Sql Connect(string path)
    {
        OwnerOnly.Touch(path);
        var sql = new Sql(path);
        try
        {
            Check(sql);

            // With a write-ahead log, a commit survives the end of the process without waiting for the disk.
            sql.RunScript("pragma journal_mode = wal; pragma synchronous = normal; pragma foreign_keys = on");
            Migrations.Apply(sql, path);
            return sql;
        }
        catch
        {
            sql.Dispose();
            throw;
        }
    }

    static void Check(Sql sql)
    {
        if (sql.First<string>($"pragma quick_check(1)") is not "ok" and var finding)
            throw new SqliteException(finding, SQLITE_CORRUPT);
    }

    /// <summary>The file itself goes last: until then, the next start begins the repair anew.</summary>
    static string SetAside(string path)
    {
        var aside = $"{path}.damaged-{Ids.New()}";
        foreach (var suffix in new[] { "-wal", "-shm", "" }.Where(suffix => File.Exists(path + suffix)))
            File.Move(path + suffix, aside + suffix);

        return Path.GetFileName(aside);
    }
}
