namespace Vesk.Protocol;

public static class Names
{
    /// <summary>A name as a Chinese sentence begins with it: one that ends in letters or figures stands off.</summary>
    public static string AsSubject(string name) => name is [.., var last] && char.IsAsciiLetterOrDigit(last) ? name + " " : name;

    /// <summary>Whether a search for these words finds the name, in letters and signs of whatever case and width.</summary>
    public static bool IsFound(string name, string words) => Plain(name).Contains(Plain(words), StringComparison.OrdinalIgnoreCase);

    /// <summary>A sign of full width has its blank in itself.</summary>
    static string Plain(string text) => string.Concat(text.Where(letter => !char.IsWhiteSpace(letter))
        .Select(letter => letter is >= '！' and <= '～' ? (char)(letter - '！' + '!') : letter));
}
