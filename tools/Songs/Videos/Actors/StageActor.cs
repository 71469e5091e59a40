/*
 * Paints the back of a show from back to front: wall, cords, the sign with its cover, and last the
 * set, which goes over them all. The line's words give the wall colour, the cover and, optionally,
 * a ground colour for the cover.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The stage of a show: the colour of its back wall, and the song's cover that hangs there.</summary>
public sealed class StageActor(Entrance entrance) : Actor(entrance, Film.View)
{
    const string Boards = "show-set";
    const float Rim = 9;
    const float Corner = 16;

    static readonly SKRect Sign = SKRect.Create(890, 124, 190, 190);

    public override IEnumerable<string> Pictures => [Boards, Cover];

    string Cover => Line.Word(1);

    protected override void Draw(Easel easel, double time)
    {
        easel.Box(Place, 0, SKColor.Parse(Line.Word(0)));
        foreach (var x in new[] { Sign.Left + 40, Sign.Right - 40 })
            easel.Line(new(x, 0), new(x, Sign.Top), 5, Palette.Paper);
        // Adding the rim to the corner radius keeps the white border equally wide around the
        // corners.
        easel.Box(SKRect.Inflate(Sign, Rim, Rim), Corner + Rim, Palette.White);
        DrawCover(easel);
        easel.Picture(Boards, Place.MidX, Place.MidY, Place.Height);
    }

    void DrawCover(Easel easel)
    {
        // The clip must end with this method, or it would cut the set that is drawn next.
        using var kept = easel.Keep();
        using var shape = new SKRoundRect(Sign, Corner);
        easel.Canvas.ClipRoundRect(shape, antialias: true);
        if (Line.Words is not [_, _, var ground])
        {
            easel.Picture(Cover, Sign.MidX, Sign.MidY, Sign.Height);
            return;
        }
        // Clear fills only the clipped sign, so the wall keeps its colour.
        easel.Canvas.Clear(SKColor.Parse(ground));
        easel.Disc(Sign.MidX, Sign.MidY, Sign.Height * 0.35f, Palette.White.Faded(0.25));
        easel.Stand(Cover, SKRect.Create(Sign.Left + 13, Sign.Top + 56, Sign.Width - 26, 118));
    }
}
