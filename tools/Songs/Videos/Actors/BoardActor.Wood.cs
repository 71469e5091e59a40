using SkiaSharp;

namespace Vesk.Songs;

public sealed partial class BoardActor
{
    const float HoleRadius = 236;
    const float FarAway = 3000;
    const string BodyOutline = "M-336 -620C-516 -420 -640 -340 -652 -250V250C-640 360 -560 470 -400 640L-40 1000H1400V-1000H40Z";
    const string LightOutline = "M-336 -1000H264V-620C144 -160 164 160 324 640V1000H-376V640Z";
    const string Pick = "M-32 -53C-16 -58 16 -58 32 -53C46 -48 52 -35 47 -20"
        + "C40 3 25 31 11 45C5 52 -5 52 -11 45C-25 31 -40 3 -47 -20C-52 -35 -46 -48 -32 -53Z";

    static readonly SKColor Fingerboard = 0xFF7B4632;
    static readonly SKColor FingerboardLight = 0xFF955B44;
    static readonly SKColor FingerboardEdge = 0xFF5E3222;
    static readonly SKColor HoleDark = 0xFF2E1424;
    static readonly SKColor HoleShade = 0xFF3A1C2E;
    static readonly SKColor Metal = 0xFFE3C79B;
    static readonly SKColor MetalEdge = 0xFFA57F52;
    static readonly SKColor Inlay = 0xFFF4E6CC;
    static readonly SKColor StringColor = 0xFFEBCB94;
    static readonly SKColor StringLight = 0xFFFBE6BF;

    static readonly Wood GuitarWood = new(0xFFF6B25F, 0xFFF9C27A, 0xFFE9A24C, 0xFFB8651F, 0xFFBF3E1E);
    static readonly Wood UkuleleWood = new(0xFF5FCF9F, 0xFF7FDDB4, 0xFF41B184, 0xFF0A6E4B, 0xFF0F8F62);

    sealed record Wood(SKColor Top, SKColor Light, SKColor Grain, SKColor Rim, SKColor Rosette);

    void DrawBody(Easel easel, float hole)
    {
        var wood = Strings.IsUkulele ? UkuleleWood : GuitarWood;
        using var kept = easel.Keep();
        easel.Canvas.Translate(hole - 16, 8);
        easel.Shape(BodyOutline, wood.Rim);
        easel.Canvas.Translate(16, -8);
        easel.Shape(BodyOutline, wood.Top);
        using (easel.Keep())
        {
            using var outline = SKPath.ParseSvgPathData(BodyOutline);
            easel.Canvas.ClipPath(outline, antialias: true);
            easel.Shape(LightOutline, wood.Light);
            for (var x = -568; x < 1200; x += 96)
                easel.Stroke($"M{x} -1000V-620C{x + 22} -100 {x - 26} 200 {x + 12} 640V1000", 4, wood.Grain.Faded(0.45));
        }

        easel.Disc(0, 0, HoleRadius + 44, wood.Rosette);
        easel.Disc(0, 0, HoleRadius + 32, Palette.Paper);
        easel.Disc(0, 0, HoleRadius + 20, wood.Rosette);
        for (var turn = 0; turn < 36; turn++)
        {
            using var turned = easel.Keep();
            easel.Canvas.RotateDegrees(10 * turn);
            easel.Canvas.Translate(0, -HoleRadius - 26);
            easel.Canvas.Scale(0.15f);
            easel.Shape(Pick, wood.Rosette);
        }
        easel.Disc(0, 0, HoleRadius + 8, wood.Rosette.Darker().Darker());
        easel.Disc(0, 0, HoleRadius, HoleShade);
        easel.Disc(26, 30, HoleRadius - 30, HoleDark);

        var height = 2 * NeckHalf + 40;
        easel.Box(Easel.Around(Bridge - Hole + 24, 10, 104, height), 26, HoleShade.Faded(0.25));
        easel.Box(Easel.Around(Bridge - Hole + 16, 0, 104, height), 26, Fingerboard);
        easel.Box(Easel.Around(Bridge - Hole, 0, 14, height - 90), 6, Inlay);
    }

    void DrawNeck(Easel easel, Look look)
    {
        var right = Math.Min(NeckEnd(look.Frets), look.Left + look.Width + 40);
        var half = NeckHalf;
        easel.Box(new SKRect(look.Left - 60, 16 - half, right + 10, half + 16), 18, Palette.Night.Faded(0.18));
        easel.Box(new SKRect(look.Left - 60, -half, right, half), 18, Fingerboard);
        easel.Box(new SKRect(look.Left - 60, -half, right, 9 - half), 4, FingerboardLight);
        easel.Box(new SKRect(look.Left - 60, half - 13, right, half), 4, FingerboardEdge);
        if (look.Left < 0)
        {
            easel.Box(new SKRect(look.Left - 60, -half - 14, 0, half + 14), 22, 0xFF8E2A12);
            easel.Box(new SKRect(look.Left - 60, -half - 14, 0, half + 2), 22, 0xFFBF5A2E);
            easel.Box(Easel.Around(0, 0, 24, 2 * half + 12), 8, Inlay);
        }

        // From far away there is room for a few numbers only.
        var isFar = look.Width > FarAway;
        for (var fret = 1; fret <= look.Frets && Wire(fret) < right; fret++)
        {
            var wire = Wire(fret);
            var middle = (Wire(fret - 1) + Wire(fret)) / 2;
            easel.Box(SKRect.Create(wire - 5, -half, 11, 2 * half), 0, Metal);
            easel.Box(SKRect.Create(wire + 3, -half, 4, 2 * half), 0, MetalEdge);
            if (view != View.Body && (!isFar || DottedFrets.Contains(fret)))
                easel.Text($"{fret}", middle, isFar ? -half - 46 : -half - 28, isFar ? 72 : 40, Palette.Ink);
            if (!DottedFrets.Contains(fret))
                continue;
            foreach (var y in fret == 12 ? [-Spacing, Spacing] : (ReadOnlySpan<float>)[0])
                easel.Disc(middle, y, 17, Inlay.Faded(0.9));
        }
    }
}
