/*
 * Replays the commands of a draw list in order, each turned into direct canvas calls with its own
 * matrix and paint settings. One paint and one rounded rectangle are reused for all commands, so
 * an instance must not draw on two threads at once.
 */
using SkiaSharp;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>The baseline: a finished draw list turned into plain canvas calls, with no scene behind it.</summary>
sealed class BareDrawing
{
    static readonly SKSamplingOptions Sampling = new(SKFilterMode.Linear);

    readonly SKPaint paint = new();
    readonly SKRoundRect rounded = new();

    public void Draw(SKCanvas canvas, DrawList list)
    {
        canvas.Clear(SKColors.Black);
        foreach (ref readonly var command in list.Commands)
        {
            // Undoes the Save of the matching Clip. Restore also brings back the older matrix,
            // which does no harm because each later drawing command sets its own.
            if (command.Kind == DrawKind.Unclip)
            {
                canvas.Restore();
                continue;
            }
            canvas.SetMatrix(command.Matrix);
            paint.Color = command.Color;
            paint.ColorFilter = command.Tint;
            paint.IsAntialias = command.Antialias;
            switch (command.Kind)
            {
                case DrawKind.Picture:
                    canvas.DrawImage((SKImage)command.Content!, command.Target, Sampling, paint);
                    break;
                case DrawKind.Text:
                    canvas.DrawText((SKTextBlob)command.Content!, 0, 0, paint);
                    break;
                case DrawKind.Clip:
                    // Save comes before the clip, so that Restore removes it.
                    canvas.Save();
                    rounded.SetRect(command.Target, command.Radius.Width, command.Radius.Height);
                    canvas.ClipRoundRect(rounded, antialias: command.Antialias);
                    break;
                // Skipping an unknown kind would make the baseline look cheaper than the list it
                // stands for.
                default:
                    throw new NotSupportedException($"The baseline does not draw a {command.Kind}.");
            }
        }
        canvas.ResetMatrix();
    }
}
