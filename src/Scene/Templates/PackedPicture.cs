namespace Vesk.Scene;

/// <summary>A picture in an archive: an encoded image with what is needed to lay it out before it is decoded.</summary>
/// <param name="Key">Differs whenever the picture does.</param>
/// <param name="Density">Pixels for each canvas unit.</param>
public sealed record PackedPicture(string Key, int Width, int Height, float Density, Insets Border, ArraySegment<byte> Image)
{
    public byte[] Encode()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Key);
        writer.Write(Width);
        writer.Write(Height);
        foreach (var number in (ReadOnlySpan<float>)[Density, Border.Left, Border.Top, Border.Right, Border.Bottom])
            writer.Write(number);
        writer.Write(Image.AsSpan());
        return stream.ToArray();
    }

    public static PackedPicture Decode(ArraySegment<byte> bytes)
    {
        using var reader = bytes.OpenReader();
        return new PackedPicture(reader.ReadString(), reader.ReadInt32(), reader.ReadInt32(), reader.ReadSingle(),
            new Insets(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle()),
            bytes.Slice((int)reader.BaseStream.Position));
    }
}
