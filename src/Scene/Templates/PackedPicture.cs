namespace Vesk.Scene;

/// <summary>A picture in an archive: an encoded image with what is needed to lay it out before it is decoded.</summary>
/// <param name="Key">Differs whenever the picture does.</param>
/// <param name="Density">Pixels for each canvas unit.</param>
public sealed record PackedPicture(string Key, int Width, int Height, float Density, Insets Border, ArraySegment<byte> Image)
{
    /// <summary>For a large picture: the same at half the size, at a quarter, and so on.</summary>
    public IReadOnlyList<ArraySegment<byte>> Reductions { get; init; } = [];

    public byte[] Encode()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Key);
        writer.Write(Width);
        writer.Write(Height);
        foreach (var number in (ReadOnlySpan<float>)[Density, Border.Left, Border.Top, Border.Right, Border.Bottom])
            writer.Write(number);
        writer.Write(Reductions.Count);
        foreach (var reduction in Reductions)
        {
            writer.Write(reduction.Count);
            writer.Write(reduction.AsSpan());
        }
        writer.Write(Image.AsSpan());
        return stream.ToArray();
    }

    public static PackedPicture Decode(ArraySegment<byte> bytes)
    {
        using var reader = bytes.OpenReader();
        var head = new PackedPicture(reader.ReadString(), reader.ReadInt32(), reader.ReadInt32(), reader.ReadSingle(),
            new Insets(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle()), default);
        var reductions = new List<ArraySegment<byte>>();
        for (var left = reader.ReadInt32(); left > 0; left--)
        {
            var length = reader.ReadInt32();
            reductions.Add(bytes.Slice((int)reader.BaseStream.Position, length));
            reader.BaseStream.Position += length;
        }
        return head with { Image = bytes.Slice((int)reader.BaseStream.Position), Reductions = reductions };
    }
}
