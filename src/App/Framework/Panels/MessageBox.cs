namespace Vesk.App.Framework;

/// <summary>The one modal dialog. A second request while it is shown takes the same box over.</summary>
[Scriptable]
public sealed class MessageBox
{
    Template? template;

    public static MessageBox Instance => Stage.Current.Shared<MessageBox>();

    public MessageBoxPanel? Panel { get => field is { IsDestroyed: false } ? field : null; internal set; }

    public bool IsShow => Panel != null;

    public MessageBoxPanel Show(bool doAnim = true)
    {
        template ??= (Template)VeskResLoader.LoadOneObject_Base("Prefabs/UI/PopUpPanels/MessageBox")!;
        Panel ??= template.Instantiate(Stage.Current.Root.SearchTag("Canvas")).Require<MessageBoxPanel>();
        return Panel.Show(doAnim);
    }

    public void Hide() => Panel?.Node.Destroy();
}
