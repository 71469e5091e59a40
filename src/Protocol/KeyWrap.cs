using System.Security.Cryptography;
using System.Text;

namespace Vesk.Protocol;

/// <summary>Carries the request key to the server under RSA (PKCS#1 v1.5). Keys are given in their XML form.</summary>
public static class KeyWrap
{
    /// <summary>Returns Base64.</summary>
    public static string Wrap(string publicKeyXml, string text)
    {
        using var rsa = Import(publicKeyXml);
        return Convert.ToBase64String(rsa.Encrypt(Encoding.UTF8.GetBytes(text), RSAEncryptionPadding.Pkcs1));
    }

    public static string Unwrap(string privateKeyXml, string base64)
    {
        using var rsa = Import(privateKeyXml);
        return Encoding.UTF8.GetString(rsa.Decrypt(Convert.FromBase64String(base64), RSAEncryptionPadding.Pkcs1));
    }

    static RSA Import(string xml)
    {
        var rsa = RSA.Create();
        rsa.FromXmlString(xml);
        return rsa;
    }
}
