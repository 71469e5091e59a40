namespace Vesk.Hear;

/// <summary>A command line, split into its options and the words that remain.</summary>
sealed class Options
{
    readonly Dictionary<string, string> values = [];

    public Options(string[] arguments, string[] withValue, string[] switches)
    {
        for (var i = 0; i < arguments.Length; i++)
        {
            if (switches.Contains(arguments[i]))
                values[arguments[i]] = "";
            else if (withValue.Contains(arguments[i]) && i + 1 < arguments.Length)
                values[arguments[i]] = arguments[++i];
            else
                Words.Add(arguments[i]);
        }
    }

    public List<string> Words { get; } = [];

    public string? this[string name] => values.GetValueOrDefault(name);

    public bool Has(string name) => values.ContainsKey(name);

    public double Positive(string name, double otherwise) =>
        this[name] is not { } text ? otherwise
        : double.TryParse(text, out var number) && double.IsFinite(number) && number > 0 ? number
        : throw new FormatException($"{name} takes a positive number.");
}
