/*
 * Writes a template's nodes, with their components and fields, depth first into bytes and reads
 * them back. The reading methods must take items in just the order the writing ones put them, so a
 * change to one side needs the other, and a higher ArchiveFormat.Version. Lists go through
 * WriteAll and ReadAll, which put a count first; values go through WriteValue and ReadValue, which
 * recurse for nested ones. Input that is cut off ends in an IOException and an unknown tag in an
 * InvalidDataException, both of which Archive turns into a warning.
 */
using System.Numerics;

namespace Vesk.Scene;

/// <summary>The binary form in which archives hold templates.</summary>
public static class TemplateCodec
{
    /// <summary>
    /// Stored as one byte by position, Nothing as 0 up to Listener as 7, so moving or inserting a
    /// member changes what existing bytes mean.
    /// </summary>
    enum Tag : byte { Nothing, Literal, TextId, Reference, Asset, Items, Record, Listener }

    public static byte[] Encode(NodeData[] nodes)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        WriteAll(writer, nodes, WriteNode);
        return stream.ToArray();
    }

    public static NodeData[] Decode(ArraySegment<byte> bytes)
    {
        using var reader = bytes.OpenReader();
        return ReadAll(reader, ReadNode);
    }

    /// <summary>
    /// Reads the segment in place. Position 0 is the segment's first byte, so callers such as
    /// ArchiveFormat can cut slices at the reader's position.
    /// </summary>
    internal static BinaryReader OpenReader(this ArraySegment<byte> bytes) =>
        new(new MemoryStream(bytes.Array!, bytes.Offset, bytes.Count, writable: false));

    static void WriteAll<T>(BinaryWriter writer, T[] items, Action<BinaryWriter, T> write)
    {
        writer.Write7BitEncodedInt(items.Length);
        foreach (var item in items)
            write(writer, item);
    }

    static T[] ReadAll<T>(BinaryReader reader, Func<BinaryReader, T> read)
    {
        var count = reader.Read7BitEncodedInt();
        // Each item takes at least one byte, so a larger count means damage. Refused here, ten
        // bytes that claim a million items never allocate that array.
        if (count < 0 || count > reader.BaseStream.Length)
            throw new InvalidDataException("a list is longer than the template");
        var items = new T[count];
        for (var i = 0; i < count; i++)
            items[i] = read(reader);
        return items;
    }

    static void WriteNode(BinaryWriter writer, NodeData node)
    {
        writer.Write(node.Name);
        writer.Write(node.Tag);
        writer.Write(node.Active);
        writer.Write(node.Parent);
        var place = node.Placement;
        // ReadNode passes the vectors to Placement in this order; swapped entries would be read
        // without an error, since each is just two floats.
        Vector2[] vectors = [place.AnchorMin, place.AnchorMax, place.Pivot, place.AnchoredPosition, place.SizeDelta, place.Scale];
        foreach (var vector in vectors)
        {
            writer.Write(vector.X);
            writer.Write(vector.Y);
        }
        writer.Write(place.Rotation);
        WriteAll(writer, node.Components, WriteComponent);
    }

    static NodeData ReadNode(BinaryReader reader)
    {
        // C# evaluates arguments from left to right, so their order here is the order of the
        // bytes.
        return new NodeData(reader.ReadString(), reader.ReadString(), reader.ReadBoolean(), reader.ReadInt32(),
            new Placement(Vector(), Vector(), Vector(), Vector(), Vector(), Vector(), reader.ReadSingle()),
            ReadAll(reader, ReadComponent));

        Vector2 Vector() => new(reader.ReadSingle(), reader.ReadSingle());
    }

    static void WriteComponent(BinaryWriter writer, ComponentData component)
    {
        writer.Write(component.Type);
        WriteAll(writer, component.Fields, WriteField);
    }

    static ComponentData ReadComponent(BinaryReader reader) => new(reader.ReadString(), ReadAll(reader, ReadField));

    static void WriteField(BinaryWriter writer, FieldData field)
    {
        writer.Write(field.Name);
        WriteValue(writer, field.Value);
    }

    static FieldData ReadField(BinaryReader reader) => new(reader.ReadString(), ReadValue(reader));

    static void WriteValue(BinaryWriter writer, FieldValue value)
    {
        switch (value)
        {
            case FieldValue.Literal literal:
                WriteTagged(writer, Tag.Literal, literal.Text);
                break;
            case FieldValue.TextId text:
                WriteTagged(writer, Tag.TextId, text.Id);
                break;
            case FieldValue.Asset asset:
                WriteTagged(writer, Tag.Asset, asset.Archive, asset.Name);
                break;
            case FieldValue.Reference reference:
                WriteTagged(writer, Tag.Reference);
                writer.Write(reference.Node);
                writer.Write(reference.Component);
                break;
            case FieldValue.Items items:
                WriteTagged(writer, Tag.Items);
                WriteAll(writer, items.Values, WriteValue);
                break;
            case FieldValue.Record record:
                WriteTagged(writer, Tag.Record);
                WriteAll(writer, record.Fields, WriteField);
                break;
            case FieldValue.Listener listener:
                WriteTagged(writer, Tag.Listener);
                WriteValue(writer, listener.Target);
                writer.Write(listener.Operation);
                // The writer takes no null string, so a missing argument becomes Nothing. An empty
                // one stays a Literal, which keeps the two apart when read.
                WriteValue(writer, listener.Argument is null
                    ? new FieldValue.Nothing()
                    : new FieldValue.Literal(listener.Argument));
                break;
            default:
                // Nothing is its tag alone. A kind without a case above would also land here and
                // lose its content silently.
                WriteTagged(writer, Tag.Nothing);
                break;
        }
    }

    static void WriteTagged(BinaryWriter writer, Tag tag, params ReadOnlySpan<string> texts)
    {
        // A Literal of ab becomes the bytes 1, 2, 97, 98: tag, length, letters. A Reference passes
        // no text here, and its two numbers follow as four bytes each.
        writer.Write((byte)tag);
        foreach (var text in texts)
            writer.Write(text);
    }

    /// <summary>
    /// A listener's target carries its own tag, so it is read as a whole value and then cast; an
    /// argument written as Nothing comes back as null.
    /// </summary>
    static FieldValue ReadValue(BinaryReader reader) => (Tag)reader.ReadByte() switch
    {
        Tag.Nothing => new FieldValue.Nothing(),
        Tag.Literal => new FieldValue.Literal(reader.ReadString()),
        Tag.TextId => new FieldValue.TextId(reader.ReadString()),
        Tag.Asset => new FieldValue.Asset(reader.ReadString(), reader.ReadString()),
        Tag.Reference => new FieldValue.Reference(reader.ReadInt32(), reader.ReadInt32()),
        Tag.Items => new FieldValue.Items(ReadAll(reader, ReadValue)),
        Tag.Record => new FieldValue.Record(ReadAll(reader, ReadField)),
        Tag.Listener => new FieldValue.Listener(
            (FieldValue.Reference)ReadValue(reader), reader.ReadString(), (ReadValue(reader) as FieldValue.Literal)?.Text),
        var tag => throw new InvalidDataException($"unknown kind of value {tag}"),
    };
}
