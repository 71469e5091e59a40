namespace Vesk.Drive;

// How well the labels in view can be read.
public sealed partial class Driver
{
    const double LeastContrast = 4.5;
    const double LeastContrastOfLarge = 3;
    const float LargeFontSize = 24;

    /// <summary>
    /// The labels in view that stand out too little from their ground, a line each; grey buttons are among them.
    /// </summary>
    public string FaintTexts()
    {
        var labels = Sight.Labels().Where(label => label.Value.Trim() != "" && !Sight.IsBehindPanel(label.Node)).ToList();
        var written = Pixels();
        labels.ForEach(label => label.Enabled = false);
        var bare = Pixels();
        labels.ForEach(label => label.Enabled = true);

        var faint = from label in labels
                    let contrast = Contrast(Stage.Screen.ToPixels(Sight.ViewOf(label.Node)!.Value), written, bare)
                    where contrast < (label.Bold && label.FittedFontSize >= LargeFontSize ? LeastContrastOfLarge : LeastContrast)
                    orderby contrast
                    select $"{contrast:0.0} \"{Sight.Reading(label).ReplaceLineEndings(" ")}\" {label.Node.Path}\n";
        return string.Concat(faint);
    }

    Color[] Pixels()
    {
        using var picture = Stage.Shared<Renderer>().Capture();
        return picture.GetPixels();
    }

    /// <summary>The contrast of the strokes' inner pixels, which no smoothed edge has made fainter.</summary>
    double Contrast(Rect area, Color[] written, Color[] bare)
    {
        var width = (int)Stage.Screen.Width;
        var contrasts = new List<double>();
        for (var y = (int)area.Bottom; y < (int)area.Top; y++)
        {
            for (var pixel = y * width + (int)area.Left; pixel < y * width + (int)area.Right; pixel++)
            {
                if (written[pixel] != bare[pixel])
                    contrasts.Add(Contrast(written[pixel], bare[pixel]));
            }
        }
        contrasts.Sort();
        return contrasts.Count == 0 ? double.MaxValue : contrasts[contrasts.Count * 9 / 10];
    }

    static double Contrast(Color one, Color other)
    {
        var a = Luminance(one);
        var b = Luminance(other);
        return (Math.Max(a, b) + 0.05) / (Math.Min(a, b) + 0.05);
    }

    static double Luminance(Color color) => 0.2126 * Linear(color.R) + 0.7152 * Linear(color.G) + 0.0722 * Linear(color.B);

    static double Linear(float share) => share <= 0.04045 ? share / 12.92 : Math.Pow((share + 0.055) / 1.055, 2.4);
}
