using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The guitar or ukulele from close by with both hands on it, as in a mirror: head left, string 1 lowest.</summary>
public sealed partial class BoardActor : Actor
{
    const float Nut = 130;
    const float NeckHalf = 122;
    const float FirstFretWidth = 165;
    const float FretShrink = 0.93f;
    const float HoleRadius = 150;
    const float BentPerSemitone = 22;

    static readonly SKColor Fingerboard = 0xFF6B3A26;
    static readonly SKColor DarkWood = 0xFF3A1B22;
    static readonly SKColor Metal = 0xFFD9CDB8;
    static readonly int[] DottedFrets = [3, 5, 7, 9];

    readonly View view;
    readonly int frets;
    readonly int strings;

    enum View { Whole, Neck, Body }

    public BoardActor(Entrance entrance) : base(entrance, SKRect.Create(40, 24, 1200, 396))
    {
        view = Option<View>("view");
        frets = view == View.Neck ? 10 : (int)Line.Setting("frets", 4);
        strings = Strings.Open.Length;
    }

    float Spacing => strings == 4 ? 58 : 39;

    float Shoulder => Wire(frets) + 30;

    float Hole => Shoulder + 250;

    float Bridge => Hole + 370;

    protected override void Draw(Easel easel, double time)
    {
        easel.Window(Place, Palette.Paper, Palette.Edge);
        var (left, width, centre) = view switch
        {
            View.Neck => (0f, 1150f, 0.42f),
            View.Body => (Shoulder - 230, 1080, 0.6f),
            _ => (0, Bridge + 110, 0.5f),
        };
        easel.Canvas.Translate(Place.Left, Place.Top + Place.Height * centre);
        easel.Canvas.Scale(Place.Width / width);
        easel.Canvas.Translate(-left, 0);

        var hasLeftHand = view != View.Body && Shot.Touches.Exists(touch => Held(touch).Length > 0);
        if (hasLeftHand)
            DrawThumbBehindNeck(easel, time);
        if (view != View.Neck)
            DrawBody(easel, time);
        DrawNeck(easel);
        for (var number = 1; number <= strings; number++)
            DrawString(easel, number, left + 44, time);
        if (hasLeftHand)
            DrawLeftHand(easel, time);
        if (view != View.Neck && Line.Setting("hands", 1) > 0)
            DrawRightHand(easel, time);
    }

    static float Wire(double fret) => Nut + FirstFretWidth * (1 - MathF.Pow(FretShrink, (float)fret)) / (1 - FretShrink);

    float StringY(int number) => ((strings + 1) / 2f - number) * Spacing;

    void DrawBody(Easel easel, double time)
    {
        var (top, rim) = Strings.IsUkulele ? ((SKColor)0xFF6FD0A0, (SKColor)0xFF2E9468) : (0xFFF6B868, 0xFFD98A3D);
        easel.Box(new SKRect(Shoulder - 70, -330, Bridge + 600, 330), 250, rim);
        easel.Box(new SKRect(Shoulder - 56, -316, Bridge + 600, 316), 240, top);
        easel.Ring(Hole, 0, HoleRadius + 22, 10, Strings.IsUkulele ? Palette.Paper : Palette.Red);
        easel.Disc(Hole, 0, HoleRadius, DarkWood);
        if (Shot.TouchAt(time) is { Manner: Manner.Warm or Manner.Bright } touch)
        {
            SKColor light = touch.Manner == Manner.Warm ? 0xFFF17A24 : 0xFFBFEFFF;
            easel.Disc(Hole, 0, HoleRadius, light.Faded(0.85 - 0.6 * Motion.Ease((time - touch.Time) / touch.Length)));
        }
        easel.Box(Easel.Around(Bridge + 14, 0, 84, 310), 22, Fingerboard);
        easel.Box(Easel.Around(Bridge, 0, 12, 2 * NeckHalf), 6, Palette.Paper);
    }

    void DrawNeck(Easel easel)
    {
        easel.Box(new SKRect(-60, -NeckHalf - 20, Nut, NeckHalf + 20), 30, 0xFFA8623A);
        easel.Box(new SKRect(Nut, -NeckHalf, Shoulder + 30, NeckHalf), 8, Fingerboard);
        easel.Box(Easel.Around(Nut, 0, 18, 2 * NeckHalf + 8), 5, Palette.White);
        for (var fret = 1; fret <= frets; fret++)
        {
            easel.Box(Easel.Around(Wire(fret), 0, 8, 2 * NeckHalf), 3, Metal);
            if (view != View.Body)
                easel.Text($"{fret}", Wire(fret - 0.5), -NeckHalf - 22, 28, Palette.Ink);
            if (DottedFrets.Contains(fret))
                easel.Disc(Wire(fret - 0.5), 0, 9, Metal.Faded(0.7));
        }
    }

    void DrawString(Easel easel, int number, float badgeX, double time)
    {
        var y = StringY(number);
        var gauge = 2.5f + (StringInstrument.Ukulele.Open[0] - Strings.Open[number - 1]) * 0.2f;
        var tone = Shot.Tones.FindLast(tone => tone.Stop.String == number && tone.SoundsAt(time));
        if (Shot.IsLit(number, time))
            easel.Line(new(0, y), new(Bridge, y), 24, Palette.Yellow.Faded(0.7 * Shimmer(time)));

        var (stopped, end) = (new SKPoint(Nut, y), new SKPoint(Bridge, y));
        if (tone is { Stop.Fret: > 0 })
            stopped = new(Wire(tone.Stop.Fret + tone.Touch.SlideAt(time)), y - BentPerSemitone * (float)tone.Touch.BendAt(time));
        easel.Lines([new(0, y), new(Nut, y), stopped], gauge, Palette.Paper);
        if (tone == null)
            easel.Line(stopped, end, gauge, Palette.Paper);
        else
            DrawSwing(easel, stopped, end, gauge, tone, time);

        easel.Disc(badgeX, y, 18, tone != null || Shot.IsLit(number, time) ? Palette.Yellow : Palette.White);
        easel.Text($"{number}", badgeX, y, 27, Palette.Ink);
    }

    static void DrawSwing(Easel easel, SKPoint from, SKPoint to, float gauge, Tone tone, double time)
    {
        var age = time - tone.Time;
        var width = (float)((16 + 2.5 * gauge) * Math.Exp(-0.9 * age));
        var middle = Motion.Between(from, to, 0.5f);
        easel.Curve(from, middle + new SKPoint(0, width), to, gauge * 0.6f, 0xFFB98A2C);
        easel.Curve(from, middle - new SKPoint(0, width), to, gauge * 0.6f, 0xFFB98A2C);
        var color = tone.Touch.Manner is Manner.Buzz or Manner.Harsh ? Palette.Finger(4) : Palette.Finger(3);
        easel.Curve(from, middle + new SKPoint(0, width * (float)Math.Cos(age * 40)), to, gauge + 2, color);
    }
}
