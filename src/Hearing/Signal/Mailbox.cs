namespace Vesk.Hearing;

/// <summary>A queue from one thread to one other that neither allocates nor locks.</summary>
/// <param name="capacity">A power of two.</param>
sealed class Mailbox<T>(int capacity)
{
    readonly T[] items = Touched(new T[capacity]);
    long posted;
    long taken;

    public int Room => capacity - (int)(posted - Volatile.Read(ref taken));

    public bool TryPost(in T item)
    {
        if (Room == 0)
            return false;
        items[posted & (capacity - 1)] = item;
        Volatile.Write(ref posted, posted + 1);
        return true;
    }

    /// <summary>The oldest items that lie in one piece. They stay until they are dropped.</summary>
    public ReadOnlySpan<T> Peek()
    {
        var first = (int)(taken & (capacity - 1));
        return items.AsSpan(first, (int)Math.Min(Volatile.Read(ref posted) - taken, capacity - first));
    }

    public void Drop(int count) => Volatile.Write(ref taken, taken + count);

    public bool TryTake(out T item)
    {
        item = default!;
        if (taken == Volatile.Read(ref posted))
            return false;
        ref var slot = ref items[taken & (capacity - 1)];
        item = slot;
        slot = default!;
        Volatile.Write(ref taken, taken + 1);
        return true;
    }

    /// <summary>The system hands out memory only when it is first written to, which must not hold up the audio thread.</summary>
    static T[] Touched(T[] memory)
    {
        Array.Clear(memory);
        return memory;
    }
}
