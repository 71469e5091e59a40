namespace Vesk.App.Account;

/// <summary>Stands in for a platform's own sign-in page: the user names an account and accepts, refuses or cancels.</summary>
public sealed class SocialSignInWindow : VeskElement, IDrawScope
{
    static readonly Dictionary<string, string> Titles = new()
    {
        [VeskPlatform.wechat] = "300903",
        [VeskPlatform.qq] = "300902",
        [VeskPlatform.facebook] = "300861",
        [VeskPlatform.google] = "300862",
        [VeskPlatform.apple] = "300863",
        [VeskPlatform.huawei] = "300905",
        [VeskPlatform.oppo] = "990907",
    };

    public Text title = null!;
    public Node icons = null!;
    public InputField nickname = null!;

    string platform = "";
    Action<ResponseState, SocialAccount?>? onAnswer;

    public static IEnumerable<string> Platforms => Titles.Keys;

    /// <summary>The answer carries an account exactly when the user has accepted.</summary>
    public static void Open(string platform, Action<ResponseState, SocialAccount?> onAnswer)
    {
        Stage.Current.Live<SocialSignInWindow>()?.Cancel();
        var window = VeskResLoader
            .LoadAndInstantiate_Base("Prefabs/UI/PopUpPanels/SocialSignInWindow", CanvasManager.instance.canvasRtf)!
            .Require<SocialSignInWindow>();
        window.platform = platform;
        window.onAnswer = onAnswer;
        window.title.Value = StrRes.GetText(Titles[platform]);
        window.icons.ActiveOnly(platform);
        window.nickname.Text = SocialAccount.LastName(platform) ?? StrRes.GetText("990933");
        if (UserManager.Instance is { IsSignedIn: true, me: { } me })
            window.AskForNewName(me.NickName);
    }

    /// <summary>A name that this device has used before opens that account again; any other makes a new one.</summary>
    public void Accept()
    {
        var name = nickname.Text.Trim();
        if (name.Length == 0)
            nickname.Node.Require<Shake>().BeginShake();
        else if (SocialAccount.Find(platform, name) is { } known)
            Grant(known);
        else
            CreateAccount(name);
    }

    public void Refuse() => Close(ResponseState.Fail, null);

    public void Cancel() => Close(ResponseState.Cancel, null);

    /// <summary>Whoever is signed in binds an account, and the known ones have their learners already.</summary>
    void AskForNewName(string own)
    {
        Node.Require<Text>("Card/Note").Value = StrRes.GetText("990936");
        nickname.Text = SocialAccount.Find(platform, own) is null ? own : "";
    }

    void CreateAccount(string name) =>
        HttpRequest.Post("standIn/createSocialAccount")
            .enableMask(true).set("platform", platform).set("nickname", name)
            .setOnResponse(reply => Grant(reply["payload"].To<SocialAccount>()))
            .send();

    void Grant(SocialAccount account)
    {
        if (IsDestroyed)
            return;
        account.Remember(platform);
        Close(ResponseState.Success, account);
    }

    void Close(ResponseState state, SocialAccount? account)
    {
        Node.Destroy();
        onAnswer?.Invoke(state, account);
    }
}
