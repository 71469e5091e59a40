using System.Threading.Channels;
using Microsoft.Data.Sqlite;

namespace Vesk.Server;

/// <summary>Writes log records after their request has been answered: the app waits only a moment for the log server.</summary>
sealed class WriteQueue : IDisposable
{
    readonly Channel<FormattableString> statements = Channel.CreateUnbounded<FormattableString>();
    readonly Task writing;

    public WriteQueue(Database database, ServerLog log) => writing = Task.Run(() => WriteAllAsync(database, log));

    public void Add(FormattableString statement) => statements.Writer.TryWrite(statement);

    public void Dispose()
    {
        statements.Writer.Complete();
        writing.Wait();
    }

    async Task WriteAllAsync(Database database, ServerLog log)
    {
        await foreach (var statement in statements.Reader.ReadAllAsync())
        {
            try
            {
                await database.TransactAsync(sql => sql.Run(statement));
            }
            catch (SqliteException error)
            {
                log.Write($"A log record was lost: {error.Message}");
            }
        }
    }
}
