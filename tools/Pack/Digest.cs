using System.Security.Cryptography;
using System.Text;

namespace Vesk.Pack;

/// <summary>Short keys that change with what they are made of.</summary>
static class Digest
{
    public static string Of(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    public static string Of(Stream stream) => Convert.ToHexStringLower(MD5.HashData(stream));

    public static string Of(string text) => Of(Encoding.UTF8.GetBytes(text));
}
