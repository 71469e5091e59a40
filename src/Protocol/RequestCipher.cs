using System.Security.Cryptography;
using System.Text;
using Field = System.Collections.Generic.KeyValuePair<string, string>;

namespace Vesk.Protocol;

/// <summary>Encrypts the fields of requests with AES-128-CBC. The app keeps one key and IV for a whole run.</summary>
public sealed record RequestCipher(string Key, string Iv)
{
    /// <summary>The only query field of an encrypted GET.</summary>
    public const string PayloadField = "payload";

    public const int Length = 16;

    const string Letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    const string Digits = "0123456789";

    public static RequestCipher CreateRandom() =>
        new(RandomNumberGenerator.GetString(Letters, Length), RandomNumberGenerator.GetString(Digits, Length));

    /// <summary>Returns Base64.</summary>
    public string Encrypt(string text)
    {
        using var aes = CreateAes();
        return Convert.ToBase64String(
            aes.EncryptCbc(Encoding.UTF8.GetBytes(text), Encoding.UTF8.GetBytes(Iv), PaddingMode.Zeros));
    }

    /// <summary>Returns the text followed by the zero characters that filled its last block.</summary>
    public string Decrypt(string base64)
    {
        using var aes = CreateAes();
        var bytes = aes.DecryptCbc(Convert.FromBase64String(base64), Encoding.UTF8.GetBytes(Iv), PaddingMode.None);
        return Encoding.UTF8.GetString(bytes);
    }

    /// <summary>The query of an encrypted GET, without the question mark.</summary>
    public string SealQuery(IEnumerable<Field> fields) =>
        $"{PayloadField}={Uri.EscapeDataString(Encrypt(Fields.ToQuery(fields)))}";

    /// <summary>The body of an encrypted POST.</summary>
    public string SealBody(IEnumerable<Field> fields) => Uri.EscapeDataString(Encrypt(Fields.ToJson(fields)));

    public Dictionary<string, string> OpenQuery(string query) =>
        Fields.ParseQuery(Decrypt(Fields.ParseQuery(query).GetValueOrDefault(PayloadField, "")).TrimEnd('\0'));

    public Dictionary<string, string> OpenBody(string body) =>
        Fields.ParseJson(Decrypt(Uri.UnescapeDataString(body)).TrimEnd('\0'));

    /// <summary>Keeps the key out of logs.</summary>
    public override string ToString() => nameof(RequestCipher);

    Aes CreateAes()
    {
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(Key);
        return aes;
    }
}
