namespace Vesk.App.Api;

/// <summary>The server's public key, for which requests are encrypted. It is kept for later runs.</summary>
static class ServerKey
{
    const string Path = "user/getRSAPublicKey";
    const string Setting = "__key_pubKey";

    public static bool Restore() => Take(StoredSettings.GetString(Setting));

    public static bool Take(string key)
    {
        if (!IOTools.IsUsablePublicKey(key))
            return false;
        AppConst.PublicKey = key;
        StoredSettings.SetString(Setting, key);
        return true;
    }

    public static HttpRequest Request() => HttpRequest.Get(Path);

    /// <summary>Asks again, since the server couldn't read a request.</summary>
    public static WebRequest Ask() =>
        WebRequest.Get(IOTools.Combine(HttpRequest.NewHttpServer.GetInstance().BaseOf(Server.GameServer), Path));

    /// <summary>Takes the answer. A server with other keys also has another one for the lesson files.</summary>
    public static void Renew(string reply)
    {
        var known = AppConst.PublicKey;
        if (Take(JsonTree.Parse(reply)["payload"]["publicKey"].Text) && AppConst.PublicKey != known)
            EncryptTool.Renew();
    }
}
