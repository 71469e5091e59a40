using System.Security.Cryptography;

namespace Vesk.App.Api;

/// <summary>Random ids that stay the same for all installations of one user of this machine.</summary>
public static class DeviceIdentity
{
    const int IdLength = 32;
    const string VisitorItem = "visitorId";

    /// <summary>Names the device in every request.</summary>
    public static string DeviceId => Kept("deviceId");

    /// <summary>Opens the visitor's account, so it is not the id that travels unencrypted in headers.</summary>
    public static string VisitorId => Kept(VisitorItem);

    /// <summary>False before the first visitor, and when the device's secrets were lost.</summary>
    public static bool KnowsVisitor => ProtectedStorage.Device.Get(VisitorItem).Length > 0;

    static string Kept(string name)
    {
        var storage = ProtectedStorage.Device;
        if (storage.Get(name) is { Length: > 0 } known)
            return known;
        var id = RandomNumberGenerator.GetHexString(IdLength, lowercase: true);
        storage.Set(name, id);
        return id;
    }
}
