/*
 * Evaluates a formula by recursive descent: Sum calls Product, Product calls Factor, and Factor
 * returns to Sum for brackets. This nesting is what makes multiplication bind tighter than
 * addition. All of them advance the shared position, which is not reset, so an instance serves one
 * evaluation.
 */
using System.Globalization;

namespace Vesk.Pack;

/// <summary>Computes a formula of numbers, names, the four operations, remainder and floor.</summary>
sealed class Arithmetic(string formula, Func<string, double> valueOf, Place place)
{
    readonly string text = formula.Replace(" ", "").Replace("$", "");
    int position;

    public double Evaluate()
    {
        var result = Sum();
        // Text left over, as in "2)", and results such as 1/0 are refused here.
        return position == text.Length && double.IsFinite(result) ? result : throw Unreadable();
    }

    double Sum()
    {
        var result = Product();
        while (Take("+-") is { } sign)
            result += sign == '+' ? Product() : -Product();
        return result;
    }

    double Product()
    {
        var result = Factor();
        // Equal ranks run from left to right: 12/4*2 is 6.
        while (Take("*/%") is { } sign)
            result = sign switch { '*' => result * Factor(), '/' => result / Factor(), _ => result % Factor() };
        return result;
    }

    double Factor()
    {
        if (Take("-") is not null)
            return -Factor();
        if (Take("(") is not null)
        {
            var inner = Sum();
            return Take(")") is null ? throw Unreadable() : inner;
        }
        var start = position;
        while (position < text.Length && (char.IsLetterOrDigit(text[position]) || text[position] is '.' or '_'))
            position++;
        // floor takes just the next factor, so floor(7/2)*2 is 6. Other words are tried as numbers
        // before valueOf is asked.
        return text[start..position] switch
        {
            "" => throw Unreadable(),
            "floor" => Math.Floor(Factor()),
            var word => double.TryParse(word, CultureInfo.InvariantCulture, out var number) ? number : valueOf(word),
        };
    }

    char? Take(string signs) => position < text.Length && signs.Contains(text[position]) ? text[position++] : null;

    ContentException Unreadable() => new(place, $"cannot compute '{formula}'");
}
