namespace Vesk.App.Device;

/// <summary>Invites the learner to allow notifications.</summary>
[Scriptable]
public sealed class OpenMessagePushPanel : Panel
{
    public static OpenMessagePushPanel? instance => Stage.Current.Live<OpenMessagePushPanel>();

    public static OpenMessagePushPanel? getInstance() => instance;

    public void SetContentText(string s) => Node.Require<Text>("content").Value = s;

    public override void OnOpen() { }

    public override void OnClose() { }

    protected override void OnCreate()
    {
        Node.Require<Button>("close").OnClick.Add(() =>
        {
            app.audioManager.PlaySFXOnClickFunItem();
            PopMe();
        });
        Node.Require<Button>("ok").OnClick.Add(() =>
        {
            PlatformCommunication.GetInstance().OpenMessagePush();
            PopMe();
        });
    }
}
