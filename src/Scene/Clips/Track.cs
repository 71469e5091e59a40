using System.Globalization;
using System.Numerics;

namespace Vesk.Scene;

public enum TrackProperty { Position, X, Y, Size, Width, Height, Scale, ScaleX, ScaleY, Rotation, Alpha, Color, Sprite, Active }

/// <summary>How one property of one object changes during a clip.</summary>
public sealed class Track
{
    Key[] keys = [new(0, Vector4.Zero, null)];

    /// <summary>The name or path of an object below the animator; empty for the animator's own.</summary>
    public string Path { get; set; } = "";

    public TrackProperty Property { get; set; }

    /// <summary>Such as "0: 0,0; 0.5: 20,40 OutBack; 1: 0,0": seconds, the value, and how it is approached.</summary>
    public string Keys
    {
        get;
        set
        {
            keys = [.. value.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(ParseKey)];
            if (keys.Length == 0 || keys.Zip(keys.Skip(1)).Any(pair => pair.First.Time > pair.Second.Time))
                throw new FormatException($"The keys \"{value}\" must be at least one, in the order of their times.");
            field = value;
        }
    } = "";

    /// <summary>The ease of the keys that name none of their own.</summary>
    public Ease Ease { get; set; } = Ease.InOutSine;

    /// <summary>The keys are added to the value that the object had before it was first moved.</summary>
    public bool Relative { get; set; }

    /// <summary>For <see cref="TrackProperty.Sprite"/>, whose keys are indices into this list.</summary>
    public List<Sprite> Sprites { get; set; } = [];

    internal float End => keys[^1].Time;

    internal Vector4 At(float time)
    {
        var next = 0;
        while (next < keys.Length && keys[next].Time <= time)
            next++;
        var before = keys[Math.Max(next - 1, 0)];
        if (next == 0 || next == keys.Length || Property is TrackProperty.Sprite or TrackProperty.Active)
            return before.Value;
        var after = keys[next];
        var share = (time - before.Time) / (after.Time - before.Time);
        return Vector4.Lerp(before.Value, after.Value, (after.Ease ?? Ease).At(share));
    }

    static Key ParseKey(string text)
    {
        if (text.Replace(", ", ",").Split([':', ' '], StringSplitOptions.RemoveEmptyEntries)
            is not [var time, var value, .. var rest])
        {
            throw new FormatException($"The key \"{text}\" needs a time and a value, as in \"0.5: 20\".");
        }
        return new Key(Number(time), ParseValue(value), rest is [var ease] ? Enum.Parse<Ease>(ease, ignoreCase: true) : null);
    }

    static Vector4 ParseValue(string text) => text.Split(',') switch
    {
        [['#', ..]] => Color.Parse(text).ToVector(),
        [var x, var y] => new Vector4(Number(x), Number(y), 0, 0),
        _ => new Vector4(Number(text)),
    };

    static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    readonly record struct Key(float Time, Vector4 Value, Ease? Ease);
}
