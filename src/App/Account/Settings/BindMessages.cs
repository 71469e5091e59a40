namespace Vesk.App.Account;

/// <summary>The server has bound a phone or a social account to the signed-in user.</summary>
public sealed class BindSuccessMsg : Message
{
    public readonly string platform;
    public readonly string nickname;

    public BindSuccessMsg(string platform, string nickname = "")
    {
        this.platform = platform;
        this.nickname = nickname;
        Publish();
    }
}

/// <summary>The phone or social account already belongs to another user.</summary>
public sealed class BindOtherErrorMsg : Message
{
    public readonly string platform;

    public BindOtherErrorMsg(string platform)
    {
        this.platform = platform;
        Publish();
    }
}

/// <summary>The user has asked to bind a platform that the account already has.</summary>
public sealed class SelfRebindErrorMsg : Message
{
    public SelfRebindErrorMsg() => Publish();
}
