using Microsoft.Data.Sqlite;

namespace Vesk.Server;

/// <summary>The copies of the data file that lie beside it: the last one, and those of the two days before.</summary>
sealed class DataCopies(string path, ServerClock clock, ServerLog log)
{
    readonly string[] files = [path + ".copy", path + ".copy-2", path + ".copy-3"];
    readonly string draft = path + ".copy.new";

    public string? LastWhole => files.FirstOrDefault(file => File.Exists(file) && IsWhole(file));

    /// <summary>A letter that has changed in the list of tables escapes SQLite's own check.</summary>
    public bool HaveOtherTables()
    {
        if (!File.Exists(path) || !File.Exists(files[0]))
            return false;

        try
        {
            using var sql = new Sql(path);
            sql.Run($"attach {files[0]} as copy");
            return sql.First<int>($"pragma main.user_version") == sql.First<int>($"pragma copy.user_version")
                && sql.Any($"select sql from main.sqlite_master except select sql from copy.sqlite_master");
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    /// <summary>Returns whether there is a new one now.</summary>
    public bool TryAdd()
    {
        try
        {
            Add();
            return true;
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            log.Write($"The data could not be copied: {error.Message}");
            return false;
        }
    }

    /// <summary>
    /// Renames the damaged file and keeps the last copy with it. The file itself goes last: until then, the next start
    /// begins the repair anew.
    /// </summary>
    /// <returns>The new name.</returns>
    public string SetAside()
    {
        var aside = $"{path}.damaged-{Ids.New()}";
        if (File.Exists(files[0]))
            File.Copy(files[0], aside + ".copy");

        foreach (var suffix in new[] { "-wal", "-shm", "" }.Where(suffix => File.Exists(path + suffix)))
            File.Move(path + suffix, aside + suffix);

        return Path.GetFileName(aside);
    }

    /// <summary>Removes whatever still holds former data: also damaged files, and those from before a migration.</summary>
    public void RemoveAll()
    {
        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(path)!))
        {
            if (file.StartsWith(path + ".", StringComparison.Ordinal) && !file.StartsWith(draft, StringComparison.Ordinal))
                File.Delete(file);
        }
    }

    static bool IsWhole(string file)
    {
        try
        {
            using var sql = new Sql(file);
            sql.Check();
            return sql.First<int>($"pragma user_version") > 0;
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    void Add()
    {
        try
        {
            OwnerOnly.Touch(draft);
            using (var source = new Sql(path))
            using (var copy = new Sql(draft))
            {
                source.CopyTo(copy);
                copy.RunScript("pragma journal_mode = delete");
                copy.Check();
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
