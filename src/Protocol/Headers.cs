using System.Security.Cryptography;

namespace Vesk.Protocol;

/// <summary>The request headers that app and server agree on.</summary>
public static class Headers
{
    /// <summary>A <see cref="Fields"/> list that describes the installation: region, installSerial, deviceId and more.</summary>
    public const string CommonParameters = "commonParameters";

    /// <summary>The request key, wrapped with the server's public key.</summary>
    public const string Key = "K";

    public const string Iv = "IV";

    /// <summary>The same on all attempts of one request, so that the server acts on it once.</summary>
    public const string RequestId = "Request-Id";

    /// <summary>When the learner did what the request reports, with the offset of the local time.</summary>
    public const string Time = "Time";

    public const string Authorization = "Authorization";

    public const string BearerPrefix = "Bearer ";

    public static string NewRequestId() => RandomNumberGenerator.GetHexString(32, lowercase: true);
}
