using System.Runtime.CompilerServices;

namespace Vesk.Server;

/// <summary>
/// Makes a new data file of a damaged one: from every row that can still be read and, in place of the others, from the last copy.
/// </summary>
sealed class Salvage
{
    static readonly Phrase Whole = new(
        "保存学习记录的文件坏了一处。\n已经修好，什么都没有少。", "儲存學習紀錄的檔案壞了一處。\n已經修好，什麼都沒有少。");

    static readonly Phrase Partial = new(
        "保存学习记录的文件坏了一处。\n已经修好，不过可能少了一些记录。",
        "儲存學習紀錄的檔案壞了一處。\n已經修好，不過可能少了一些紀錄。");

    static readonly Phrase Nothing = new(
        "保存学习记录的文件坏了，没能修好。\n只好从头开始，旧文件还留着。",
        "儲存學習紀錄的檔案壞了，沒能修好。\n只好從頭開始，舊檔案還留著。");

    /// <summary>No learner misses anything from these.</summary>
    static readonly string[] Unseen = ["logs", "handled_requests", "notices"];

    /// <summary>
    /// Their rows never change and go only with their account. So each counts wherever it is found, and first that of the copy,
    /// which is whole.
    /// </summary>
    static readonly string[] Lasting = ["runs", "ledger", "orders"];

    readonly Sql sql;
    readonly DamagedFile damaged;
    readonly bool hasCopy;
    bool hasGaps;

    Salvage(Sql sql, string damaged, string? copy)
    {
        this.sql = sql;
        this.damaged = new DamagedFile(damaged);
        sql.RunScript("pragma foreign_keys = off; pragma synchronous = off; pragma journal_mode = memory");
        var copiedVersion = int.MaxValue;
        if (copy is not null)
        {
            sql.Run($"attach {copy} as copy");
            copiedVersion = sql.First<int>($"pragma copy.user_version");
        }

        Migrations.Begin(sql, this.damaged.Version > 0 ? this.damaged.Version : copiedVersion);
        hasCopy = copiedVersion == sql.First<int>($"pragma main.user_version");
    }

    /// <returns>What to tell the learners.</returns>
    public static Phrase Run(string damaged, string? copy, string target, DateTimeOffset now)
    {
        File.Delete(target);
        OwnerOnly.Touch(target);
        Phrase outcome;
        using (var sql = new Sql(target))
        {
            outcome = new Salvage(sql, damaged, copy).Fill(now);
        }

        using var file = File.OpenWrite(target);
        file.Flush(flushToDisk: true);
        return outcome;
    }

    static FormattableString Statement(string text, params object?[] values) => FormattableStringFactory.Create(text, values);

    Phrase Fill(DateTimeOffset now)
    {
        var tables = sql.Rows<string>($"select name from main.sqlite_master where type = 'table'").ConvertAll(name =>
            new Table(name, sql.Rows<(string, string)>($"select name, lower(type) from pragma_table_info({name})")));
        sql.InTransaction(_ =>
        {
            var firstPages = damaged.FirstPages();
            tables.ForEach(table => Transfer(table, firstPages.GetValueOrDefault(table.Name)));
            TakeStrays(tables.FindAll(table => Lasting.Contains(table.Name)));
            KeepNamelessLearners(now);
            GiftOrder.CloseWhatIsPaid(sql);
            return true;
        });
        DropOrphans();
        return !sql.Any($"select 1 from learners") ? Nothing : hasGaps ? Partial : Whole;
    }

    void Transfer(Table table, long firstPage)
    {
        if (firstPage == 0 && hasCopy)
            firstPage = sql.First<long>($"select rootpage from copy.sqlite_master where name = {table.Name}");

        if (Lasting.Contains(table.Name))
            TakeCopied(table, RowRange.All);

        var (rows, gaps) = damaged.ReadTable(firstPage, table.Fits);
        rows.ForEach(row => Insert(table, row));
        gaps.ForEach(gap => TakeCopied(table, gap));
        if (rows.Count == 0)
            TakeCopied(table, RowRange.All);

        hasGaps |= gaps.Count > 0 && !Unseen.Contains(table.Name);
    }

    void Insert(Table table, Row row)
    {
        var names = table.Names(row.Values.Length);
        var holes = string.Join(", ", row.Values.Select((_, index) => $"{{{index}}}"));

        // The last one counts: where a column is the row's number, the file holds nothing in its place.
        var statement =
            $$"""insert or ignore into main.{{table.Name}} ({{names}}, rowid) values ({{holes}}, {{{row.Values.Length}}})""";
        sql.Run(Statement(statement, [.. row.Values, row.Id]));
    }

    void TakeCopied(Table table, RowRange range)
    {
        if (!hasCopy)
            return;

        var names = table.Names(table.Columns.Count);
        sql.Run(Statement(
            $$"""
              insert or ignore into main.{{table.Name}} (rowid, {{names}})
              select rowid, {{names}} from copy.{{table.Name}} where rowid > {0} and rowid <= {1}
              """,
            range.After,
            range.Last));
    }

    /// <summary>Takes the rows of pages that no table leads to any more.</summary>
    void TakeStrays(List<Table> tables)
    {
        foreach (var row in damaged.AllRows)
            tables.FindAll(table => table.Fits(row)).ForEach(table => Insert(table, row));
    }

    /// <summary>A learner whose own row is lost keeps the account under another name and number.</summary>
    void KeepNamelessLearners(DateTimeOffset now) => sql.Run(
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

    /// <param name="Columns">Names and types.</param>
    sealed record Table(string Name, List<(string Name, string Type)> Columns)
    {
        public string Names(int count) => string.Join(", ", Columns.Take(count).Select(column => $"\"{column.Name}\""));

        public bool Fits(Row row) => row.Values.Length <= Columns.Count && row.Values.Zip(Columns, Fits).All(fits => fits);

        /// <summary>SQLite knows many more words for types, and a column with one of those may hold anything.</summary>
        static bool Fits(object? value, (string Name, string Type) column) => column.Type switch
        {
            _ when value is null => true,
            "integer" => value is long,
            "real" => value is long or double,
            "text" => value is string,
            "blob" => value is byte[],
            _ => true,
        };
    }
}
