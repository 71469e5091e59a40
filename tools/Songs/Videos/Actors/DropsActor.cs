using SkiaSharp;

namespace Vesk.Songs;

/// <summary>
/// A picture for each string that is struck: it drops from above onto its string, and lies there until the next touch. The place
/// reaches from the first string struck to the last.
/// </summary>
public sealed class DropsActor(Entrance entrance) : Actor(entrance, SKRect.Create(300, 260, 600, 260))
{
    const double FallSeconds = 0.5;
    const float Size = 84;

    public override IEnumerable<string> Pictures => [Line.Word(0)];

    protected override void Draw(Easel easel, double time)
    {
        var tones = Shot.Tones.Where(tone => tone.Touch == Shot.TouchAt(time)).ToList();
        foreach (var (index, tone) in tones.Index().Where(each => each.Item.Time <= time))
        {
            var share = index / Math.Max(1f, tones.Count - 1);
            var (x, y) = (float.Lerp(Place.Left, Place.Right, share), float.Lerp(Place.Top, Place.Bottom, share));
            var fallen = (float)Math.Min(1, (time - tone.Time) / FallSeconds);
            if (fallen == 1)
                easel.Disc(x, y, Size * 0.62f, Palette.Yellow.Faded(0.5 * Shimmer(time + index)));
            easel.Picture(Line.Word(0), x, float.Lerp(-Size, y, fallen * fallen), Size);
        }
    }
}
