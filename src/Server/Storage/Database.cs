using Microsoft.Data.Sqlite;

namespace Vesk.Server;

/// <summary>The data file. Transactions take turns here, because SQLite's own lock sleeps too long between tries.</summary>
internal sealed class Database : IDisposable
{
    private const int SqliteCorrupt = 11;
    private const int SqliteNotADatabase = 26;

    private readonly SemaphoreSlim turn = new(1);
    private readonly Sql sql;

    private Database(Sql sql) => this.sql = sql;

    public static Database Open(string path, ServerLog log)
    {
        try
        {
            return new Database(Connect(path));
        }
        catch (SqliteException error) when (error.SqliteErrorCode is SqliteCorrupt or SqliteNotADatabase)
        {
            log.Write($"The data file is damaged ({error.Message}). It is kept as {SetAside(path)}; a new one begins.");
            return new Database(Connect(path));
        }
    }

    public async Task<T> TransactAsync<T>(Func<Sql, T> work)
    {
        await turn.WaitAsync().ConfigureAwait(false);
        try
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

    public void Dispose()
    {
        turn.Wait();
        sql.Dispose();
        turn.Release();
    }

    private static Sql Connect(string path)
    {
        OwnerOnly.Touch(path);
        var sql = new Sql(path);
        try
        {
            if (sql.First<string>($"pragma quick_check(1)") is not "ok" and var finding)
            {
                throw new SqliteException(finding, SqliteCorrupt);
            }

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

    private static string SetAside(string path)
    {
        var aside = $"{path}.damaged-{Ids.New()}";
        foreach (var suffix in new[] { "", "-wal", "-shm" }.Where(suffix => File.Exists(path + suffix)))
        {
            File.Move(path + suffix, aside + suffix);
        }

        return Path.GetFileName(aside);
    }
}
