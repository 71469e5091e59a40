namespace Vesk.App.Account;

/// <summary>The item that shows who is signed in, and by which way.</summary>
public sealed class AccountItem : VeskElement
{
    bool _nickNameBinded;

    Text _loginMethodTxt => Node.Require<Text>("_loginMethodTxt");

    public void setNickName() => Node.Require<Text>("_nickNameTxt").Value = app.userManager.me!.NickName;

    public void onBindSuccess(BindSuccessMsg message)
    {
        if (!_nickNameBinded && message.nickname.Length > 0)
        {
            app.userManager.me!.NickName = message.nickname;
            setNickName();
        }

        _nickNameBinded = true;
    }

    protected override void OnCreate()
    {
        setNickName();
        if (TextIdOf(VeskPlatform.getLoginType()) is { } textId)
            _loginMethodTxt.Value = StrRes.GetText(textId);
        Listen<BindSuccessMsg>(onBindSuccess);
    }

    static string? TextIdOf(string loginType) => loginType switch
    {
        VeskPlatform.visitor => "300901",
        _ when VeskPlatform.similiar(VeskPlatform.qq, loginType) => "300902",
        VeskPlatform.wechat => "300903",
        VeskPlatform.phone => "300904",
        _ when VeskPlatform.similiar(VeskPlatform.huawei, loginType) => "300905",
        VeskPlatform.facebook => "300861",
        VeskPlatform.google => "300862",
        VeskPlatform.apple => "300863",
        _ => null,
    };
}
