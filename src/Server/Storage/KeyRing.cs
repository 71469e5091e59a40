using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vesk.Server;

/// <summary>
/// The server's keys. They are made once and never replaced, because installations keep them without asking again.
/// </summary>
internal sealed class KeyRing
{
    private const string Letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    private const int RsaBits = 2048;
    private const int MaxRequestKeys = 1000;

    private readonly Stored keys;
    private readonly ConcurrentDictionary<string, string> requestKeys = new();

    private KeyRing(Stored keys) => this.keys = keys;

    public string PublicKey => keys.PublicKey;

    public string FileKey => keys.FileKey;

    public string SealedFileKey => keys.Provisioning.Seal(keys.FileKey);

    public static KeyRing Open(string dataFolder)
    {
        var path = Path.Combine(dataFolder, "keys.json");
        if (!File.Exists(path))
        {
            OwnerOnly.WriteJson(path, Generate());
        }

        var keys = Read(path);
        OwnerOnly.WriteJson(Path.Combine(dataFolder, Provisioning.FileName), keys.Provisioning);
        return new KeyRing(keys);
    }

    /// <summary>An app sends the same key for a whole run, so the slow unwrapping is remembered.</summary>
    public string Unwrap(string wrappedKey)
    {
        if (requestKeys.Count > MaxRequestKeys)
        {
            requestKeys.Clear();
        }

        return requestKeys.GetOrAdd(wrappedKey, wrapped => KeyWrap.Unwrap(keys.PrivateKey, wrapped));
    }

    public string Sign(string text) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.ASCII.GetBytes(keys.SigningKey), Encoding.UTF8.GetBytes(text)));

    private static Stored Read(string path)
    {
        try
        {
            return JsonSerializer.Deserialize<Stored>(File.ReadAllBytes(path), JsonSerializerOptions.Strict)
                ?? throw new JsonException();
        }
        catch (JsonException)
        {
            throw new InvalidDataException($"{path} is damaged. Restore it: installations depend on the keys in it.");
        }
    }

    private static Stored Generate()
    {
        using var rsa = RSA.Create(RsaBits);
        return new Stored(
            PublicKey: rsa.ToXmlString(includePrivateParameters: false),
            PrivateKey: rsa.ToXmlString(includePrivateParameters: true),
            FileKey: RandomLetters(64),
            SigningKey: RandomLetters(64),
            new Provisioning(AsciiKey: RandomLetters(32), AsciiIv: RandomLetters(16)));
    }

    private static string RandomLetters(int count) => RandomNumberGenerator.GetString(Letters, count);

    private sealed record Stored(
        string PublicKey, string PrivateKey, string FileKey, string SigningKey, Provisioning Provisioning);
}
