namespace Vesk.Scene;

/// <summary>
/// Chooses the copy of a picture that a frame draws. No frame of a window waits for a huge picture: a smaller copy stands in
/// until it is decoded, and few reach the graphics card in one frame.
/// </summary>
sealed class PictureChooser
{
    const int HugePicture = 600_000;
    const int PixelsEachFrame = 1_500_000;

    bool isHurried;
    int pixelsLeft;

    public void BeginFrame(bool hurried) => (isHurried, pixelsLeft) = (hurried, PixelsEachFrame);

    public Texture Choose(Texture texture, float shownWidth, float shownHeight)
    {
        var wanted = texture.ForWidth(Math.Max(shownWidth, shownHeight * texture.Width / texture.Height));
        if (!isHurried || wanted.IsInUse || !texture.HasReductions)
            return wanted;
        var standIn = texture.StandInFor(wanted);
        var mayWait = wanted.Area >= HugePicture || standIn.IsInUse;
        if (mayWait && (!wanted.IsDecodedAhead || pixelsLeft <= 0))
        {
            wanted.DecodeAhead();
            return standIn;
        }
        pixelsLeft -= wanted.Area;
        return wanted;
    }

    public static void DecodeAhead(Texture texture, float shownWidth)
    {
        var wanted = texture.ForWidth(shownWidth);
        if (wanted.Area >= HugePicture)
            texture.StandInFor(wanted).DecodeAhead();
        wanted.DecodeAhead();
    }
}
