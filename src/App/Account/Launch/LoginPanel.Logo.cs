using System.Collections;

namespace Vesk.App.Account;

public sealed partial class LoginPanel
{
    const string DefaultAnimName = "animation0";
    const float FallbackLogoTime = 1.5f;
    const float LogoOverlap = 0.2f;
    const float StrumTime = 1;
    const float BoardDelay = 2.2f;
    const float SettleDelay = 1.66f;
    const float ShadeAlpha = 150 / 255f;

    static readonly Color Shade = Color.FromBytes(29, 38, 84);
    static readonly Vector2 SlideStart = new(-159.063f, 1187);

    float? _lastCanvasScale;

    Node AnimationGroup => _contentT["_login/_anims"];
    Node Background => _contentT["_login/_bk"];
    CanvasScaler? Scaler => Node.GetAbove<CanvasScaler>();

    static (Vector2 Position, Vector2 Size) LogoCorner =>
        AppConst.isPad ? (new(-284, -170), new(418.5f, 252.5f)) : (new(-186.8f, -125.2f), new(277.2f, 168.3f));

    /// <summary>The board and the sound hole behind it leave room for the larger logo.</summary>
    static float BoardY => AppConst.isPad ? -48 : 0;

    /// <summary>A sign-in has failed: show the board at once.</summary>
    public void onAutoLoginFail()
    {
        _contentT.ActiveOnly("_login");
        AnimationGroup.ActiveOnly(1);
        ShowLogo();
        EnableLoginUI();
    }

    public void ShowLogo()
    {
        Background.Active = true;
        ControlPlayLoginAnimator(isMove: false);
    }

    public void EnableLoginUI()
    {
        loginBoard.OpenAndInit(this);
        SettleLogo();
        SystemPop_up();
    }

    /// <summary>Sets the scene behind the board, in motion or at once: the sound hole drops in and the logo makes way.</summary>
    public void ControlPlayLoginAnimator(bool isMove)
    {
        var slide = AnimationGroup[1][0];
        var mask = AnimationGroup[1][1].Require<Image>();
        var logo = AnimationGroup[2];
        var picture = logo.Require<RawImage>();
        slide.LocalPosition = SlideStart;
        mask.Color = Shade.WithAlpha(0);
        picture.Color = Color.White.WithAlpha(0);
        logo.Active = true;

        var place = logo.LocalPosition;
        logo.SetAnchor(Vector2.One);
        logo.LocalPosition = place;

        var scene = Node.Sequence()
            .Insert(0, slide.TweenLocalY(BoardY, 0.23).Linear())
            .Insert(0, picture.TweenAlpha(1, 0.71).Linear())
            .Insert(SettleDelay, mask.TweenAlpha(ShadeAlpha, 0.66).Linear())
            .Insert(SettleDelay, logo.TweenSize(LogoCorner.Size, 0.3).Linear())
            .Insert(SettleDelay, logo.TweenAnchored(LogoCorner.Position, 0.3).Linear());
        if (!isMove)
            scene.Complete();
    }

    /// <summary>Puts the logo beside the board, whose place follows the window's shape.</summary>
    void SettleLogo()
    {
        if (!loginBoard.Node.Active)
            return;
        AnimationGroup[2].Size = LogoCorner.Size;
        AnimationGroup[2].AnchoredPosition = LogoCorner.Position;
        loginBoard.Node.Y = AnimationGroup[1][0].Y = BoardY;
    }

    static void SystemPop_up() => AppLog.Info("弹出系统权限弹窗");

    IEnumerator ToLoginUI()
    {
        if (HasAskedForInstrument)
            Tallyo.PageEnd(InstrumentPage);
        _contentT.ActiveOnly("_login");
        AnimationGroup.HideAllChildren();
        Background.Active = false;

        var logoName = AppConst.IsTraditional ? "tavoLogo_TaiWan" : "tavoLogo";
        var logo = Resources.Load<Texture>($"Login_Logo/{logoName}");
        foreach (var picture in AnimationGroup.GetAllBelow<RawImage>())
            picture.Texture = logo;
        var token = UserManager.StoredToken;
        yield return null;

        var length = PlayLogoAnimation();
        _lastCanvasScale = Scaler?.Match;
        Scaler?.Match = 1;
        After(StrumTime, AudioManager.Instance.PlayLoginGuitarSound);
        LaunchDays.Count(Clock.Now.DateTime);
        yield return Wait.Seconds(length - LogoOverlap);

        RestoreCanvasMatch();
        Background.Active = true;
        if (token.Length > 0)
        {
            deepLinkNeedJump = true;
            loginBoard.Login(token);
            yield break;
        }

        AnimationGroup.ActiveOnly(1);
        ControlPlayLoginAnimator(isMove: true);
        After(BoardDelay, EnableLoginUI);
    }

    /// <summary>Returns how long it takes; the launch goes on without it too.</summary>
    float PlayLogoAnimation()
    {
        AnimationGroup.ActiveOnly(0);
        var animator = AnimationGroup[0].Get<Animator>();
        if (animator?.Has(DefaultAnimName) != true)
        {
            Logger.Log("login", animator is null ? "guitar1 is null" : "guitar1 animation is null");
            return FallbackLogoTime;
        }

        animator.Play(DefaultAnimName, loop: false);
        return animator.LengthOf(DefaultAnimName);
    }

    void RestoreCanvasMatch()
    {
        if (_lastCanvasScale is { } match)
            Scaler?.Match = match;
        _lastCanvasScale = null;
    }
}
