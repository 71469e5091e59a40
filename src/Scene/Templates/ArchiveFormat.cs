namespace Vesk.Scene;

public enum AssetKind : byte { Template, Picture, Atlas, Sound, Text }

/// <summary>An asset as it lies in an archive. An atlas's bytes are an archive of pictures.</summary>
public sealed record ArchiveEntry(string Name, AssetKind Kind, ArraySegment<byte> Bytes);

/// <summary>The file format of archives: a mark, a version, and named entries in order.</summary>
public static class ArchiveFormat
{
    /// <summary>Raised whenever the bytes of an archive or of any asset in it change their meaning.</summary>
    public const int Version = 2;

    const int Mark = 'V' | 'S' << 8 | 'K' << 16 | 'A' << 24;

    public static byte[] Write(IReadOnlyCollection<ArchiveEntry> entries)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Mark);
        writer.Write(Version);
        writer.Write(entries.Count);
        foreach (var entry in entries)
        {
            writer.Write(entry.Name);
            writer.Write((byte)entry.Kind);
            writer.Write(entry.Bytes.Count);
            writer.Write(entry.Bytes.AsSpan());
        }
        return stream.ToArray();
    }

    /// <exception cref="InvalidDataException">The bytes are no whole archive of this version.</exception>
    public static List<ArchiveEntry> Read(ArraySegment<byte> bytes)
    {
        using var reader = bytes.OpenReader();
        try
        {
            if (reader.ReadInt32() != Mark)
                throw new InvalidDataException("it is no archive");
            var version = reader.ReadInt32();
            if (version != Version)
                throw new InvalidDataException($"it was packed in version {version}, and this program reads version {Version}");
            var entries = new List<ArchiveEntry>();
            for (var left = reader.ReadInt32(); left > 0; left--)
                entries.Add(ReadEntry(reader, bytes));
            return entries;
        }
        catch (Exception error) when (error is IOException or FormatException or ArgumentOutOfRangeException)
        {
            throw new InvalidDataException("it is cut off or damaged", error);
        }
    }

    static ArchiveEntry ReadEntry(BinaryReader reader, ArraySegment<byte> bytes)
    {
        var name = reader.ReadString();
        var kind = (AssetKind)reader.ReadByte();
        var length = reader.ReadInt32();
        var entry = new ArchiveEntry(name, kind, bytes.Slice((int)reader.BaseStream.Position, length));
        reader.BaseStream.Position += length;
        return entry;
    }
}
