namespace Vesk.App.Framework;

public static partial class IOTools
{
    /// <summary>Joins two parts of a path or address with one forward slash.</summary>
    public static string Combine(string path1, string path2)
    {
        var (head, tail) = (path1.Replace('\\', '/'), path2.Replace('\\', '/'));
        return (head.EndsWith('/') ? head : head + "/") + (tail.StartsWith('/') ? tail[1..] : tail);
    }
}
