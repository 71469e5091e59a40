namespace Vesk.App.Social;

/// <summary>Opens the chooser of services; there is at most one.</summary>
public sealed class SharePlatform
{
    Template? template;

    public static SharePlatform Instance => Stage.Current.Shared<SharePlatform>();

    public SharePlatformPanel? panel { get => field is { IsDestroyed: false } ? field : null; private set; }

    public SharePlatformPanel Show()
    {
        template ??= (Template)VeskResLoader.LoadOneObject_Base("Prefabs/UI/PopUpPanels/SharePlatform")!;
        return panel ??= template.Instantiate(Stage.Current.Root.SearchTag("Canvas")).Require<SharePlatformPanel>();
    }
}
