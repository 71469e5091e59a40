using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The line that brings an actor into a shot, and when.</summary>
public sealed record Entrance(ScriptLine Line, Shot Shot, double Time);

/// <summary>Something seen in a shot, which follows the shot's music by itself.</summary>
public abstract class Actor
{
    const double AppearSeconds = 0.25;

    readonly double end;

    /// <param name="usualPlace">Holds unless the line says at=x,y,width,height.</param>
    protected Actor(Entrance entrance, SKRect usualPlace)
    {
        (Line, Shot, Start) = entrance;
        end = Start + Line.Setting("for", double.PositiveInfinity);
        Place = Numbers("at") switch
        {
            [] => usualPlace,
            [var x, var y, var width, var height] => SKRect.Create(x, y, width, height),
            [var x, var y, var height] => Easel.Around(x, y, height, height),
            _ => throw Line.Error("a place is written at=left,top,width,height or at=x,y,height"),
        };
    }

    /// <summary>The names of all pictures that it draws.</summary>
    public virtual IEnumerable<string> Pictures => [];

    public ScriptLine Line { get; }

    protected Shot Shot { get; }

    protected double Start { get; }

    public SKRect Place { get; }

    protected StringInstrument Strings =>
        Shot.Film.Strings ?? throw Line.Error($"\"{Line.Verb}\" needs an instrument with strings");

    public void Perform(Easel easel, double time)
    {
        if (time < Start || time >= end)
            return;
        using var kept = easel.Keep();
        if (time < Start + AppearSeconds && Start > Shot.Start)
        {
            var scale = float.Lerp(0.8f, 1, Motion.Ease((time - Start) / AppearSeconds));
            easel.Canvas.Scale(scale, scale, Place.MidX, Place.MidY);
        }
        Draw(easel, time);
    }

    protected abstract void Draw(Easel easel, double time);

    protected string[] List(string setting) => Line.Settings.TryGetValue(setting, out var text) ? text.Split(',') : [];

    protected float[] Numbers(string setting) => [.. List(setting).Select(text => (float)Line.Number(text))];

    protected T Option<T>(string setting) where T : struct, Enum => List(setting) is [var text] ? Line.Choice<T>(text) : default;

    /// <summary>Breathes between 0.5 and 1.</summary>
    protected static double Shimmer(double time) => 0.75 + 0.25 * Math.Sin(time * 6);
}
