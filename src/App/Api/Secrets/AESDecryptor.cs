using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>Opens the file key that the server sends, with the secret that the server left for this machine.</summary>
public static class AESDecryptor
{
    /// <summary>The decrypted bytes; null, with a warning, when anything is wrong with the text or the secret.</summary>
    public static byte[]? DecryptHexString(string hexString)
    {
        try
        {
            var secret = (LaunchOptions.Current.LocalServer is { } server ? Provisioning.Read(server.DataFolder) : null)
                ?? throw new CryptographicException("The secret for the file key has not been provisioned.");
            return secret.Open(HexStringToHex(hexString));
        }
        catch (Exception error) when (error is CryptographicException or FormatException or IOException or JsonException)
        {
            AppLog.Warn(error.Message);
            return null;
        }
    }

    public static string DecryptHexString2String(string hexString) => Encoding.UTF8.GetString(DecryptHexString(hexString) ?? []);

    /// <summary>An odd last digit is ignored.</summary>
    public static byte[] HexStringToHex(string inputHex) => Convert.FromHexString(inputHex.AsSpan(0, inputHex.Length / 2 * 2));

    public static string HexString2B64String(string input) => Convert.ToBase64String(HexStringToHex(input));
}
