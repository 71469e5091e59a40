using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server;

/// <summary>
/// Addresses of videos that stop working after a while. Captions lie at the same address under their own extension.
/// </summary>
static class SignedVideos
{
    public static string AddressOf(Backend backend, Video video, TimeSpan lifetime)
    {
        backend.Media.Order(video);
        var name = backend.Media.NameOf(video);
        var end = (backend.Clock.Now + lifetime).ToUnixTimeSeconds();
        return $"{backend.Origin}/video/{end}/{Sign(backend, end, name)}/{name}.mp4";
    }

    public static bool IsValid(Backend backend, string endText, string signature, string fileName) =>
        long.TryParse(endText, out var end)
        && end >= backend.Clock.Now.ToUnixTimeSeconds()
        && CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes(signature),
            Encoding.UTF8.GetBytes(Sign(backend, end, fileName.Split('.')[0])));

    static string Sign(Backend backend, long end, string name) => backend.Keys.Sign($"{end}/{name}");
}
