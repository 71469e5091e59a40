/*
 * Draws a headstock with numbered pegs beside a dial for the touch that sounds now. Draw gets that
 * touch once and passes it on, so the lit peg and the dial agree. The touch's cents decide the
 * hand, the marks, the field's colour and the pointer. Touches here need at least one stop, since
 * the first one names the string.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The tuner: a hand turns the peg, the needle follows the string, and pegs that are right get their mark.</summary>
public sealed class TunerActor(Entrance entrance) : Actor(entrance, SKRect.Create(40, 24, 1200, 580))
{
    const double InTune = 3;
    const float DegreesPerCent = 1.05f;
    static readonly SKPoint Head = new(350, 320);
    static readonly SKPoint Axle = new(950, 360);

    public override IEnumerable<string> Pictures => [Headstock, "tuner-dial", "tuner-pointer", "tuned-mark", "guide-hand"];

    string Headstock => $"headstock-{Strings.Name}";

    /// <summary>The drawings are shown at 0.8 of their size.</summary>
    float HeadHeight => Strings.IsUkulele ? 304 : 400;

    protected override void Draw(Easel easel, double time)
    {
        easel.Window(Place, 0xFF5782BB, 0xFF2F4A96);
        easel.Picture(Headstock, Head.X, Head.Y, HeadHeight);
        var touch = Shot.TouchAt(time);
        for (var number = 1; number <= Strings.Open.Length; number++)
            DrawPeg(easel, number, touch, time);
        // The dial comes last because it leaves the canvas turned.
        DrawDial(easel, touch, time);
    }

    void DrawPeg(Easel easel, int number, Touch? current, double time)
    {
        var half = Strings.Open.Length / 2;
        // Numbers climb the right side and go down the left: of four strings, 1 and 2 are right in
        // rows 1 and 0, 3 and 4 left in rows 0 and 1.
        var (side, row) = number <= half ? (1, half - number) : (-1, number - half - 1);
        var (x, y) = (Head.X + side * 166, Head.Y - HeadHeight / 2 + 67 + 96 * row);
        var isCurrent = current?.Stops[0].String == number;
        // The hand shows only while the pitch is on its way, not for a steady touch.
        if (isCurrent && current!.Cents.From != current.Cents.To && time < current.End)
        {
            using var kept = easel.Keep();
            easel.Canvas.Translate(x, y);
            // A side of -1 mirrors the hand for the left pegs; Keep stops this before the peg's
            // disc is drawn.
            easel.Canvas.Scale(side, 1);
            easel.Canvas.RotateDegrees(14 * (float)Math.Sin(time * 7));
            easel.Picture("guide-hand", 84, 14, 96);
        }
        easel.Disc(x, y, 30, isCurrent ? Palette.Yellow : Palette.White);
        easel.Text($"{number}", x, y, 38, Palette.Ink);
        // The latest touch on the string decides, once it is 0.3 seconds old, so a mark can go
        // again when the string is replayed out of tune.
        var last = Shot.Touches.FindLast(touch => touch.Stops[0].String == number && touch.Time + 0.3 <= time);
        if (last != null && Math.Abs(last.CentsAt(time)) < InTune)
            easel.Picture("tuned-mark", x + side * 54, y, 50);
    }

    static void DrawDial(Easel easel, Touch? touch, double time)
    {
        var cents = touch?.CentsAt(time) ?? 0;
        easel.Picture("tuner-dial", Axle.X, Axle.Y - 112, 275);
        var field = Easel.Around(Axle.X, 490, 480, 130);
        var isRight = touch != null && Math.Abs(cents) < InTune;
        easel.Card(field, isRight ? Palette.Green : touch == null ? Palette.Ink : Palette.Red, Palette.Night);
        // The string's swing fades to about 37% each second, from 44 pixels to about 16, and stops
        // at the touch's end.
        var swing = touch != null && time < touch.End
            ? 44 * (float)(Math.Exp(touch.Time - time) * Math.Cos((time - touch.Time) * 40))
            : 0;
        easel.Curve(new(field.Left + 140, field.MidY), new(field.MidX + 55, field.MidY + swing),
            new(field.Right - 30, field.MidY), 6, Palette.Paper);
        if (touch != null)
            easel.Text(KeysActor.NameOf(touch.Stops[0].Pitch), field.Left + 72, field.MidY, 76, Palette.White);
        // Only the pointer is drawn after this turn. 40 cents too high lean it 42 degrees to the
        // right; without a touch it stands upright.
        easel.Canvas.RotateDegrees((float)cents * DegreesPerCent, Axle.X, Axle.Y);
        easel.Picture("tuner-pointer", Axle.X, Axle.Y - 84, 206);
    }
}
