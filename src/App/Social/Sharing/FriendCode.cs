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

    protected override void OnCreate()
    {
        Node.SetScale(0);
        if (!isEverywhere && !AppConst.IsRegion_CN)
            return;
        var request = new Http_getQRCodes
        {
            userId = ServerInterface.getUserId(), imageSize = imageSize, category = "h5PagefreeTrialCourse", location = location,
        };
        request.SetHttpErrorHandle(AppLog.Warn);
        request.Send(SetQRCode);
    }

    void SetQRCode(Json_qrCodeInfo data) => DownLoadQRCode.Instance.SetQRCodeData(data, (texture, isOk) =>
    {
        if (IsDestroyed || !isOk)
            return;
        picture.Texture = texture;
        page = new Uri(new Uri(data.qrCodeImageLink), $"/invite/{data.identifier}").AbsoluteUri;
        Node.SetScale(1);
    });
}
