using System.Collections;

namespace Vesk.App.Social;

/// <summary>
/// An upright screen with something to show to friends. The share button rests from the tap until the services are offered.
/// </summary>
public abstract class SharingPanel : Panel, ISharingPanel
{
    public Button backButton = null!;
    public Button shareButton = null!;

    protected static string PicturePath => Path.Combine(UConfig.DataFolder, "ScreenShot.jpg");

    public void AddlisterbackBtn(Action action) => backButton.OnClick.Add(action);

    public override void OnOpen() => app.socialSdk.shareHandler = OnShareComplete;

    public override void OnClose()
    {
        if (app.socialSdk.shareHandler == OnShareComplete)
            app.socialSdk.shareHandler = null;
    }

    public void OnShareComplete(int reqID, ResponseState state, PlatformType type)
    {
        AppLog.Info($"Share {state}");
        if (state != ResponseState.Success)
            return;
        SharePlatform.Instance.panel?.Exit();
        OnShared(type);
    }

    protected abstract void OnShared(PlatformType platform);

    /// <summary>
    /// Writes the card as a picture for friends. Without room for it, nothing is offered: the former one is another card.
    /// </summary>
    /// <param name="hidden">What lies on the card but isn't meant for them.</param>
    protected IEnumerator Photograph(Node card, Action onWritten, Node? hidden = null)
    {
        shareButton.Interactable = false;
        Node.GetAllBelow<Arrival>().ForEach(arrival => arrival.End());
        yield return Wait.EndOfFrame;
        var scale = hidden?.Scale;
        hidden?.SetScale(0);
        var picture = CaptureTexture.GetTexture(card.WorldRect.Center, card.Width, card.Height);
        hidden?.Scale = scale!.Value;
        Node.GetBelow<FriendCode>()?.PaintOn(picture, card);
        var writing = Stage.Background(() => AtomicFile.TryWrite(PicturePath, picture.ToJPG(100)));
        yield return writing;
        shareButton.Interactable = true;
        if (writing.Result)
            onWritten();
        else
            MessageBox.Tell(Disk.NotSavedText);
    }

    protected void Offer(ShareContent content, PlatformType[]? platforms = null) =>
        SharePlatform.Instance.Show().SetPlatformItems(platforms ?? AppConst.SharePlatforms, content);
}
