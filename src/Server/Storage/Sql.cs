using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Vesk.Server;

/// <summary>
/// Runs SQL written as interpolated strings, whose holes become parameters. A row is read as a single value, or column by
/// column into a tuple or record. A list becomes one parameter: "in (select value from json_each({list}))".
/// </summary>
sealed class Sql : IDisposable
{
    /// <summary>Seconds to wait for a locked file. Nobody holds it longer; some network drives always call it locked.</summary>
    const int LockPatience = 5;

    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> prepared = [];

    public Sql(string path)
    {
        var builder = new SqliteConnectionStringBuilder { DataSource = path, Pooling = false, DefaultTimeout = LockPatience };
        connection = new SqliteConnection(builder.ToString());
        connection.Open();
    }

    /// <summary>The number of rows that were changed since the file was opened.</summary>
    public int Changes => SQLitePCL.raw.sqlite3_total_changes(connection.Handle);

    /// <summary>Returns the number of rows changed.</summary>
    public int Run(FormattableString statement) => Prepare(statement).ExecuteNonQuery();

    public List<T> Rows<T>(FormattableString query)
    {
        using var reader = Prepare(query).ExecuteReader();
        var rows = new List<T>();
        while (reader.Read())
            rows.Add(Map<T>(reader));

        return rows;
    }

    public T? First<T>(FormattableString query)
    {
        using var reader = Prepare(query).ExecuteReader();
        return reader.Read() ? Map<T>(reader) : default;
    }

    public bool Any(FormattableString query) => Prepare(query).ExecuteScalar() is not null;

    public void RunScript(string script)
    {
        using var command = connection.CreateCommand();
        command.CommandText = script;
        command.ExecuteNonQuery();
    }

    /// <exception cref="SqliteException">The file is damaged.</exception>
    public void Check()
    {
        var finding = First<string>($"pragma integrity_check(1)");
        if (finding != "ok")
            throw new SqliteException(finding, SQLitePCL.raw.SQLITE_CORRUPT);
    }

    /// <summary>Copies the whole file, row numbers included, while others go on reading and writing.</summary>
    public void CopyTo(Sql target) => connection.BackupDatabase(target.connection);

    public T InTransaction<T>(Func<Sql, T> work)
    {
        Run($"begin");
        try
        {
            var result = work(this);
            Run($"commit");
            return result;
        }
        catch
        {
            // After some failures, such as a full disk, SQLite has rolled back by itself.
            if (SQLitePCL.raw.sqlite3_get_autocommit(connection.Handle) == 0)
                Run($"rollback");

            throw;
        }
    }

    public void Dispose() => connection.Dispose();

    SqliteCommand Prepare(FormattableString statement)
    {
        if (!prepared.TryGetValue(statement.Format, out var command))
        {
            var names = Enumerable.Range(0, statement.ArgumentCount).Select(index => $"@p{index}").ToArray();
            command = prepared[statement.Format] = connection.CreateCommand();
            command.CommandText = string.Format(CultureInfo.InvariantCulture, statement.Format, names);
            command.Parameters.AddRange(names.Select(name => new SqliteParameter(name, null)));
        }

        for (var i = 0; i < statement.ArgumentCount; i++)
        {
            command.Parameters[i].Value = statement.GetArgument(i) switch
            {
                null => DBNull.Value,
                DateTimeOffset time => time.ToUnixTimeMilliseconds(),
                Enum member => member.ToString(),
                IReadOnlyList<string> list => JsonSerializer.Serialize(list),
                var value => value,
            };
        }

        return command;
    }

    static T Map<T>(SqliteDataReader row)
    {
        if (row.FieldCount == 1 && !typeof(T).IsAssignableTo(typeof(ITuple)))
            return (T)Read(row.GetValue(0), typeof(T))!;

        var constructor = typeof(T).GetConstructors()[0];
        return (T)constructor.Invoke(
            [.. constructor.GetParameters().Select((each, i) => Read(row.GetValue(i), each.ParameterType))]);
    }

    static object? Read(object value, Type declared) => (value, Nullable.GetUnderlyingType(declared) ?? declared) switch
    {
        (DBNull, _) => declared.IsValueType ? Activator.CreateInstance(declared) : null,
        (long time, var type) when type == typeof(DateTimeOffset) => DateTimeOffset.FromUnixTimeMilliseconds(time),
        (string day, var type) when type == typeof(DateOnly) => DateOnly.Parse(day, CultureInfo.InvariantCulture),
        (_, var type) => Convert.ChangeType(value, type, CultureInfo.InvariantCulture),
    };
}
