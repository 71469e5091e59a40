using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The guitar or ukulele from close by with both hands on it, as in a mirror: head left, string 1 lowest.</summary>
public sealed partial class BoardActor : InstrumentActor
{
    public const double TurnSeconds = 1.4;
    public const float NeckHalf = 272;

    const float FirstFretWidth = 200;
    const float FretShrink = 0.944f;
    const float Head = -210;
    const float BentPerSemitone = 46;
    const double SwingSeconds = 1.2;
    const float Swing = 26;
    const float BadgeX = 74;

    static readonly int[] DottedFrets = [3, 5, 7, 9, 12];

    readonly View view;
    readonly int frets;
    readonly int strings;

    enum View { Whole, Neck, Body }

    /// <summary>Where the camera looks, in the instrument's own lengths, and how many frets lie before its body.</summary>
    readonly record struct Look(float Left, float Width, float Centre, float Frets)
    {
        public float LowerEdge => Centre + NeckHalf * Film.View.Width / Width;

        public static Look Between(Look from, Look to, float share) => new(
            float.Lerp(from.Left, to.Left, share), float.Lerp(from.Width, to.Width, share),
            float.Lerp(from.Centre, to.Centre, share), float.Lerp(from.Frets, to.Frets, share));
    }

    public BoardActor(Entrance entrance) : base(entrance)
    {
        view = Option<View>("view");
        frets = view == View.Neck ? 18 : (int)Line.Setting("frets", 4);
        strings = Strings.Open.Length;
    }

    /// <summary>Where blocks and tiles stand: below the instrument, and right of the hand on its neck.</summary>
    public static SKRect DeskOf(Shot shot) => shot.Instrument is BoardActor { view: not View.Body }
        ? SKRect.Create(584, 444, 456, 160)
        : SKRect.Create(220, 444, 820, 160);

    Look Goal => field == default ? field = PlanLook() : field;

    float Spacing => strings == 4 ? 130 : 84;

    float Hole => HoleAt(frets);

    /// <summary>On a long neck the bridge is in its true place, twice as far from the nut as fret 12.</summary>
    float Bridge => frets > 12 ? FirstFretWidth / (1 - FretShrink) : Hole + 480;

    public override object ViewAt(double time) => (LookAt(time), TurnAt(time));

    public override void DrawStill(Easel easel, double time)
    {
        using var kept = easel.Keep();
        var look = LookAt(time);
        Aim(easel, look, TurnAt(time));
        if (HoleAt(look.Frets) - 700 < look.Left + look.Width)
            DrawBody(easel, HoleAt(look.Frets));
        DrawNeck(easel, look);
    }

    protected override void Draw(Easel easel, double time)
    {
        var look = LookAt(time);
        Aim(easel, look, TurnAt(time));
        if (Shot.TouchAt(time) is { Manner: Manner.Warm or Manner.Bright } touch)
        {
            SKColor light = touch.Manner == Manner.Warm ? 0xFFF17A24 : 0xFFBFEFFF;
            easel.Disc(Hole, 0, HoleRadius, light.Faded(0.85 - 0.6 * Motion.Ease((time - touch.Time) / touch.Length)));
        }
        var hasLeftHand = view != View.Body && Shot.Touches.Exists(touch => Held(touch).Length > 0);
        if (hasLeftHand)
            FrettingHand.DrawThumb(easel, LeftMotion.At(time));
        var side = TurnAt(time) < 0 ? -1 : 1;
        for (var number = strings; number > 0; number--)
            DrawString(easel, number, side * StringY(number), time);
        if (hasLeftHand)
            DrawLeftHand(easel, time);
        if (view != View.Neck && Line.Setting("hands", 1) > 0)
            DrawRightHand(easel, time);
        for (var number = 1; number <= strings; number++)
            DrawBadge(easel, number, new(look.Left + BadgeX, side * StringY(number)), time);
    }

    public override float LoweredAt(double time) => LookAt(time).LowerEdge - Goal.LowerEdge;

    static float Wire(double fret) => FirstFretWidth * (1 - MathF.Pow(FretShrink, (float)fret)) / (1 - FretShrink);

    static float NeckEnd(float frets) => Wire(frets) + 90;

    static float HoleAt(float frets) => NeckEnd(frets) + 366;

    float StringY(int number) => ((strings + 1) / 2f - number) * Spacing;

    /// <summary>1 as in a mirror, 0 when it is seen from its side, -1 when it has been turned over.</summary>
    float TurnAt(double time) =>
        Shot.TurnsAt is { } start ? MathF.Cos(MathF.PI * Motion.Ease((time - start) / TurnSeconds)) : 1;

    Look LookAt(double time) =>
        Last<BoardActor>() is { } last ? Look.Between(last.Goal, Goal, TravelledAt(time)) : Goal;

    Look PlanLook()
    {
        var (centre, height) = HasCompany ? (Place.MidY, Place.Height) : (300f, 450f);
        var narrowest = Film.View.Width * 2 * (NeckHalf + 12) / height;
        if (view == View.Neck)
            return new(Head, Math.Max(narrowest, Wire(Line.Setting("frets", 9) + 0.6) - Head), centre, frets);
        var right = Bridge + 90;
        var width = Math.Max(narrowest, view == View.Body ? 1640 : right - Head);
        return new(view == View.Body ? Math.Max(right - width, Head) : Head, width, centre, frets);
    }

    static void Aim(Easel easel, Look look, float turn)
    {
        easel.Canvas.Translate(Film.View.Left, look.Centre);
        easel.Canvas.Scale(Film.View.Width / look.Width);
        easel.Canvas.Translate(-look.Left, 0);
        easel.Canvas.Scale(1, Math.Abs(turn));
    }

    void DrawString(Easel easel, int number, float y, double time)
    {
        var gauge = strings == 4 ? 8 : 4 + 1.3f * number;
        var tone = Shot.Tones.FindLast(tone => tone.Stop.String == number && tone.SoundsAt(time));
        if (Shot.IsLit(number, time))
            easel.Line(new(Head, y), new(Bridge, y), 34, Palette.Yellow.Faded(0.45));

        var stopped = new SKPoint(0, y);
        if (tone is { Stop.Fret: > 0 })
            stopped = new(Wire(tone.Stop.Fret + tone.Touch.SlideAt(time)), y - BentPerSemitone * (float)tone.Touch.BendAt(time));
        if (tone != null)
        {
            easel.Lines([new(Head, y), new(0, y), stopped], gauge, StringColor);
            DrawSwing(easel, stopped, new(Bridge, y), gauge, tone, time);
            return;
        }
        var line = SKRect.Create(Head, y - gauge / 2, Bridge - Head, gauge);
        easel.Box(line with { Top = line.Top + 7, Bottom = line.Bottom + 7 }, 0, HoleShade.Faded(0.28));
        easel.Box(line, 0, StringColor);
        easel.Box(line with { Bottom = line.Top + gauge * 0.35f }, 0, StringLight);
    }

    static void DrawSwing(Easel easel, SKPoint from, SKPoint to, float gauge, Tone tone, double time)
    {
        var age = time - tone.Time;
        var middle = Motion.Between(from, to, 0.5f);
        var width = 2 * Swing * MathF.Pow((float)Math.Max(0, 1 - age / SwingSeconds), 2);
        var color = tone.Touch.Manner is Manner.Buzz or Manner.Harsh ? Palette.Finger(4) : Palette.Yellow;
        easel.Lens(from, to, width, color.Faded(0.3));
        easel.Curve(from, middle + new SKPoint(0, width * (float)Math.Cos(age * 40)), to, gauge + 3, color);
    }

    /// <summary>The string's number, which grows while it sounds, and the note of the open string.</summary>
    void DrawBadge(Easel easel, int number, SKPoint place, double time)
    {
        var (x, y) = (place.X, place.Y);
        var tone = Shot.Tones.FindLast(tone => tone.Stop.String == number && tone.SoundsAt(time));
        var radius = tone == null ? 30 : 30 + 14 * Motion.Overshoot((time - tone.Time) / 0.15);
        easel.Disc(x, y + 5, radius, HoleShade.Faded(0.35));
        easel.Disc(x, y, radius, tone != null || Shot.IsLit(number, time) ? Palette.Yellow : Palette.White);
        easel.Text($"{number}", x, y, radius * 1.2f, Palette.Ink);
        easel.Text(KeysActor.NameOf(Strings.Open[number - 1]), x + 66, y - 20, 32, Palette.White);
    }
}
