namespace Vesk.Scene;

// A large picture comes with smaller copies, so that only as many pixels are decoded and uploaded as the screen can show.
public sealed partial class Texture
{
    /// <summary>A copy of half the size serves up to this share of the size; so little enlarging does not show.</summary>
    const float ReducedUpTo = 0.55f;

    Texture? reduced;
    PicturePiece[]? pieces;

    internal int Area => Width * Height;

    internal bool HasReductions => reduced is not null;

    /// <summary>Whether <see cref="Image"/> can be had without waiting.</summary>
    internal bool IsDecoded => encoded is null || decoding is { IsValueCreated: true };

    internal bool IsCut => pieces is not null;

    internal PicturePiece[] Pieces => pieces ??= PicturePiece.Cut(Image);

    /// <summary>Adds an encoded copy of half the size of the smallest so far.</summary>
    public void AddReduction(Func<byte[]> read)
    {
        var smallest = ForWidth(0);
        smallest.reduced = Deferred(Name, smallest.Width / 2, smallest.Height / 2, read);
    }

    /// <summary>The smallest copy that is sharp when it is drawn this many pixels wide.</summary>
    internal Texture ForWidth(float pixels) =>
        reduced is not null && pixels <= Width * ReducedUpTo ? reduced.ForWidth(pixels) : this;

    /// <summary>The wanted copy, then the sharper ones, then the smaller ones down to the smallest.</summary>
    internal void ListStandIns(Texture wanted, List<Texture> copies)
    {
        copies.Clear();
        for (var copy = this; copy is not null; copy = copy.reduced)
            copies.Insert(copy.Width >= wanted.Width ? 0 : copies.Count, copy);
    }

    /// <summary>Whether the picture has been in or near the view at another size.</summary>
    internal bool WasNeededBeside(Texture wanted) =>
        (this != wanted && (encoded is null || decoding is not null)) || reduced?.WasNeededBeside(wanted) == true;
}
