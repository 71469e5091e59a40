using System.Security.Cryptography;
using System.Xml;
using Vesk.Protocol;

namespace Vesk.App.Framework;

public static partial class IOTools
{
    const string Digits = "0123456789";
    const string LowerCase = "abcdefghijklmnopqrstuvwxyz";
    const string UpperCase = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    const string Punctuation = "!\"#$%&'()*+,-./:;<=>?@[\\]^_`{|}~";

    /// <summary>The key under which this run's requests are encrypted.</summary>
    [Scriptable]
    public static string Rijndael_Key => Cipher.Key;

    [Scriptable]
    public static string Rijndael_IV => Cipher.Iv;

    internal static RequestCipher Cipher => Stage.Current.Shared<RunKey>().Cipher;

    /// <summary>The request key as only the server can read it; null while no usable public key is known.</summary>
    internal static string? WrappedRequestKey => Stage.Current.Shared<RunKey>().WrappedWith(AppConst.PublicKey);

    [Scriptable]
    public static string GetRandomString(int length, bool useNum, bool useLow, bool useUpp, bool useSpe, string? custom)
    {
        var pool = custom + (useNum ? Digits : "") + (useLow ? LowerCase : "") + (useUpp ? UpperCase : "")
            + (useSpe ? Punctuation : "");
        return RandomNumberGenerator.GetString(pool, length);
    }

    [Scriptable]
    public static string AESEncText(string toEncrypt) => Cipher.Encrypt(toEncrypt);

    /// <summary>The zero characters that filled the last block stay in the result.</summary>
    [Scriptable]
    public static string AESDecText(string toDecrypt) => Cipher.Decrypt(toDecrypt);

    [Scriptable]
    public static string RSAEncrypt(string key, string content) => KeyWrap.Wrap(key, content);

    [Scriptable]
    public static string RSADecrypt(string key, string content) => KeyWrap.Unwrap(key, content);

    /// <summary>Whether a text is a public key that requests can be encrypted for.</summary>
    public static bool IsUsablePublicKey(string? key) => Stage.Current.Shared<RunKey>().WrappedWith(key) is not null;

    /// <summary>Wrapped once only: the server remembers unwrapped keys by their wrapped text.</summary>
    sealed class RunKey
    {
        string? publicKey;
        string? wrapped;

        public RequestCipher Cipher { get; } = RequestCipher.CreateRandom();

        public string? WrappedWith(string? key)
        {
            if (key != publicKey)
            {
                publicKey = key;
                wrapped = TryWrap(key);
            }
            return wrapped;
        }

        string? TryWrap(string? key)
        {
            try
            {
                return string.IsNullOrEmpty(key) ? null : RSAEncrypt(key, Cipher.Key);
            }
            catch (Exception error) when (error is CryptographicException or XmlException or FormatException)
            {
                return null;
            }
        }
    }
}
