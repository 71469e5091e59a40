using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vesk.Protocol;

/// <summary>The secret under which the file key travels. The server leaves it in its data folder for the app to read.</summary>
public sealed record Provisioning(string AsciiKey, string AsciiIv)
{
    public const string FileName = "provisioning.json";

    /// <summary>Returns null until a server has started in that folder.</summary>
    public static Provisioning? Read(string serverDataFolder)
    {
        var path = Path.Combine(serverDataFolder, FileName);
        return File.Exists(path) ? JsonSerializer.Deserialize<Provisioning>(File.ReadAllBytes(path)) : null;
    }

    /// <summary>Encrypts with AES-256-CBC and returns hex digits.</summary>
    public string Seal(string fileKey)
    {
        using var aes = CreateAes();
        return Convert.ToHexStringLower(aes.EncryptCbc(Encoding.UTF8.GetBytes(fileKey), Encoding.ASCII.GetBytes(AsciiIv)));
    }

    /// <exception cref="CryptographicException">The bytes were not sealed with this secret.</exception>
    public byte[] Open(byte[] sealedKey)
    {
        using var aes = CreateAes();
        return aes.DecryptCbc(sealedKey, Encoding.ASCII.GetBytes(AsciiIv));
    }

    /// <summary>Keeps the secret out of logs.</summary>
    public override string ToString() => nameof(Provisioning);

    private Aes CreateAes()
    {
        var aes = Aes.Create();
        aes.Key = Encoding.ASCII.GetBytes(AsciiKey);
        return aes;
    }
}
