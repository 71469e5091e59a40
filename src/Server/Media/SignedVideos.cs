using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server;

/// <summary>
/// Addresses of videos that stop working after a while. Captions lie at the same address under their own extension.
/// </summary>
static class SignedVideos
{
    public static string AddressOf(Backend backend, Video video, TimeSpan lifetime) =>
        AddressOf(backend, backend.Media.Require(video), lifetime);

    /// <summary>Gives an address for a picture of the video, which isn't worth making it: empty while it is missing.</summary>
    public static string StillOf(Backend backend, Video video, TimeSpan lifetime) =>
        backend.Media.Find(video) is { } file ? AddressOf(backend, file, lifetime) : "";

    /// <summary>A new address in place of one that may have stopped working; null if it never was one.</summary>
    public static string? Renew(Backend backend, string address, TimeSpan lifetime) =>
        address.Split('/') is [.., "video", var end, var signature, var file]
        && long.TryParse(end, out var time) && IsSigned(backend, time, signature, file)
            ? AddressOf(backend, file, lifetime)
            : null;

    public static bool IsValid(Backend backend, string endText, string signature, string fileName) =>
        long.TryParse(endText, out var end)
        && end >= backend.Clock.Now.ToUnixTimeSeconds()
        && IsSigned(backend, end, signature, fileName);

    static string AddressOf(Backend backend, string fileName, TimeSpan lifetime)
    {
        var end = (backend.Clock.Now + lifetime).ToUnixTimeSeconds();
        return $"{backend.Origin}/video/{end}/{Sign(backend, end, fileName)}/{fileName}";
    }

    static bool IsSigned(Backend backend, long end, string signature, string fileName) =>
        CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(Sign(backend, end, fileName)));

    static string Sign(Backend backend, long end, string fileName) =>
        backend.Keys.Sign($"{end}/{fileName.Split('.')[0]}");
}
