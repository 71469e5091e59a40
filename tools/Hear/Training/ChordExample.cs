namespace Vesk.Hear;

/// <summary>A chord at a moment, with the packed description of each of its notes.</summary>
/// <param name="Sound">Whether each sounds; null where neither answer is wrong.</param>
sealed record ChordExample(sbyte[][] Notes, bool?[] Sound)
{
    public float[] Describe()
    {
        var values = new float[Notes.Length * ChordView.Length];
        foreach (var (index, note) in Notes.Index())
            Shard.Unpack(note, values.AsSpan(index * ChordView.Length, ChordView.Length));
        return values;
    }
}
