namespace Vesk.App.Framework;

/// <summary>The one modal dialog. A second request while it is shown takes the same box over.</summary>
[Scriptable]
public sealed class MessageBox
{
    /// <summary>What the buttons of boxes say.</summary>
    public const string GotItText = "500101";
    public const string FineText = "500102";
    public const string ConfirmText = "301408";
    public const string CancelText = "300129";

    Template? template;

    public static MessageBox Instance => Stage.Current.Shared<MessageBox>();

    public MessageBoxPanel? Panel { get => field is { IsDestroyed: false } ? field : null; internal set; }

    public bool IsShow => Panel != null;

    /// <summary>The usual notice with one button.</summary>
    public static MessageBoxPanel Tell(string textId, string buttonTextId = GotItText) =>
        Instance.Show().SetById(textId, buttonTextId, MessageBoxPanel.Style.Blue);

    /// <summary>The usual question before something is given up.</summary>
    public static void Confirm(string textId, Action confirmed) => Instance.Show()
        .Set(StrRes.GetText(textId), StrRes.GetText(CancelText), StrRes.GetText(ConfirmText), MessageBoxPanel.Style.Blue)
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
