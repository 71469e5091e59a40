using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vesk.Protocol;

/// <summary>
/// What only the server of a data folder and the apps on it know: the server leaves it there for them to read. The file key
/// travels under it, and with it server and app prove to each other that they belong to the folder.
/// </summary>
public sealed record Provisioning(string AsciiKey, string AsciiIv)
{
    public const string FileName = "provisioning.json";

    /// <summary>A GET of this path and a challenge is answered with the <see cref="Proof"/> as plain text.</summary>
    public const string ProofPath = "proof";

    /// <summary>
    /// A GET of <see cref="ProofPath"/>, this and the <see cref="Introduction"/> is answered with the latter. From then on the
    /// connection is that of an app.
    /// </summary>
    public const string AppPath = "app";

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
    /// 64 hex digits. The port is in them, so that no stranger can have them made by the server on another port, and the folder,
    /// since the server of a copy has the same secret.
    /// </summary>
    public string Proof(string serverDataFolder, int port, string challenge) =>
        Sign($"{port} {challenge} {Resolve(Path.GetFullPath(serverDataFolder))}");

    /// <summary>64 hex digits as well. No challenge has them made, since a proof is that of a text which begins with the port.</summary>
    public string Introduction(int port) => Sign($"{AppPath} {port}");

    /// <summary>Keeps the secret out of logs.</summary>
    public override string ToString() => nameof(Provisioning);

    /// <summary>One path for all that lead to a folder: the server may have been started under another than the app.</summary>
    static string Resolve(string folder)
    {
        if (Path.GetDirectoryName(folder) is not { } parent)
            return folder;

        var place = new DirectoryInfo(Path.Combine(Resolve(parent), Path.GetFileName(folder)));
        return place.ResolveLinkTarget(returnFinalTarget: false) is { } target ? Resolve(target.FullName) : place.FullName;
    }

    string Sign(string text) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.ASCII.GetBytes(AsciiKey), Encoding.UTF8.GetBytes(text)));

    Aes CreateAes()
    {
        var aes = Aes.Create();
        aes.Key = Encoding.ASCII.GetBytes(AsciiKey);
        return aes;
    }
}
