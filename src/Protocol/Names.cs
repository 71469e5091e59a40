namespace Vesk.Protocol;

public static class Names
{
    /// <summary>A name as a Chinese sentence begins with it: one that ends in letters or figures stands off.</summary>
    public static string AsSubject(string name) => name is [.., var last] && char.IsAsciiLetterOrDigit(last) ? name + " " : name;
}
