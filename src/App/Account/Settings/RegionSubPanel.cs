using System.Collections;

namespace Vesk.App.Account;

/// <summary>Chooses the region. Texts and servers depend on it, so another one signs the user out and ends the app.</summary>
public sealed class RegionSubPanel : VeskElement
{
    Node cnOption = null!;
    Node twOption = null!;
    string chosen = "";

    Button commitBtn => Node.Require<Button>("_commit");
    Button commit01Btn => Node.Require<Button>("_commit01");

    public void select_CN() => Select(VeskRegion.CN);

    /// <summary>Taiwan and Hong Kong share the option: whoever is there stays, all others come where their system is.</summary>
    public void select_TW() => Select(
        AppConst.IsTraditional ? AppConst.Region
        : LaunchOptions.Current.Region == VeskRegion.HK ? VeskRegion.HK
        : VeskRegion.TW);

    public void refreshUIState()
    {
        cnOption["_toggle/_fk"].Active = chosen == VeskRegion.CN;
        twOption["_toggle/_fk"].Active = chosen != VeskRegion.CN;
        commitBtn.Node.Active = chosen != AppConst.Region;
        commit01Btn.Node.Active = !commitBtn.Node.Active;
    }

    public void onSelectRegion()
    {
        if (chosen == AppConst.Region)
        {
            Close();
            return;
        }

        AppConst.Region = chosen;
        _ = new ChangeRegionMessage();
        app.userManager.ClearLocalUser();
        StartRoutine(quitLater());
    }

    public void Close() => Node.Active = false;

    public IEnumerator quitLater()
    {
        GlobalData.ClearInstrument();
        yield return null;
        Stage.Quit();
    }

    protected override void OnCreate()
    {
        var options = Node["_regions"].CopyFirstChild(AppConst.AvailableRegions.Length);
        cnOption = SetUp(options[0], "简体中文", select_CN);
        twOption = SetUp(options[1], "繁體中文", select_TW);
        Node.Require<Button>("CloseButton").OnClick.Add(Close);
        commitBtn.OnClick.Add(onSelectRegion);
        commit01Btn.OnClick.Add(onSelectRegion);
    }

    protected override void OnEnable() => Select(AppConst.Region);

    static Node SetUp(Node option, string language, Action select)
    {
        option.Require<Text>("_text").Value = language;
        option.Require<Button>().OnClick.Add(select);
        return option;
    }

    void Select(string region)
    {
        chosen = region;
        refreshUIState();
    }
}
