namespace Vesk.App.Social;

/// <summary>Sends a file to the server's store for friends to open.</summary>
public static class UploadSignUtils
{
    /// <summary>
    /// Returns the link at once; it leads somewhere from the moment that the success is told. Each call makes a new one. All
    /// callbacks come on the main thread.
    /// </summary>
    /// <param name="length">How much of the file is sent, from its beginning.</param>
    public static string UploadFile(
        string srcPath, long length, string fileEnd, Action<float> onProgressCallback, Action successCallback, Action onfaileCall)
    {
        var key = $"{Guid.NewGuid()}{Stage.Current.Clock.Now.ToUnixTimeSeconds()}{fileEnd}";
        var link = LinkTo($"/uploads/{key}");
        MobileLogUtils.Log($"{srcPath} is sent to {link}");
        Stage.Current.Background(() => Read(srcPath, length), job =>
        {
            if (job.Error is { } error)
            {
                MobileLogUtils.Log($"{srcPath} can't be sent: {error.Message}");
                onfaileCall();
                return;
            }
            var request = new Http_UploadFile
            {
                userId = ServerInterface.getUserId(), key = key, binaryData = new("file", job.Result, key, "multipart/form-data"),
            };
            request.SetProgressHandle(onProgressCallback);
            request.SetHttpErrorHandle(_ => onfaileCall());
            request.SetOnNetError(onfaileCall);
            request.Send(_ => successCallback());
        });
        return link;
    }

    /// <summary>Friends reach the server only at the port that it has now.</summary>
    public static string LinkTo(string path)
    {
        var address = new UriBuilder(UConfig.GetServerConfig()[nameof(Server.GameServer)].Text) { Path = path };
        if (LaunchOptions.Current.LocalServer is { } server && Protocol.ServerDoor.PortOf(server.DataFolder) is { } port)
            address.Port = port;
        return address.Uri.AbsoluteUri;
    }

    /// <summary>In bytes; 0 for a file that isn't there.</summary>
    public static long LengthOf(string path) => File.Exists(path) ? new FileInfo(path).Length : 0;

    static byte[] Read(string path, long length)
    {
        using var file = File.OpenRead(path);
        var bytes = new byte[length];
        file.ReadExactly(bytes);
        return length > 0 ? bytes : throw new IOException("The file is empty.");
    }
}
