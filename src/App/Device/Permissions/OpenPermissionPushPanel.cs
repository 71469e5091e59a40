namespace Vesk.App.Device;

/// <summary>Gives the reason for a permission; its one button leads on to the system's question.</summary>
public sealed class OpenPermissionPushPanel : Panel
{
    Action? ask;

    public static OpenPermissionPushPanel? instance => Stage.Current.Live<OpenPermissionPushPanel>();

    public static OpenPermissionPushPanel? getInstance() => instance;

    /// <param name="ask">Asks the system.</param>
    public void Init(string titleName, string detailsName, int permissionCode, Action ask)
    {
        Node.Require<Text>("permissions/title").Value = titleName;
        Node.Require<Text>("permissions/content").Value = detailsName;
        Node.GetBelow<PermissionIcon>()!.Show(permissionCode);
        this.ask = ask;
    }

    public override void OnOpen() { }

    public override void OnClose() { }

    protected override void OnCreate() => Node.Require<Button>("ok").OnClick.Add(() =>
    {
        PopMe();
        ask?.Invoke();
    });
}
