using System.Buffers.Binary;
using System.Text;

namespace Vesk.Server;

/// <summary>
/// Reads the tables of an SQLite file page by page. SQLite itself takes a damaged page at its word, and may go round in circles.
/// </summary>
sealed class DamagedFile
{
    const int PageSize = 4096;
    const int FileHeaderSize = 100;

    /// <summary>A row longer than this goes on in other pages, after at least the shorter length.</summary>
    const int LongestInPage = PageSize - 35;
    const int ShortestInPage = (PageSize - 12) * 32 / 255 - 23;

    const int LongestFile = 1 << 30;

    const byte Branch = 5;
    const byte Leaf = 13;

    /// <summary>Whole pages, also when the file ends within one.</summary>
    byte[] bytes;
    long length;

    public DamagedFile(string path)
    {
        using var file = File.OpenHandle(path);
        length = RandomAccess.GetLength(file);
        bytes = new byte[(length + PageSize - 1) / PageSize * PageSize];
        for (var start = 0; start < bytes.Length; start += PageSize)
        {
            try
            {
                RandomAccess.Read(file, bytes.AsSpan(start, PageSize), start);
            }
            catch (IOException)
            {
                // The disk can't read this page any more, so it stays empty.
            }
        }

        if (File.Exists(path + "-wal"))
            TakeOver(File.ReadAllBytes(path + "-wal"));
    }

    /// <summary>The number of the last migration; zero if the file's beginning is damaged.</summary>
    public int Version => bytes.AsSpan().StartsWith("SQLite format 3\0"u8) ? (int)ReadNumber(60) : 0;

    /// <summary>The rows on all pages, also on those that no table leads to any more.</summary>
    public IEnumerable<Row> AllRows => Enumerable.Range(1, bytes.Length / PageSize)
        .Where(page => KindOf(page) == Leaf)
        .SelectMany(page => CellsOf(page))
        .Select(ReadRow)
        .OfType<Row>();

    /// <summary>The first page of each table.</summary>
    public Dictionary<string, long> FirstPages()
    {
        var pages = new Dictionary<string, long>();
        foreach (var row in ReadTable(1, _ => true).Rows)
        {
            if (row.Values is ["table", string name, _, long page, ..])
                pages[name] = page;
        }

        return pages;
    }

    /// <summary>A table's rows, and the ranges in which some can't be read.</summary>
    /// <param name="fits">Whether a row can belong to the table: a page may have got into the place of another.</param>
    public (List<Row> Rows, List<RowRange> Gaps) ReadTable(long firstPage, Func<Row, bool> fits)
    {
        var rows = new List<Row>();
        var gaps = new List<RowRange>();
        var seen = new HashSet<(long, long)>();
        var pages = new Stack<(long Number, RowRange Range)>([(firstPage, RowRange.All)]);
        while (pages.TryPop(out var page))
        {
            var isWhole = KindOf(page.Number) switch
            {
                Leaf => ReadLeaf(page.Number, page.Range),
                Branch => seen.Add((page.Number, page.Range.Last)) && ReadBranch(page.Number, page.Range),
                _ => false,
            };
            if (!isWhole)
                gaps.Add(page.Range);
        }

        return (rows, gaps);

        bool ReadLeaf(long page, RowRange range)
        {
            var cells = CellsOf(page);
            var found = cells.Select(ReadRow).OfType<Row>().Where(row => range.Has(row.Id) && fits(row)).ToList();
            rows.AddRange(found);
            return found.Count == cells.Count && (found.Count > 0 || page == firstPage);
        }

        bool ReadBranch(long page, RowRange range)
        {
            var isWhole = true;
            foreach (var cell in CellsOf(page))
            {
                var position = cell + 4;
                var last = ReadVariable(bytes, ref position);
                if (range.Has(last))
                {
                    pages.Push((ReadNumber(cell), range with { Last = last }));
                    range = range with { After = last };
                }
                else
                {
                    isWhole = false;
                }
            }

            pages.Push((ReadNumber(HeaderOf(page) + 8), range));
            return isWhole;
        }
    }

    static long ReadVariable(ReadOnlySpan<byte> source, ref int position)
    {
        long value = 0;
        for (var count = 1; position < source.Length; count++)
        {
            var next = source[position++];
            if (count == 9)
                return value << 8 | next;

            value = value << 7 | (next & 0x7Fu);
            if (next < 0x80)
                break;
        }

        return value;
    }

    static long SizeOf(long type) => type switch
    {
        < 0 or 10 or 11 => long.MaxValue,
        <= 4 => type,
        5 => 6,
        6 or 7 => 8,
        8 or 9 => 0,
        _ => (type - 12) / 2,
    };

    static object? ReadValue(long type, ReadOnlySpan<byte> content) => type switch
    {
        0 => null,
        7 => BinaryPrimitives.ReadDoubleBigEndian(content),
        8 => 0L,
        9 => 1L,
        < 7 => ReadInteger(content),
        _ when type % 2 == 0 => content.ToArray(),
        _ => Encoding.UTF8.GetString(content),
    };

    static long ReadInteger(ReadOnlySpan<byte> content)
    {
        long value = (sbyte)content[0];
        foreach (var next in content[1..])
            value = value << 8 | next;

        return value;
    }

    static int StartOf(long page) => (int)(page - 1) * PageSize;

    static int HeaderOf(long page) => page == 1 ? FileHeaderSize : StartOf(page);

    /// <summary>Puts in the pages that SQLite had written only to its log when the server was killed.</summary>
    void TakeOver(byte[] log)
    {
        const int head = 32;
        const int frameHead = 24;
        const int frameSize = frameHead + PageSize;

        // Of each frame: the number of its page; the size of the file if a transaction ends here; the mark of this log; the page.
        var frames = Enumerable.Range(0, Math.Max(0, log.Length - head) / frameSize)
            .Select(index => new ArraySegment<byte>(log, head + index * frameSize, frameSize))
            .TakeWhile(frame => frame[8..16].SequenceEqual(log[16..24]))
            .ToList();
        var committed = frames.FindLastIndex(frame => frame[4..8].Any(part => part > 0)) + 1;
        foreach (var frame in frames.Take(committed))
        {
            var end = BinaryPrimitives.ReadUInt32BigEndian(frame) * (long)PageSize;
            if (end is 0 or > LongestFile)
                continue;

            if (end > bytes.Length)
                Array.Resize(ref bytes, (int)end);

            frame[frameHead..].CopyTo(bytes, (int)end - PageSize);
            length = Math.Max(length, end);
        }
    }

    bool Exists(long page) => page > 0 && page <= bytes.Length / PageSize;

    byte? KindOf(long page) => Exists(page) ? bytes[HeaderOf(page)] : null;

    int ReadShort(int position) => BinaryPrimitives.ReadUInt16BigEndian(bytes.AsSpan(position));

    long ReadNumber(int position) => BinaryPrimitives.ReadUInt32BigEndian(bytes.AsSpan(position));

    /// <summary>Where the page's rows begin, or the entries for the pages below it.</summary>
    List<int> CellsOf(long page)
    {
        var header = HeaderOf(page);
        var list = header + (bytes[header] == Branch ? 12 : 8);
        var count = Math.Min(ReadShort(header + 3), (StartOf(page + 1) - list) / 2);
        return [.. Enumerable.Range(0, count).Select(i => StartOf(page) + Math.Min(ReadShort(list + 2 * i), PageSize - 4))];
    }

    Row? ReadRow(int cell)
    {
        var position = cell;
        var size = ReadVariable(bytes, ref position);
        var id = ReadVariable(bytes, ref position);
        if (ReadRecord(position, size) is not { } record)
            return null;

        var values = new List<object?>();
        var head = 0;
        var body = (int)Math.Min(ReadVariable(record, ref head), record.Length);
        for (var end = body; head < end;)
        {
            var type = ReadVariable(record, ref head);
            var length = SizeOf(type);
            if (length > record.Length - body)
                return null;

            values.Add(ReadValue(type, record.AsSpan(body, (int)length)));
            body += (int)length;
        }

        return body == record.Length && values.Count > 0 ? new Row(id, [.. values]) : null;
    }

    /// <summary>Null if the record doesn't lie where it should.</summary>
    byte[]? ReadRecord(int start, long size)
    {
        var inPage = size <= LongestInPage ? size : ShortestInPage + (size - ShortestInPage) % (PageSize - 4);
        if (inPage > LongestInPage)
            inPage = ShortestInPage;

        var end = start + inPage + (size > inPage ? 4 : 0);
        if (size <= 0 || size > length || end > Math.Min(length, (start / PageSize + 1) * PageSize))
            return null;

        var record = new MemoryStream();
        record.Write(bytes, start, (int)inPage);
        for (var link = start + (int)inPage; record.Length < size;)
        {
            var next = ReadNumber(link);
            if (!Exists(next))
                return null;

            link = StartOf(next);
            record.Write(bytes, link + 4, (int)Math.Min(PageSize - 4, size - record.Length));
        }

        return record.ToArray();
    }
}

/// <summary>A row as it stands in the file: without the values of columns that were added later.</summary>
sealed record Row(long Id, object?[] Values);

/// <summary>The row numbers above one, up to another.</summary>
sealed record RowRange(long After, long Last)
{
    public static readonly RowRange All = new(0, long.MaxValue);

    public bool Has(long row) => row > After && row <= Last;
}
