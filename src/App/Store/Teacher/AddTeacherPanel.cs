using Vesk.App.Guidance;

namespace Vesk.App.Store;

/// <summary>Shows the teaching assistant's chat id, with a pulsing ring around the button that copies it.</summary>
public sealed class AddTeacherPanel : Panel
{
    public override void OnOpen()
    {
        var wechat = app.userManager.me?.wechat ?? "";
        var column = Node["content/bgImage/rightCopyBtn"];
        column.Require<Text>("wechat").Value = wechat;
        column["copyButton"].GetOrAdd<CopyTxtBtn>().init(wechat, column.Require<Text>("copyIDText"), StrRes.GetText("000002"));
        Node.Require<Button>("content/closeButton").OnClick.Add(() =>
        {
            PopMe();
            CheckNavigation();
        });
    }

    public override void OnClose()
    {
    }

    void CheckNavigation()
    {
        if (app.userManager.me?.CheckNavigation("toppanel") != false)
            return;
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "passiveAccess", "首页");
        app.canvasManager.isFirstTimeEnteringTopPanel = false;
    }
}
