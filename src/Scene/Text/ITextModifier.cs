using System.Numerics;

namespace Vesk.Scene;

/// <summary>
/// A component that moves single characters of the text on its object; it calls <see cref="Text.Refresh"/> when it changes.
/// </summary>
public interface ITextModifier
{
    /// <summary>Adds to the offsets: one for each code unit of the string, marks and line breaks included, y upward.</summary>
    void Shift(Text text, Span<Vector2> offsets);
}
