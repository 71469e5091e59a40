using System.Security.Cryptography;

namespace Vesk.Server;

/// <summary>Makes RSA keys, in their XML form.</summary>
public static class PrivateKeys
{
    const int Bits = 2048;

    static readonly Lazy<string> OfProcess = new(Make);

    public static string Make()
    {
        using var rsa = RSA.Create(Bits);
        return rsa.ToXmlString(includePrivateParameters: true);
    }

    /// <summary>One key for the many short-lived servers of a test run.</summary>
    public static string Shared() => OfProcess.Value;
}
