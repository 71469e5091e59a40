namespace Vesk.App.Social;

/// <summary>
/// The learner's invitation code on a card. It is hidden until it has come. No telephone reaches this computer, so a tap opens
/// the page to which it leads.
/// </summary>
public sealed class FriendCode : VeskElement
{
    public int imageSize;
    public string location = "";

    /// <summary>Other regions than the mainland have it too.</summary>
    public bool isEverywhere;

    public RawImage picture = null!;

    string page = "";

    public void Open() => Stage.Get<IUrlOpener>().Open(page);

    /// <summary>A camera reads the code best with hard edges.</summary>
    public void PaintOn(Texture card, Node cardNode)
    {
        if (picture.Texture is not { } code)
            return;
        var corner = cardNode.ToLocal(picture.Node.WorldRect.Min) - cardNode.Rect.Min;
        CaptureTexture.MergeTexture(card, code, corner, picture.Node.Width / code.Width);
    }

    /// <summary>Goes on once the code is there, and asks for it again if need be. Without it, the usual box says why.</summary>
    public void Await(Action onShown)
    {
        if (picture.Texture is null)
            Ask(onShown, ServerInterface.notyfyHttpError);
        else
            onShown();
    }

    protected override void OnCreate()
    {
        Node.SetScale(0);
        if (isEverywhere || AppConst.IsRegion_CN)
            Ask(() => { }, AppLog.Warn);
    }

    void Ask(Action onShown, Action<string> onRefusal)
    {
        var request = new Http_getQRCodes
        {
            userId = ServerInterface.getUserId(), imageSize = imageSize, category = "h5PagefreeTrialCourse", location = location,
        };
        request.SetHttpErrorHandle(onRefusal);
        request.Send(data => DownLoadQRCode.Instance.SetQRCodeData(data, (texture, isOk) =>
        {
            if (IsDestroyed || !isOk)
                return;
            picture.Texture = texture;
            page = new Uri(new Uri(data.qrCodeImageLink), $"/invite/{data.identifier}").AbsoluteUri;
            Node.SetScale(1);
            onShown();
        }));
    }
}
