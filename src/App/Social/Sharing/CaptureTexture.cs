namespace Vesk.App.Social;

/// <summary>Copies a part of the screen into a picture and paints others over it. All places are in canvas units.</summary>
public static class CaptureTexture
{
    /// <summary>
    /// Pixels of a picture for each canvas unit: those of the screen, but a small window makes no small picture.
    /// </summary>
    static float Density => Math.Max(1, ScreenDensity);

    static float ScreenDensity => Screen.Current.Width / CanvasManager.instance.canvasRtf.Width;

    /// <param name="origin">The middle of the part, seen from the middle of the screen.</param>
    public static Texture GetTexture(Vector2 origin, float width, float height)
    {
        var screen = Screen.Current;
        var shown = ScreenDensity;
        var made = Density;
        var size = new Vector2(MathF.Ceiling(made * width), MathF.Ceiling(made * height)) * (shown / made);
        return Stage.Current.Shared<Renderer>().Capture(new Rect(origin * shown + (screen.Size - size) / 2, size), made / shown);
    }

    /// <summary>Paints a picture over another one, without smoothing its edges.</summary>
    /// <param name="mergePos">The lower left corner on the picture below.</param>
    /// <param name="color">Taken for the painted picture's own colours; only its opacity counts then.</param>
    public static Texture MergeTexture(
        Texture originTexture, Texture mergeTexture, Vector2 mergePos, float mergeScale, Color? color = null)
    {
        var corner = mergePos * Density;
        var step = Density * mergeScale;
        for (var x = First(corner.X); x < originTexture.Width && Covered(x, corner.X) < mergeTexture.Width; x++)
        {
            for (var y = First(corner.Y); y < originTexture.Height && Covered(y, corner.Y) < mergeTexture.Height; y++)
            {
                var over = mergeTexture.GetPixel(Covered(x, corner.X), Covered(y, corner.Y));
                if (over.A > 0)
                    originTexture.SetPixel(x, y, Color.Lerp(originTexture.GetPixel(x, y), color ?? over, over.A));
            }
        }
        return originTexture;

        int Covered(int pixel, float start) => (int)MathF.Ceiling((pixel - start) / step);

        static int First(float start) => Math.Max(0, (int)MathF.Ceiling(start));
    }
}
