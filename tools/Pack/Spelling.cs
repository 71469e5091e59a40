namespace Vesk.Pack;

/// <summary>Finds the name that somebody probably meant.</summary>
public static class Spelling
{
    /// <remarks>Of two that are as near, the one with the same letters: swapping two is the commonest slip.</remarks>
    public static string? Nearest(string name, IEnumerable<string> known) =>
        known.MinBy(other => (Distance(name, other), other.Except(name).Count()));

    static int Distance(string from, string to)
    {
        var row = Enumerable.Range(0, to.Length + 1).ToArray();
        for (var i = 1; i <= from.Length; i++)
        {
            var diagonal = row[0];
            row[0] = i;
            for (var j = 1; j <= to.Length; j++)
            {
                var replaced = diagonal + (char.ToLowerInvariant(from[i - 1]) == char.ToLowerInvariant(to[j - 1]) ? 0 : 1);
                diagonal = row[j];
                row[j] = Math.Min(replaced, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}
