namespace Vesk.App.Account;

/// <summary>Deletes the account. It is never on the panel stack; afterwards its only button signs out.</summary>
public sealed class CancelationAccountSubPanel : Panel
{
    Node boardTransform => Node["_group/_cancellationBoard"];
    Node resultTransform => Node["_group/_cancellationResult"];
    Button closeButton => Node.Require<Button>("_close");

    public void Init(SettingPanel settingPanel)
    {
        closeButton.OnClick.Add(() => Node.Active = false);
        boardTransform.Require<Button>("Button").OnClick.Add(Delete);
        resultTransform.Require<Button>("Button").OnClick.Add(settingPanel.LogOut);
    }

    public override void OnOpen()
    {
    }

    public override void OnClose()
    {
    }

    // A failure shows the usual box over the board, and the user stays signed in.
    void Delete() =>
        HttpRequest.Post("/user/applyForDeletion")
            .enableMask(true).set("userId", ServerInterface.getUserId())
            .setOnResponse(reply => OnDeleted(reply["payload"]["socialAccounts"].To<List<string>>()))
            .send();

    void OnDeleted(List<string> socialAccounts)
    {
        LearnerTraces.Delete(ServerInterface.getUserId(), socialAccounts);
        app.userManager.ClearLocalUser();
        VeskPlatform.LastWay = "";
        boardTransform.Active = closeButton.Node.Active = false;
        resultTransform.Active = true;
    }
}
