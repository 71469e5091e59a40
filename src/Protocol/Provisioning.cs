using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vesk.Protocol;

/// <summary>
/// What only the server of a data folder and the apps on it know: the server leaves it there for them to read. The file key
/// travels under it, and the server proves with it that it is theirs.
/// </summary>
public sealed record Provisioning(string AsciiKey, string AsciiIv)
{
    public const string FileName = "provisioning.json";

    /// <summary>A GET of this path and a challenge is answered with the <see cref="Proof"/> as plain text.</summary>
    public const string ProofPath = "proof";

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

    /// <summary>
    /// 64 hex digits. The port is in them, so that no stranger can have them made by the server on another port.
    /// </summary>
    public string Proof(int port, string challenge) => Convert.ToHexStringLower(
        HMACSHA256.HashData(Encoding.ASCII.GetBytes(AsciiKey), Encoding.UTF8.GetBytes($"{port} {challenge}")));

    /// <summary>Keeps the secret out of logs.</summary>
    public override string ToString() => nameof(Provisioning);

    Aes CreateAes()
    {
        var aes = Aes.Create();
        aes.Key = Encoding.ASCII.GetBytes(AsciiKey);
        return aes;
    }
}
