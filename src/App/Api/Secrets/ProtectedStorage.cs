using System.Security.Cryptography;
using System.Text;

namespace Vesk.App.Api;

/// <summary>
/// Named secrets in an encrypted file that only its owner may read. The key lies in the device's folder, so a copied
/// data folder gives nothing away.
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

    /// <summary>The stored text; empty when there is none or the file cannot be decrypted.</summary>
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
        WritePrivately(path, file);
    }

    static ProtectedStorage In(string folder, string name) =>
        new(Path.Combine(folder, name), Path.Combine(LaunchOptions.Current.DeviceFolder, "storage.key"));

    JsonTree Read()
    {
        var file = File.Exists(path) ? File.ReadAllBytes(path) : [];
        if (file.Length <= NonceSize + TagSize)
            return new JsonTree();

        try
        {
            var plain = new byte[file.Length - NonceSize - TagSize];
            using var cipher = new AesGcm(Key(), TagSize);
            cipher.Decrypt(file.AsSpan(0, NonceSize), file.AsSpan(NonceSize + TagSize), file.AsSpan(NonceSize, TagSize), plain);
            return JsonTree.Parse(Encoding.UTF8.GetString(plain));
        }
        catch (CryptographicException)
        {
            return new JsonTree();
        }
    }

    byte[] Key()
    {
        if (File.Exists(keyPath) && File.ReadAllBytes(keyPath) is { Length: KeySize } stored)
            return stored;
        var key = RandomNumberGenerator.GetBytes(KeySize);
        WritePrivately(keyPath, key);
        return key;
    }

    // The rights are given at creation: set afterwards, they would leave the file open for a moment.
    static void WritePrivately(string target, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;

        var temporary = $"{target}.{Path.GetRandomFileName()}";
        using (var stream = new FileStream(temporary, options))
            stream.Write(bytes);
        File.Move(temporary, target, overwrite: true);
    }
}
