using System.Security.Cryptography;

namespace Vesk.App.Api;

/// <summary>Random ids that stay the same for all installations with one server.</summary>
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

    /// <summary>The next visitor gets an account of their own.</summary>
    public static void RenewVisitor() => Make(VisitorItem);

    static string Kept(string name) => ProtectedStorage.Device.Get(name) is { Length: > 0 } known ? known : Make(name);

    static string Make(string name)
    {
        var id = RandomNumberGenerator.GetHexString(IdLength, lowercase: true);
        ProtectedStorage.Device.Set(name, id);
        return id;
    }
}
