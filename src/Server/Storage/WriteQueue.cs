/*
 * Queues writes in memory for one background task, which passes them to the database one by one in
 * order of arrival. Add returns before its write has run, so a failure shows only in the log.
 */
using System.Threading.Channels;
using Microsoft.Data.Sqlite;

namespace Vesk.Server;

/// <summary>Writes log records after their request has been answered: the app waits only a moment for the log server.</summary>
sealed class WriteQueue : IDisposable
{
    readonly Channel<Action<Sql>> writes = Channel.CreateUnbounded<Action<Sql>>();
    readonly Task writing;

    public WriteQueue(Database database, ServerLog log) => writing = Task.Run(() => WriteAllAsync(database, log));

    public void Add(FormattableString statement) => Add(sql => sql.Run(statement));

    public void Add(Action<Sql> write) => writes.Writer.TryWrite(write);

    public void Dispose()
    {
        // Must precede the wait: the loop ends only when the channel is complete and empty.
        writes.Writer.Complete();
        writing.Wait();
    }

    async Task WriteAllAsync(Database database, ServerLog log)
    {
        await foreach (var write in writes.Reader.ReadAllAsync())
        {
            // Caught inside the loop, so that one lost record does not stop those after it.
            try
            {
                await database.TransactAsync(write, isLog: true);
            }
            catch (SqliteException error)
            {
                log.Write($"A log record was lost: {error.Message}");
            }
        }
    }
}
