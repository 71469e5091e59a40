using System.Collections;

namespace Vesk.App.Account;

/// <summary>The user's own picture with a board that slides out of it, to take or choose a new one.</summary>
[Scriptable]
public sealed class AvatarWidgetView_Profile : WidgetViewBase
{
    const float changeHeadBGImageOpenWidth = 312;
    const float changeHeadBGImageHideWidth = 60;
    const float SlideSeconds = 0.4f;
    const int PhotoSide = 1024;
    const string BadFile = "026012";
    const int FromCamera = 0;
    const int FromAlbum = 1;

    bool isSelectBoardShow;
    bool isSelectDoingTween;

    Node selectBoardRtf => Node["SelectBoard"];

    public override void Init()
    {
        Node.Require<Button>("Avatar").OnClick.Add(OnAvatarClick);
        selectBoardRtf.Require<Button>("Camera").OnClick.Add(OnCameraButtonClick);
        selectBoardRtf.Require<Button>("Album").OnClick.Add(OnAlbumButtonClick);
    }

    public override void Show()
    {
    }

    public override void Hide()
    {
    }

    public override void UpdateView()
    {
    }

    public void OnAvatarClick()
    {
        if (!isSelectDoingTween && !isSelectBoardShow)
            ShowSelectBoard();
    }

    public void OnCameraButtonClick() => WithPermission(PermissionUtils.Storage, () => GetPhoto(FromCamera));

    public void OnAlbumButtonClick() => WithPermission(PermissionUtils.Storage, () => GetPhoto(FromAlbum));

    /// <summary>The picker calls this by name.</summary>
    [NotScriptable]
    public void PhotoPickerCallback(string? photoPath)
    {
        if (photoPath is null)
            AppLog.Info("No photo was chosen.");
        else if (photoPath.Length > 0)
            StartRoutine(Upload(photoPath));
    }

    /// <summary>Makes the picture at that address the user's. If it can't be shown, the old one stays.</summary>
    public void DownloadAvatarImage(string url)
    {
        var user = app.userManager.me;
        AvatarLoader.Fetch(url, picture =>
        {
            if (picture is null || user is null || user != UserManager.Instance?.me)
                return;
            user.avatarUrl = url;
            user.AvatarTex = picture;
        });
    }

    protected override void Update()
    {
        if (isSelectBoardShow && !isSelectDoingTween && Input.Current.WentUp)
            HideSelectBoard();
    }

    void ShowSelectBoard()
    {
        if (app.canvasManager.Contains(VeskPanel.ProfilePanel))
        {
            TallyoSender.Send_Click("账户-头像");
            new LogRequest("clickAccountPanelActionButton").set("action", "avatar").send();
            TallyoSender.Send_Click(TallyoEventID.Profile, "头像");
        }

        SlideBoard(changeHeadBGImageOpenWidth, isShown: true);
    }

    void HideSelectBoard() => SlideBoard(changeHeadBGImageHideWidth, isShown: false);

    void SlideBoard(float width, bool isShown)
    {
        isSelectDoingTween = true;
        selectBoardRtf.TweenSize(new Vector2(width), SlideSeconds, Axes.X)
            .OnComplete(() =>
            {
                isSelectBoardShow = isShown;
                isSelectDoingTween = false;
            });
    }

    void WithPermission(int code, Action next) => PlatformCommunication.GetInstance().CheckPermission(Node.Name, state =>
    {
        if (state == PermissionUtils.SUCCESS && !IsDestroyed)
            next();
    }, code);

    void GetPhoto(int source) => AndroidAgent.GetPhoto(Node.Name, source);

    IEnumerator Upload(string photoPath)
    {
        var reading = Stage.Background(() => AtomicFile.TryReadBytes(photoPath) is { } photo ? Prepare(photo) : null);
        yield return reading;
        if (reading.Result is not { } picture)
        {
            ServerInterface.notyfyHttpError(BadFile);
            yield break;
        }

        var file = new BinaryData("image", picture, "avatar", "multipart/form-data");
        new Http_UploadImage { userId = ServerInterface.getUserId(), binaryData = file }
            .Send(reply => DownloadAvatarImage(reply.avatar));
    }

    /// <summary>Cameras make files that are far too large, and may store them lying on their side.</summary>
    static byte[]? Prepare(byte[] photo)
    {
        using var picture = Texture.DecodeSmall(photo, PhotoSide);
        return picture is null ? null : picture.IsOpaque ? picture.ToJpeg() : picture.ToPng();
    }
}
