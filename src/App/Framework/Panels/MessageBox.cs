namespace Vesk.App.Framework;

/// <summary>The one modal dialog. A second request while it is shown takes the same box over.</summary>
[Scriptable]
public sealed class MessageBox
{
    Template? template;

    public static MessageBox Instance => Stage.Current.Shared<MessageBox>();

    public MessageBoxPanel? Panel { get => field is { IsDestroyed: false } ? field : null; internal set; }

    public bool IsShow => Panel != null;

    /// <summary>The usual notice with one key.</summary>
    public static MessageBoxPanel Tell(string textId, string keyTextId = "500101") =>
        Instance.Show().SetById(textId, keyTextId, MessageBoxPanel.Style.Blue);

    /// <summary>The usual question before something is given up.</summary>
    public static void Confirm(string textId, Action confirmed) => Instance.Show()
        .Set(StrRes.GetText(textId), StrRes.GetText("300129"), StrRes.GetText("301408"), MessageBoxPanel.Style.Blue)
        .PreferLeft().SetRightButtonAction(confirmed);

    public MessageBoxPanel Show(bool doAnim = true)
    {
        // The box also reports failures of start-up, when there is no canvas manager yet.
        Stage.Current.Live<CanvasManager>()?.PauseForBox();
        template ??= (Template)VeskResLoader.LoadOneObject_Base("Prefabs/UI/PopUpPanels/MessageBox")!;
        Panel ??= template.Instantiate(Stage.Current.Root.SearchTag("Canvas")).Require<MessageBoxPanel>();
        return Panel.Show(doAnim);
    }

    public void Hide() => Panel?.Node.Destroy();
}
