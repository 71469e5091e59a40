using System.Collections;

namespace Vesk.App.Account;

/// <summary>Chooses the region. Texts and servers depend on it, so another one signs the user out and ends the app.</summary>
public sealed class RegionSubPanel : VeskElement
{
    Node cnOption = null!;
    Node twOption = null!;
    string regionWhenShown = "";

    Button commitBtn => Node.Require<Button>("_commit");
    Button commit01Btn => Node.Require<Button>("_commit01");

    public void select_CN() => Select(VeskRegion.CN);

    public void select_TW() => Select(VeskRegion.TW);

    public void refreshUIState()
    {
        cnOption["_toggle/_fk"].Active = AppConst.IsRegion_CN;
        twOption["_toggle/_fk"].Active = AppConst.IsTraditional;
        commitBtn.Node.Active = AppConst.Region != regionWhenShown;
        commit01Btn.Node.Active = !commitBtn.Node.Active;
    }

    public void onSelectRegion()
    {
        if (AppConst.Region == regionWhenShown)
        {
            Node.Active = false;
            return;
        }

        _ = new ChangeRegionMessage();
        app.userManager.ClearLocalUser();
        StartRoutine(quitLater());
    }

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
        commitBtn.OnClick.Add(onSelectRegion);
        commit01Btn.OnClick.Add(onSelectRegion);
    }

    protected override void OnEnable()
    {
        regionWhenShown = AppConst.Region;
        refreshUIState();
    }

    static Node SetUp(Node option, string language, Action select)
    {
        option.Require<Text>("_text").Value = language;
        option.Require<Button>().OnClick.Add(select);
        return option;
    }

    void Select(string region)
    {
        AppConst.Region = region;
        refreshUIState();
    }
}
