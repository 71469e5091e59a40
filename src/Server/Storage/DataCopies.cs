using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Vesk.Server;

/// <summary>The copies of the data file that lie beside it: the last one, and those of the two days before.</summary>
sealed class DataCopies(string path, ServerClock clock)
{
    readonly string[] files = [path + ".copy", path + ".copy-2", path + ".copy-3"];
    readonly string draft = path + ".copy.new";

    public string? LastWhole => files.FirstOrDefault(file => File.Exists(file) && IsWhole(file));

    /// <exception cref="SqliteException">The file is damaged.</exception>
    public static void Check(Sql sql)
    {
        sql.Check();
        if (HaveOtherTables(sql))
            throw new SqliteException("The list of tables has changed.", SQLITE_CORRUPT);
    }

    /// <exception cref="SqliteException">The data file is damaged, or there is no room for a copy.</exception>
    public void Add()
    {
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

            File.SetLastWriteTimeUtc(draft, clock.Now.UtcDateTime);
            KeepThatOfAnotherDay();
            File.Move(draft, files[0], overwrite: true);
        }
        finally
        {
            File.Delete(draft);
        }
    }

    /// <summary>
    /// Renames the damaged file. It goes before what SQLite has written beside it: without that it may look whole, but lack what
    /// was done last.
    /// </summary>
    /// <returns>The new name.</returns>
    public string SetAside()
    {
        var aside = $"{path}.damaged-{Ids.New()}";
        foreach (var suffix in new[] { "", "-wal", "-shm" }.Where(suffix => File.Exists(path + suffix)))
            File.Move(path + suffix, aside + suffix);

        return Path.GetFileName(aside);
    }

    /// <summary>Removes whatever still holds former data: also damaged files, and those from before a migration.</summary>
    /// <exception cref="SqliteException">The data file is damaged, and needs a copy for its repair.</exception>
    public void RemoveAll()
    {
        // The open connection wouldn't notice: it has pages in memory.
        using (var file = new Sql(path))
            Check(file);

        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(path)!))
        {
            if (file.StartsWith(path + ".", StringComparison.Ordinal) && !file.StartsWith(draft, StringComparison.Ordinal))
                File.Delete(file);
        }
    }

    /// <summary>A letter that has changed in the list of tables escapes SQLite's own check.</summary>
    static bool HaveOtherTables(Sql sql)
    {
        var version = sql.First<int>($"pragma user_version");
        using var model = new Sql(":memory:");
        Migrations.Begin(model, version);
        return model.First<int>($"pragma user_version") == version && TablesOf(model).Except(TablesOf(sql)).Any();
    }

    /// <summary>Leaves out a definition that a flipped bit has turned into bytes. SQLite reads it all the same.</summary>
    static List<string> TablesOf(Sql sql) => sql.Rows<string>($"select sql from sqlite_master where typeof(sql) = 'text'");

    static bool IsWhole(string file)
    {
        try
        {
            using var sql = new Sql(file);
            Check(sql);
            return sql.First<int>($"pragma user_version") > 0;
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    void KeepThatOfAnotherDay()
    {
        if (!File.Exists(files[0]) || DayOf(files[0]) == clock.Today)
            return;

        for (var i = files.Length - 1; i > 0; i--)
        {
            if (File.Exists(files[i - 1]))
                File.Move(files[i - 1], files[i], overwrite: true);
        }
    }

    DateOnly DayOf(string file) => DateOnly.FromDateTime(clock.Local(File.GetLastWriteTimeUtc(file)).DateTime);
}
