using Vesk.App.Guidance;

namespace Vesk.App.Store;

/// <summary>Shows the teaching assistant's chat id, with a pulsing ring around the key that copies it.</summary>
public sealed class AddTeacherPanel : Panel
{
    const float circleImageMinSize = 206.92f;
    const float circleImageMaxSize = 267;
    const float zoomSpeed = 5;

    Node circleImage = null!;
    bool isMinToMax;

    public override void OnOpen()
    {
        var wechat = app.userManager.me?.wechat ?? "";
        var column = Node["content/bgImage/rightCopyBtn"];
        circleImage = column["circleImage"];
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

    protected override void Update() => ZoomEffect();

    void ZoomEffect()
    {
        var goal = isMinToMax ? circleImageMaxSize : circleImageMinSize;
        circleImage.Size = new Vector2(float.Lerp(circleImage.Width, goal, Math.Min(1, zoomSpeed * Clock.DeltaTime)));
        if (Math.Abs(circleImage.Width - goal) < 1)
            isMinToMax = !isMinToMax;
    }

    void CheckNavigation()
    {
        if (app.userManager.me?.CheckNavigation("toppanel") != false)
            return;
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "passiveAccess", "首页");
        app.canvasManager.isFirstTimeEnteringTopPanel = false;
    }
}
