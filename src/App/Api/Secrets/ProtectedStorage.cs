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
    readonly string[] keys = OfDevice("storage.key");

    ProtectedStorage(string[] files) => this.files = files;

    /// <summary>The secrets of this data folder: session token and file key.</summary>
    public static ProtectedStorage Installation => OfInstallation("secrets.bin");

    /// <summary>What learners have done and the server doesn't know yet, with their session tokens.</summary>
    public static ProtectedStorage Reports => OfInstallation("reports.bin");

    /// <summary>The secrets that outlive an installation: the device's ids and its social accounts.</summary>
    public static ProtectedStorage Device => new(OfDevice("device.bin"));

    /// <summary>Something is stored that can't be read just now, though it may be whole.</summary>
    public bool IsOutOfReach => Read().Items.Count == 0 && files.Concat(keys).Any(file =>
        File.Exists(file) ? AtomicFile.TryReadBytes(file) is null : IsHidden(file));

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
        var known = keys.Select(AtomicFile.TryReadBytes).OfType<byte[]>().Where(key => key.Length == KeySize).ToList();
        foreach (var file in files.Select(AtomicFile.TryReadBytes).OfType<byte[]>())
        {
            foreach (var key in known)
            {
                if (Decrypt(file, key) is not { IsObject: true } items)
                    continue;

                FillIn(keys, key);
                FillIn(files, file);
                return (items, key);
            }
        }

        return (new JsonTree(), known.FirstOrDefault() ?? RandomNumberGenerator.GetBytes(KeySize));
    }
}
