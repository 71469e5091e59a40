/*
 * Gathers a frame's canvas calls in one array and plays them back on a Skia canvas. Add hands out
 * slots in drawing order, FrameChanges writes each call's Box through Placed, and Replay then sets
 * each matrix and either clips or draws. A replay limited to places needs those boxes first. Each
 * clip needs a later Unclip, because the canvas's save stack and the search for a clip's end both
 * rely on the pairs.
 */
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>The canvas calls of one frame; its memory is used again for the next.</summary>
public sealed class DrawList
{
    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    /// <summary>
    /// Round ends and joins reach no further than half the pen's width, which is all that
    /// FrameChanges adds to a box for the stroke.
    /// </summary>
    readonly SKPaint paint = new() { StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
    readonly SKRoundRect rounded = new();
    DrawCommand[] commands = new DrawCommand[256];
    int count;

    public ReadOnlySpan<DrawCommand> Commands => commands.AsSpan(0, count);

    public void Replay(SKCanvas canvas) => Replay(canvas, null, 0);

    /// <summary>
    /// Leaves out what lies outside all places, in which the frame's changes were found, and what comes before the first call that
    /// is seen there.
    /// </summary>
    internal void Replay(SKCanvas canvas, List<SKRectI>? places, int first)
    {
        var saved = canvas.Save();
        for (var i = 0; i < count; i++)
        {
            ref readonly var command = ref commands[i];
            if (command.Kind == DrawKind.Unclip)
            {
                canvas.Restore();
                continue;
            }
            // A clip that starts before the first seen call is skipped only if it also ends before
            // it. With first at 5, a clip from 3 to 9 stays, since it still holds for call 5.
            if ((places is not null && !Touches(places, command.Box)) || (i < first && EndOf(i) < first))
            {
                // Goes to the matching Unclip, which the loop then steps past, so neither the
                // clip's Save nor its Restore happens.
                i = EndOf(i);
                continue;
            }
            canvas.SetMatrix(command.Matrix);
            if (command.Kind is DrawKind.Clip or DrawKind.ClipOut)
                Clip(canvas, command);
            else
                Draw(canvas, command);
        }
        canvas.RestoreToCount(saved);
    }

    internal int Count => count;

    internal Span<DrawCommand> Placed => commands.AsSpan(0, count);

    /// <summary>Forgets all commands but the first few.</summary>
    internal void Truncate(int kept)
    {
        // Drops the references to Skia objects and leaves blank slots, on which Add relies as it
        // sets only Kind.
        Array.Clear(commands, kept, count - kept);
        count = kept;
    }

    /// <summary>
    /// Fill the command before the next Add, which may move the array and leave this reference in
    /// the old one.
    /// </summary>
    internal ref DrawCommand Add(DrawKind kind)
    {
        if (count == commands.Length)
            Array.Resize(ref commands, count * 2);
        ref var command = ref commands[count++];
        command.Kind = kind;
        return ref command;
    }

    static bool Touches(List<SKRectI> places, SKRectI box)
    {
        foreach (var place in places)
        {
            if (place.IntersectsWith(box))
                return true;
        }
        return false;
    }

    /// <summary>The place of the Unclip that ends a clip; for any other command its own.</summary>
    int EndOf(int index)
    {
        // For Clip, Box, Clip, Unclip, Unclip from index 0 the depth goes 1, 1, 2, 1, 0, so the
        // result is 4.
        for (var depth = 0; ; index++)
        {
            depth += commands[index].Kind switch { DrawKind.Clip or DrawKind.ClipOut => 1, DrawKind.Unclip => -1, _ => 0 };
            if (depth == 0)
                return index;
        }
    }

    void Clip(SKCanvas canvas, in DrawCommand command)
    {
        canvas.Save();
        var operation = command.Kind == DrawKind.Clip ? SKClipOperation.Intersect : SKClipOperation.Difference;
        if (command.Content is SKPath path)
        {
            canvas.ClipPath(path, operation, command.Antialias);
            return;
        }
        rounded.SetRect(command.Target, command.Radius.Width, command.Radius.Height);
        canvas.ClipRoundRect(rounded, operation, command.Antialias);
    }

    void Draw(SKCanvas canvas, in DrawCommand command)
    {
        paint.Color = command.Color;
        paint.ColorFilter = command.Tint;
        // Null unless Content is a shader, which also removes one that an earlier call left in the
        // shared paint.
        paint.Shader = command.Content as SKShader;
        paint.IsAntialias = command.Antialias;
        paint.IsStroke = command.Stroke > 0;
        paint.StrokeWidth = command.Stroke;

        var target = command.Target;
        switch (command.Kind)
        {
            case DrawKind.Picture:
                canvas.DrawImage((SKImage)command.Content!, target, Smooth, paint);
                break;
            case DrawKind.Patch:
                canvas.DrawImage((SKImage)command.Content!, command.Source, target, Smooth, paint);
                break;
            case DrawKind.NineSlice:
                canvas.DrawImageNinePatch((SKImage)command.Content!, command.Centre, target, SKFilterMode.Linear, paint);
                break;
            case DrawKind.Box:
                canvas.DrawRoundRect(target, command.Radius, paint);
                break;
            case DrawKind.Line:
                canvas.DrawLine(target.Left, target.Top, target.Right, target.Bottom, paint);
                break;
            case DrawKind.Path:
                canvas.DrawPath((SKPath)command.Content!, paint);
                break;
            case DrawKind.Recording:
                // With a paint Skia blends the recording as one layer, which full opacity does not
                // need; Tint counts only then.
                canvas.DrawPicture((SKPicture)command.Content!, command.Color.Alpha < 255 ? paint : null);
                break;
            case DrawKind.Text:
                canvas.DrawText((SKTextBlob)command.Content!, 0, 0, paint);
                break;
        }
    }
}
