using System.Numerics;

namespace Vesk.Gallery.Tests;

/// <summary>
/// Looks for each pixel around its place in the other picture. A font that is drawn a little larger or hinted leaves fewer than
/// the limit without their like; a missing beam leaves twice as many, a missing star a hundred times.
/// </summary>
static class PictureComparison
{
    const int Reach = 2;
    const float ColorTolerance = 0.3f;
    const int MostDifferences = 200;

    /// <summary>Paints what differs from the stored picture red.</summary>
    /// <returns>Whether a person would take them for the same.</returns>
    public static bool MarkDifferences(Texture picture, Texture stored)
    {
        var now = picture.GetPixels();
        var before = stored.GetPixels();
        var differences = 0;
        for (var y = 0; y < Math.Min(picture.Height, stored.Height); y++)
        {
            for (var x = 0; x < Math.Min(picture.Width, stored.Width); x++)
            {
                if (Has(before, stored.Width, x, y, now[y * picture.Width + x])
                    && Has(now, picture.Width, x, y, before[y * stored.Width + x]))
                {
                    continue;
                }
                differences++;
                picture.SetPixel(x, y, Color.Rgb(0xFF0000));
            }
        }
        return differences <= MostDifferences && Vector2.Distance(picture.Size, stored.Size) <= Reach;
    }

    static bool Has(Color[] pixels, int width, int x, int y, Color color)
    {
        for (var row = Math.Max(0, y - Reach); row <= Math.Min(pixels.Length / width - 1, y + Reach); row++)
        {
            for (var column = Math.Max(0, x - Reach); column <= Math.Min(width - 1, x + Reach); column++)
            {
                if (Vector4.Distance(pixels[row * width + column].ToVector(), color.ToVector()) < ColorTolerance)
                    return true;
            }
        }
        return false;
    }
}
