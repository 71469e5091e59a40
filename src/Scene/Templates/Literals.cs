/*
 * Turns text into a value of a wanted type, reading plain and compound numbers in the invariant
 * culture so that the system's language doesn't matter. Parse tries the special types in turn and
 * leaves the rest to Convert. Compound types are split at commas and go through ParseCompound,
 * which chooses by type and by count of numbers.
 */
using System.Globalization;
using System.Numerics;

namespace Vesk.Scene;

/// <summary>Reads the values that templates write as plain text.</summary>
public static class Literals
{
    /// <summary>
    /// A type added here also needs its arms in ParseCompound, which matches by the type's name.
    /// </summary>
    static readonly Type[] Compounds = [typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Rect), typeof(Insets)];

    /// <summary>Whether a value is written with commas, so that a list of them is divided by semicolons.</summary>
    public static bool IsCompound(Type type) => Array.IndexOf(Compounds, type) >= 0;

    public static bool CanParse(Type type) =>
        type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(decimal) || type == typeof(Color)
            || IsCompound(type);

    /// <exception cref="FormatException">The text is no value of the type.</exception>
    public static object Parse(Type type, string text)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string) || type == typeof(object))
            return text;
        if (type == typeof(Color))
            return Color.Parse(text);
        if (type.IsEnum)
        {
            // Hyphens are dropped and case is ignored, so upper-left finds a member UpperLeft.
            return Enum.TryParse(type, text.Replace("-", ""), ignoreCase: true, out var value)
                ? value
                : throw new FormatException();
        }
        if (IsCompound(type))
        {
            return ParseCompound(type,
                Array.ConvertAll(text.Split(','), part => float.Parse(part, CultureInfo.InvariantCulture)));
        }
        return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
    }

    /// <summary>The type of an array's or list's items; null for any other type.</summary>
    public static Type? ItemTypeOf(Type type)
    {
        if (type.IsArray)
            return type.GetElementType();
        // Lists and the one-argument interfaces they implement, such as IEnumerable, pass; a
        // dictionary has two arguments and gives null.
        return type is { IsGenericType: true, GenericTypeArguments: [var item] }
            && type.IsAssignableFrom(typeof(List<>).MakeGenericType(item)) ? item : null;
    }

    /// <summary>
    /// One number fills a Vector2, a Vector3 or all four insets. Two insets serve opposite sides:
    /// 4,8 gives left and right 4, top and bottom 8. A count without an arm is a FormatException.
    /// </summary>
    static object ParseCompound(Type type, float[] numbers) => (type.Name, numbers) switch
    {
        (nameof(Vector2), [var all]) => new Vector2(all),
        (nameof(Vector2), [var x, var y]) => new Vector2(x, y),
        (nameof(Vector3), [var all]) => new Vector3(all),
        (nameof(Vector3), [var x, var y, var z]) => new Vector3(x, y, z),
        (nameof(Vector4), [_, _, _, _]) => new Vector4(numbers),
        (nameof(Rect), [var x, var y, var width, var height]) => new Rect(x, y, width, height),
        (nameof(Insets), [var all]) => new Insets(all),
        (nameof(Insets), [var x, var y]) => new Insets(x, y, x, y),
        (nameof(Insets), [var left, var top, var right, var bottom]) => new Insets(left, top, right, bottom),
        _ => throw new FormatException(),
    };
}
