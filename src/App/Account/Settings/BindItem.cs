namespace Vesk.App.Account;

/// <summary>The item that shows which accounts are bound, with a red dot while there is none.</summary>
public sealed class BindItem : VeskElement
{
    const float UnboundAlpha = 0.5f;

    static readonly Vector2[] _poses = [new(30, -50), new(158, -50), new(275, -50)];

    Node? _bindPanel;

    static string[] Platforms => [VeskPlatform.phone, .. AppConst.BindPlatforms];

    Node icons => Node["_icons"];
    VeskUser Me => app.userManager.me!;

    public void Init(Node bindSubPanel) => _bindPanel = bindSubPanel;

    public void refresh()
    {
        foreach (var (platform, position) in Platforms.Zip(_poses))
        {
            SetState(platform);
            icons[platform].AnchoredPosition = position;
        }

        Node["_redDot"].Active = !Me.isVisitorBind();
        Node.Require<Text>("DescribeText").Value = StrRes.GetText(Me.hasPhone ? "997521" : "990103");
    }

    public void SetState(string iconName) => SetState(iconName, Me.IsThirdPartyBinded(iconName));

    public void SetState(string iconName, bool hasIt)
    {
        var icon = icons[iconName];
        icon.Require<Image>().Color = new Color(1, 1, 1, hasIt ? 1 : UnboundAlpha);
        if (hasIt)
            icon.SiblingIndex = 0;
    }

    public void OnBindSuccess(BindSuccessMsg message)
    {
        Me.SetThirdPartyBindState(message.platform, true);
        refresh();
        GlobalData.isShowTopPanelSettingsButton = false;
    }

    protected override void OnCreate()
    {
        Node["_bar1"].Active = AppConst.BindPlatforms.Length > 1;
        foreach (var icon in icons.Children)
            icon.Active = Platforms.Contains(icon.Name);
        Node.Require<Button>("_btn").OnClick.Add(() => _bindPanel?.Active = true);
        refresh();
        Listen<BindSuccessMsg>(OnBindSuccess);
    }
}
