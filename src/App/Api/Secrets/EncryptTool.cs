using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>Holds the key of the lesson files and unscrambles them in memory.</summary>
[Scriptable]
public static class EncryptTool
{
    const string StoredKey = "deckey1";

    /// <summary>The file key; empty until it is known.</summary>
    public static string k
    {
        get => Stage.Current.Shared<FileKey>().Value;
        set => Stage.Current.Shared<FileKey>().Value = value;
    }

    /// <summary>Takes the key as the server sends it and keeps it for later runs, unless it cannot be decrypted.</summary>
    public static void OnKey(NullData_K kFromServer)
    {
        k = AESDecryptor.DecryptHexString2String(kFromServer.lodId);
        if (k.Length > 0)
            ProtectedStorage.Installation.Set(StoredKey, k);
    }

    public static void Encrypt(byte[] dataBytes) => LessonFileCodec.Apply(k, dataBytes);

    public static void Decrypt(byte[] bytes) => Encrypt(bytes);

    public static byte[] Encrypt_Lua(byte[] dataBytes)
    {
        Encrypt(dataBytes);
        return dataBytes;
    }

    public static byte[] Decrypt_Lua(byte[] bytes) => Encrypt_Lua(bytes);

    /// <summary>Makes the key known from an earlier run, or else asks the server for it.</summary>
    internal static void RestoreOrRequestKey()
    {
        if (k.Length == 0)
            k = ProtectedStorage.Installation.Get(StoredKey);
        if (k.Length == 0)
            RequestKey();
    }

    /// <summary>Forgets a key that the server no longer uses. Files that were kept under it are fetched again.</summary>
    internal static void Renew()
    {
        k = "";
        ProtectedStorage.Installation.Set(StoredKey, "");
        RequestKey();
    }

    static void RequestKey() =>
        HttpRequest.Get("staticFile/createOneLog")
            .setInfoKey("100501")
            .setOnResponse(reply =>
            {
                if (k.Length == 0)
                    OnKey(reply["payload"].To<NullData_K>());
            })
            .send();

    sealed class FileKey
    {
        public string Value { get; set; } = "";
    }
}
