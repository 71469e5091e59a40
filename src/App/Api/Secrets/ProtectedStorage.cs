using System.Security.Cryptography;
using System.Text;

namespace Vesk.App.Api;

/// <summary>
/// Named secrets in an encrypted file. The key lies in the device's folder, so a copy of the app's own folder gives nothing away.
/// File and key have further copies, for when the first is lost or damaged.
/// </summary>
public sealed class ProtectedStorage
{
    const int KeySize = 32;
    const int NonceSize = 12;
    const int TagSize = 16;

    readonly string[] files;
    readonly string[] keys;

    ProtectedStorage(string[] files, string[]? keys = null) => (this.files, this.keys) = (files, keys ?? OfDevice("storage.key"));

    /// <summary>The secrets of this data folder: session token and file key.</summary>
    public static ProtectedStorage Installation => OfInstallation("secrets.bin");

    /// <summary>What learners have done and the server doesn't know yet, with their session tokens.</summary>
    public static ProtectedStorage Reports => OfInstallation("reports.bin");

    /// <summary>The secrets that outlive an installation: the device's ids and its social accounts.</summary>
    public static ProtectedStorage Device => new(OfDevice("device.bin"));

    static ProtectedStorage? FormerDevice => LaunchOptions.Current.FormerDeviceFolder is { } folder
        ? new(CopiesOf(Path.Combine(folder, "device.bin")), CopiesOf(Path.Combine(folder, "storage.key")))
        : null;

    /// <summary>Something is stored that can't be read just now, though it may be whole.</summary>
    public bool IsOutOfReach => Read().Items.Count == 0 && files.Concat(keys).Any(file =>
        File.Exists(file) ? AtomicFile.TryReadBytes(file) is null : IsHidden(file));

    /// <summary>
    /// Earlier versions had the device's secrets of every data folder in the usual one, with a copy beside the folder's server. What
    /// they used last for this folder lies in it from now on.
    /// </summary>
    public static void TakeOverFormer()
    {
        if (FormerDevice is not { } former)
            return;

        var device = Device;
        var own = new ProtectedStorage(device.files[..2], device.keys).Open();
        var used = new ProtectedStorage(device.files[^1..], [.. device.keys, .. former.keys]).Open();
        if ((own ?? used) is null && new ProtectedStorage([.. Installation.files, .. Reports.files], former.keys).Open() is not null)
            used = former.Open();

        if (used is var (items, key, file) && (own is null || IsOutdated(own.Value.Items, items)))
        {
            AtomicFile.TryWrite(device.keys[0], key);
            AtomicFile.TryWrite(device.files[0], file);
        }

        // In a folder that was the usual one before it was moved, they went on with the copy alone.
        bool IsOutdated(JsonTree own, JsonTree used) =>
            File.GetLastWriteTimeUtc(device.files[^1]) > File.GetLastWriteTimeUtc(device.files[0])
            && own[DeviceIdentity.DeviceItem].Text == used[DeviceIdentity.DeviceItem].Text;
    }

    /// <summary>The stored text; empty when there is none or nothing can be decrypted.</summary>
    public string Get(string name) => Read().Items[name].Text;

    /// <returns>Whether the next run will find it.</returns>
    public bool Set(string name, string value)
    {
        var (items, key) = Read();
        FillIn(keys, key);
        items[name] = value;
        var plain = Encoding.UTF8.GetBytes(items.ToString());
        var file = new byte[NonceSize + TagSize + plain.Length];
        RandomNumberGenerator.Fill(file.AsSpan(0, NonceSize));
        using var cipher = new AesGcm(key, TagSize);
        cipher.Encrypt(file.AsSpan(0, NonceSize), plain, file.AsSpan(NonceSize + TagSize), file.AsSpan(NonceSize, TagSize));
        var isWritten = Array.ConvertAll(files, copy => AtomicFile.TryWrite(copy, file));
        // The first copy that can be read counts, also when it is an older one.
        return isWritten[0] && Array.Exists(keys, copy => AtomicFile.TryReadBytes(copy)?.SequenceEqual(key) == true);
    }

    static ProtectedStorage OfInstallation(string name) => new(CopiesOf(Path.Combine(UConfig.DataFolder, name)));

    /// <summary>Accounts hang on these files, so the folder of the server has one more copy.</summary>
    static string[] OfDevice(string name)
    {
        var copies = CopiesOf(Path.Combine(LaunchOptions.Current.DeviceFolder, name));
        return LaunchOptions.Current.LocalServer is { } server ? [.. copies, Path.Combine(server.DataFolder, name)] : copies;
    }

    /// <summary>In a folder that the user may not open, a file seems to be missing.</summary>
    static bool IsHidden(string path)
    {
        try
        {
            Directory.GetFiles(Path.GetDirectoryName(path)!);
            return false;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return failure is UnauthorizedAccessException;
        }
    }

    static string[] CopiesOf(string path) => [path, path + ".copy"];

    /// <summary>Replaces what is missing or has another length.</summary>
    static void FillIn(string[] copies, byte[] content)
    {
        foreach (var copy in copies)
        {
            if (new FileInfo(copy) is not { Exists: true, Length: var length } || length != content.Length)
                AtomicFile.TryWrite(copy, content);
        }
    }

    static JsonTree Decrypt(byte[] file, byte[] key)
    {
        if (file.Length <= NonceSize + TagSize)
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

    /// <summary>Nothing if there is none or nothing fits, and then the key for whatever is stored next.</summary>
    (JsonTree Items, byte[] Key) Read()
    {
        if (Open() is not var (items, key, file))
            return (new JsonTree(), ReadKeys().FirstOrDefault() ?? RandomNumberGenerator.GetBytes(KeySize));

        FillIn(keys, key);
        FillIn(files, file);
        return (items, key);
    }

    /// <summary>The first copy that a key fits.</summary>
    (JsonTree Items, byte[] Key, byte[] File)? Open()
    {
        var known = ReadKeys();
        foreach (var file in files.Select(AtomicFile.TryReadBytes).OfType<byte[]>())
        {
            foreach (var key in known)
            {
                if (Decrypt(file, key) is { IsObject: true } items)
                    return (items, key, file);
            }
        }

        return null;
    }

    List<byte[]> ReadKeys() => [.. keys.Select(AtomicFile.TryReadBytes).OfType<byte[]>().Where(key => key.Length == KeySize)];
}
