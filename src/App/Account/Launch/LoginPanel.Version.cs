namespace Vesk.App.Account;

public sealed partial class LoginPanel
{
    static readonly Vector2 FigureAside = new(-285, -200);

    public Node mandatoryGo = null!;
    public Node optionalGo = null!;

    /// <summary>The address of the new app package.</summary>
    public string downloadLink = "";

    public void CheckVersion()
    {
        var request = new Http_CheckVersion();
        request.setTxtKey("100502");
        request.SetOnNetError(() => OfferRetry(ServerInterface.NetworkErrorId, CheckVersion));
        request.SetHttpErrorHandle(body => OfferRetry(ServerInterface.ParseErrorCode(body), CheckVersion));
        request.Send(CheckVersionInfo);
    }

    /// <summary>An offline notice wins over an update, and a forced update over a recommended one.</summary>
    public void CheckVersionInfo(Json_CheckVersion data)
    {
        if (IsDestroyed)
            return;

        downloadLink = data.downloadLink;
        if (data.isOffline)
            HoldLaunch(data.offlineDescription, data.offlineWebpage, null);
        else if (data.forcedUpdate)
            HoldLaunch(data.forcedUpdateDescription, data.forcedUpdateWebpage, mandatoryGo);
        else if (data.recommendedUpdate)
            HoldLaunch(data.recommendedUpdateDescription, data.recommendedUpdateWebpage, optionalGo);
        else
            OnAppUpdateFinished();
    }

    [Scriptable]
    public void ShowOffLine() => Dress(checkVersion.offLineGo);

    [Scriptable]
    public void ShowMandatory() => Dress(mandatoryGo);

    [Scriptable]
    public void ShowOptional() => optionalGo.Active = true;

    void HoldLaunch(string description, string webpage, Node? updateButtons)
    {
        checkVersion.Node.Active = true;
        checkVersion.ShowDescription(description, enableQuitBtn: updateButtons is null);
        checkVersion.OfferWebpage(webpage);
        updateButtons?.Active = true;
    }

    void Dress(Node buttons)
    {
        buttons.Active = true;
        checkVersion.zhuangshiGo.Active = true;
        checkVersion.roleTrans.AnchoredPosition = FigureAside;
    }
}
