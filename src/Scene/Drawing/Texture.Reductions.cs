namespace Vesk.Scene;

// A large picture comes with smaller copies, so that only as many pixels are decoded and uploaded as the screen can show.
public sealed partial class Texture
{
    /// <summary>A copy of half the size serves up to this share of the size; so little enlarging does not show.</summary>
    const float ReducedUpTo = 0.55f;

    Texture? reduced;

    internal int Area => Width * Height;

    internal bool HasReductions => reduced is not null;

    /// <summary>Whether it has been drawn or read, and so costs nothing more.</summary>
    internal bool IsInUse => encoded is null;

    internal bool IsDecodedAhead => decoding is { IsValueCreated: true };

    /// <summary>Adds an encoded copy of half the size of the smallest so far.</summary>
    public void AddReduction(Func<byte[]> read)
    {
        var smallest = ForWidth(0);
        smallest.reduced = Deferred(Name, smallest.Width / 2, smallest.Height / 2, read);
    }

    /// <summary>The smallest copy that is sharp when it is drawn this many pixels wide.</summary>
    internal Texture ForWidth(float pixels) =>
        reduced is not null && pixels <= Width * ReducedUpTo ? reduced.ForWidth(pixels) : this;

    /// <summary>A copy in use, a sharper one for choice, or else the smallest.</summary>
    internal Texture StandInFor(Texture wanted)
    {
        Texture? found = null;
        for (var copy = this; copy is not null; copy = copy.reduced)
        {
            if (copy.IsInUse && (found is null || copy.Width > wanted.Width))
                found = copy;
        }
        return found ?? ForWidth(0);
    }
}
