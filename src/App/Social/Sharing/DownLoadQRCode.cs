using System.Collections;

namespace Vesk.App.Social;

/// <summary>Fetches the picture of a learner's invitation code, and keeps a copy of each code.</summary>
public sealed class DownLoadQRCode : Component
{
    Action<Texture?, bool>? laterAction;

    /// <summary>Serves one request and then goes.</summary>
    public static DownLoadQRCode Instance => Stage.Current.Live<DownLoadQRCode>()
        ?? Stage.Current.Root.AddChild(nameof(DownLoadQRCode)).Add<DownLoadQRCode>();

    public static string Folder => Path.Combine(UConfig.DataFolder, "qrPng");

    /// <summary>A request that is under way gives way to this one.</summary>
    public void SetQRCodeData(Json_qrCodeInfo data, Action<Texture?, bool> action)
    {
        laterAction = action;
        StopRoutine(nameof(DisposeData));
        StartRoutine(DisposeData(data));
    }

    IEnumerator DisposeData(Json_qrCodeInfo data)
    {
        Texture? picture = null;
        if (data.qrCodeImageLink != "")
        {
            var request = WebRequest.Get(data.qrCodeImageLink);
            yield return request;
            picture = request.Succeeded ? Texture.Decode(request.Bytes, data.identifier) : null;
        }
        if (picture is not null)
            Keep(picture, data.identifier);
        laterAction?.Invoke(picture, picture is not null);
        Node.Destroy();
    }

    static void Keep(Texture picture, string identifier)
    {
        var path = Path.Combine(Folder, $"{identifier}.png");
        if (identifier != "" && Path.GetFileName(identifier) == identifier && !File.Exists(path))
            AtomicFile.TryWrite(path, picture.ToPNG());
    }
}
