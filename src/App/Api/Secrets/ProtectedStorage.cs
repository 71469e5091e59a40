using System.Security.Cryptography;
using System.Text;

namespace Vesk.App.Api;

/// <summary>
/// Named secrets in an encrypted file. The key lies in the device's folder, so a copied data folder gives nothing away. File and
/// key have a second copy each, for when the first is lost or damaged.
/// </summary>
public sealed class ProtectedStorage(string path, string keyPath)
{
    const int KeySize = 32;
    const int NonceSize = 12;
    const int TagSize = 16;

    /// <summary>The secrets of this data folder: session token and file key.</summary>
    public static ProtectedStorage Installation => In(UConfig.DataFolder, "secrets.bin");

    /// <summary>What learners have done and the server doesn't know yet, with their session tokens.</summary>
    public static ProtectedStorage Reports => In(UConfig.DataFolder, "reports.bin");

    /// <summary>The secrets that outlive an installation: the device's ids and its social accounts.</summary>
    public static ProtectedStorage Device => In(LaunchOptions.Current.DeviceFolder, "device.bin");

    /// <summary>The stored text; empty when there is none or nothing can be decrypted.</summary>
    public string Get(string name) => Read()[name].Text;

    public void Set(string name, string value)
    {
        var items = Read();
        items[name] = value;
        var plain = Encoding.UTF8.GetBytes(items.ToString());
        var file = new byte[NonceSize + TagSize + plain.Length];
        RandomNumberGenerator.Fill(file.AsSpan(0, NonceSize));
        using var cipher = new AesGcm(Key(), TagSize);
        cipher.Encrypt(file.AsSpan(0, NonceSize), plain, file.AsSpan(NonceSize + TagSize), file.AsSpan(NonceSize, TagSize));
        foreach (var copy in CopiesOf(path))
            AtomicFile.TryWrite(copy, file);
    }

    static ProtectedStorage In(string folder, string name) =>
        new(Path.Combine(folder, name), Path.Combine(LaunchOptions.Current.DeviceFolder, "storage.key"));

    static string[] CopiesOf(string path) => [path, path + ".copy"];

    static bool IsKey(byte[]? bytes) => bytes is { Length: KeySize };

    JsonTree Read()
    {
        var keys = CopiesOf(keyPath).Select(AtomicFile.TryReadBytes).Where(IsKey).ToList();
        var found = from file in CopiesOf(path).Select(AtomicFile.TryReadBytes)
                    from key in keys
                    let items = Decrypt(file, key!)
                    where items.IsObject
                    select items;
        return found.FirstOrDefault(new JsonTree());
    }

    static JsonTree Decrypt(byte[]? file, byte[] key)
    {
        if (file is null || file.Length <= NonceSize + TagSize)
            return JsonTree.Missing;

        try
        {
            var plain = new byte[file.Length - NonceSize - TagSize];
            using var cipher = new AesGcm(key, TagSize);
            cipher.Decrypt(file.AsSpan(0, NonceSize), file.AsSpan(NonceSize + TagSize), file.AsSpan(NonceSize, TagSize), plain);
            return JsonTree.Parse(Encoding.UTF8.GetString(plain));
        }
        catch (CryptographicException)
        {
            return JsonTree.Missing;
        }
    }

    byte[] Key()
    {
        var copies = CopiesOf(keyPath);
        var key = copies.Select(AtomicFile.TryReadBytes).FirstOrDefault(IsKey) ?? RandomNumberGenerator.GetBytes(KeySize);
        foreach (var damaged in copies.Where(copy => !IsKey(AtomicFile.TryReadBytes(copy))))
            AtomicFile.TryWrite(damaged, key);
        return key;
    }
}
