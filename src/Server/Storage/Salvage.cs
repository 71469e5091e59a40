using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Vesk.Server;

/// <summary>
/// Makes a new data file of a damaged one: from every row that can still be read and, in place of the others, from the last copy.
/// </summary>
sealed class Salvage : IDisposable
{
    /// <summary>Rows are lost by the page. Where so many in a row can't be read, the table has no more.</summary>
    const long LongestGap = 1 << 20;

    static readonly Phrase Whole = new(
        "保存学习记录的文件坏了一处。\n已经修好，什么都没有少。", "儲存學習紀錄的檔案壞了一處。\n已經修好，什麼都沒有少。");

    static readonly Phrase Partial = new(
        "保存学习记录的文件坏了一处。\n已经修好，不过可能少了一些记录。",
        "儲存學習紀錄的檔案壞了一處。\n已經修好，不過可能少了一些紀錄。");

    static readonly Phrase Nothing = new(
        "保存学习记录的文件坏了，没能修好。\n只好从头开始，旧文件还留着。",
        "儲存學習紀錄的檔案壞了，沒能修好。\n只好從頭開始，舊檔案還留著。");

    /// <summary>No learner misses anything from these.</summary>
    static readonly string[] Unseen = ["logs", "handled_requests"];

    readonly Sql sql;
    readonly DateTimeOffset now;
    readonly bool hasCopy;
    bool hasGaps;

    Salvage(string damaged, string copy, string target, DateTimeOffset now)
    {
        this.now = now;
        sql = new Sql(target);
        sql.RunScript("pragma foreign_keys = off; pragma synchronous = off; pragma journal_mode = memory");
        sql.Run($"attach {damaged} as damaged");
        hasCopy = File.Exists(copy) && Succeeds(() => sql.Run($"attach {copy} as copy"))
            && sql.First<int>($"pragma copy.user_version") == sql.First<int>($"pragma damaged.user_version");
    }

    public static bool IsDamage(SqliteException error) =>
        error.SqliteErrorCode is SQLITE_CORRUPT or SQLITE_NOTADB || error.SqliteExtendedErrorCode == SQLITE_IOERR_READ;

    /// <summary>Leaves no target if nothing can be saved.</summary>
    /// <returns>What to tell the learners.</returns>
    public static Phrase Run(string damaged, string copy, string target, DateTimeOffset now)
    {
        var outcome = TryFill(damaged, copy, target, now);
        var grafted = damaged + ".grafted";
        if (outcome is null && File.Exists(copy) && Succeeds(() => GraftSchema(damaged, copy, grafted)))
            outcome = TryFill(grafted, copy, target, now);

        File.Delete(grafted);
        return outcome ?? Nothing;
    }

    public void Dispose() => sql.Dispose();

    /// <summary>Returns null if the file doesn't even say which tables it has.</summary>
    static Phrase? TryFill(string damaged, string copy, string target, DateTimeOffset now)
    {
        File.Delete(target);
        OwnerOnly.Touch(target);
        try
        {
            using var salvage = new Salvage(damaged, copy, target, now);
            salvage.Fill();
            using var file = File.OpenWrite(target);
            file.Flush(flushToDisk: true);
            return salvage.hasGaps ? Partial : Whole;
        }
        catch (SqliteException error) when (error.SqliteErrorCode != SQLITE_FULL)
        {
            File.Delete(target);
            return null;
        }
    }

    /// <summary>
    /// Replaces the list of tables by that of the copy. It fits, because the first page of a table never moves.
    /// </summary>
    static void GraftSchema(string damaged, string copy, string grafted)
    {
        const int headerSize = 100;
        var page = new byte[4096];
        using (var source = File.OpenRead(copy))
        {
            source.ReadExactly(page, 0, headerSize);
        }

        // No free pages, a size that is to be taken from the file, and a list without entries.
        page.AsSpan(32, 8).Clear();
        page.AsSpan(92, 4).Clear();
        page[headerSize] = 13;
        page[headerSize + 5] = 16;

        File.Copy(damaged, grafted, overwrite: true);
        using (var file = File.OpenWrite(grafted))
        {
            file.Write(page);
        }

        using var sql = new Sql(grafted);
        sql.Run($"attach {copy} as copy");
        sql.RunScript("pragma writable_schema = on; insert into main.sqlite_master select * from copy.sqlite_master");
    }

    static bool Succeeds(Action read)
    {
        try
        {
            read();
            return true;
        }
        catch (SqliteException error) when (IsDamage(error))
        {
            return false;
        }
    }

    static FormattableString Statement(string text, params object[] values) =>
        FormattableStringFactory.Create(text, values);

    void Fill()
    {
        sql.Rows<string>($"select sql from damaged.sqlite_master where sql is not null order by rowid").ForEach(sql.RunScript);
        sql.RunScript($"pragma user_version = {sql.First<int>($"pragma damaged.user_version")}");
        sql.Rows<string>($"select name from main.sqlite_master where type = 'table'").ForEach(Transfer);
        KeepNamelessLearners();
        DropOrphans();
    }

    void Transfer(string table)
    {
        var columns = sql.Rows<(string Name, string Type)>(
            Statement($"select name, lower(type) from pragma_table_info('{table}')"));
        var names = string.Join(", ", columns.Select(column => $"\"{column.Name}\""));
        var fits = string.Join(" and ", columns.Select(column => $"typeof(\"{column.Name}\") in ('{column.Type}', 'null')"));
        for (long done = 0; done < long.MaxValue;)
        {
            var next = done;
            if (Succeeds(() => next = NextRow(table, done)) && Succeeds(() => Take("damaged", done, next)))
            {
                done = next;
                continue;
            }

            hasGaps |= !Unseen.Contains(table);
            next = next > done ? next : EndOfGap(table, done);
            _ = hasCopy && Succeeds(() => Take("copy", done, next));
            done = next;
        }

        void Take(string source, long after, long last) => sql.Run(Statement(
            $$"""
              insert or ignore into main.{{table}} (rowid, {{names}})
              select rowid, {{names}} from {{source}}.{{table}} not indexed
              where rowid > {0} and rowid <= {1} and {{fits}}
              """,
            after,
            last));
    }

    /// <summary>The number of the first row after this one; the largest number if there is none.</summary>
    long NextRow(string table, long row) => sql.First<long?>(Statement(
        $$"""select rowid from damaged.{{table}} not indexed where rowid > {0} order by rowid limit 1""", row)) ?? long.MaxValue;

    /// <summary>The number of the last row, from this one on, that can't be read.</summary>
    long EndOfGap(string table, long row)
    {
        long readable = 1;
        while (!Succeeds(() => NextRow(table, row + readable)))
        {
            readable *= 2;
            if (readable > LongestGap)
                return long.MaxValue;
        }

        for (var unreadable = readable / 2; readable - unreadable > 1;)
        {
            var middle = (readable + unreadable) / 2;
            if (Succeeds(() => NextRow(table, row + middle)))
                readable = middle;
            else
                unreadable = middle;
        }

        return row + readable;
    }

    /// <summary>A learner whose own row is lost keeps the account under another name and number.</summary>
    void KeepNamelessLearners() => sql.Run(
        $"""
         insert into learners (id, vesk_id, nickname, avatar, region, created)
         select learner, cast(20000000 + abs(random() % 80000000) as text), {Identity.NewLearner.Simplified},
             {ServedPictures.AddressOf(ServedPictures.Bird)}, 'CN', {now}
         from (select learner from identities union select learner from sessions)
         where learner not in (select id from learners)
         """);

    /// <summary>Rows that belong to a lost one would keep every later change of it from succeeding.</summary>
    void DropOrphans()
    {
        sql.RunScript("pragma foreign_keys = on");
        foreach (var (table, row) in sql.Rows<(string, long)>($"select \"table\", rowid from pragma_foreign_key_check"))
            sql.Run(Statement($$"""delete from {{table}} where rowid = {0}""", row));
    }
}
