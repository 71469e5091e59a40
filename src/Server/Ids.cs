using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server;

/// <summary>Makes the ids of 24 hex digits by which the app knows things.</summary>
public static class Ids
{
    public const int Length = 24;

    public static string New() => RandomNumberGenerator.GetHexString(Length, lowercase: true);

    public static bool IsId(string text) => text.Length == Length && text.All(char.IsAsciiHexDigitLower);

    /// <summary>The id of something that has a lasting name: the same on every machine and in every run.</summary>
    public static string Of(string name) => Hash(name)[..Length];

    /// <summary>A secret of 256 random bits.</summary>
    internal static string NewToken() => RandomNumberGenerator.GetHexString(64, lowercase: true);

    internal static string Hash(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
