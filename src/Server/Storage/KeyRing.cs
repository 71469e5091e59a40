using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vesk.Server;

/// <summary>
/// The server's keys. They are made once. Should they be lost or damaged, there are new ones, for which the app asks by itself.
/// </summary>
sealed class KeyRing
{
    const string Letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    const int MaxRequestKeys = 1000;

    readonly Stored keys;
    readonly ConcurrentDictionary<string, string> requestKeys = new();

    KeyRing(Stored keys) => this.keys = keys;

    public string PublicKey => keys.PublicKey;

    public string FileKey => keys.FileKey;

    public Provisioning Provisioning => keys.Provisioning;

    public string SealedFileKey => Provisioning.Seal(keys.FileKey);

    /// <summary>Finding primes takes longer than all the rest of a first start, so it begins before anything else.</summary>
    public static Lazy<string> BeginPrivateKey(ServerOptions options)
    {
        var key = new Lazy<string>(options.MakePrivateKey);
        if (!File.Exists(PathIn(options.DataFolder)))
            Task.Run(() => key.Value);

        return key;
    }

    public static KeyRing Open(string dataFolder, Lazy<string> privateKey)
    {
        var path = PathIn(dataFolder);
        if (TryRead(path) is not { } keys)
            OwnerOnly.WriteJson(path, keys = Generate(privateKey.Value));

        OwnerOnly.WriteJson(Path.Combine(dataFolder, Provisioning.FileName), keys.Provisioning);
        return new KeyRing(keys);
    }

    /// <summary>An app sends the same key for a whole run, so the slow unwrapping is remembered.</summary>
    public string Unwrap(string wrappedKey)
    {
        if (requestKeys.Count > MaxRequestKeys)
            requestKeys.Clear();

        return requestKeys.GetOrAdd(wrappedKey, wrapped => KeyWrap.Unwrap(keys.PrivateKey, wrapped));
    }

    public string Sign(string text) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.ASCII.GetBytes(keys.SigningKey), Encoding.UTF8.GetBytes(text)));

    static string PathIn(string dataFolder) => Path.Combine(dataFolder, "keys.json");

    static Stored? TryRead(string path)
    {
        if (!File.Exists(path))
            return null;

        try
        {
            var keys = JsonSerializer.Deserialize<Stored>(File.ReadAllBytes(path), JsonSerializerOptions.Strict);
            return keys is not null && KeyWrap.Unwrap(keys.PrivateKey, KeyWrap.Wrap(keys.PublicKey, path)) == path ? keys : null;
        }
        catch (Exception error) when (error is JsonException or CryptographicException or FormatException)
        {
            return null;
        }
    }

    static Stored Generate(string privateKey)
    {
        using var rsa = RSA.Create();
        rsa.FromXmlString(privateKey);
        return new Stored(
            PublicKey: rsa.ToXmlString(includePrivateParameters: false),
            PrivateKey: privateKey,
            FileKey: RandomLetters(64),
            SigningKey: RandomLetters(64),
            new Provisioning(AsciiKey: RandomLetters(32), AsciiIv: RandomLetters(16)));
    }

    static string RandomLetters(int count) => RandomNumberGenerator.GetString(Letters, count);

    sealed record Stored(
        string PublicKey, string PrivateKey, string FileKey, string SigningKey, Provisioning Provisioning);
}
