using System.Security.Cryptography;

namespace Vesk.App.Api;

/// <summary>Random ids that stay the same for all installations of one user of this machine.</summary>
public static class DeviceIdentity
{
    const int IdLength = 32;

    /// <summary>Names the device in every request.</summary>
    public static string DeviceId => Kept("deviceId");

    /// <summary>Opens the visitor's account, so it is not the id that travels unencrypted in headers.</summary>
    public static string VisitorId => Kept("visitorId");

    static string Kept(string name)
    {
        var storage = ProtectedStorage.Device;
        if (storage.Get(name).Length == 0)
            storage.Set(name, RandomNumberGenerator.GetHexString(IdLength, lowercase: true));
        return storage.Get(name);
    }
}
