using Vesk.App.Store;

namespace Vesk.App.Learning;

/// <summary>The gift box with a label that slides out. A tap opens the store.</summary>
[Scriptable]
public sealed class GiftBagWidgetView : WidgetViewBase
{
    const float widthBeforeExtend = 10;
    const float duration = 0.4f;

    public Vector2 initAnchorPos = new(-797, -76);

    CanvasGroup canvasGroup = null!;
    Node extendImageRtf = null!;
    Text text = null!;
    Tween? tweener;

    static float widthAfterExtend => AppConst.IsTraditional ? 452.85f : 452;

    public override void Init()
    {
        canvasGroup = Node.Require<CanvasGroup>();
        var extend = Node[AppConst.IsTraditional ? "Extend_TaiWan" : "Extend"];
        extend.Active = true;
        extendImageRtf = extend["Extend"];
        text = extend.Require<Text>("Text");
        rtf.AnchoredPosition = initAnchorPos;
        extendImageRtf.Width = widthBeforeExtend;
        Node.Active = false;
    }

    public override void Show()
    {
        canvasGroup.Alpha = 1;
        canvasGroup.BlocksPointer = true;
        text.Color = Color.White;
        Stage.Live<AvatarImage>()?.SetPictureFrame();
        Node.Active = GlobalData.IsKeyboard || !GlobalData.IsMusicality && GlobalData.showInstrumentPackage;
        if (!Node.Active)
            return;
        text.Value = StrRes.GetText(GlobalData.IsKeyboard ? "302708" : "302705");
        Extend(widthAfterExtend);
    }

    /// <summary>Draws the label in; the box stays.</summary>
    public override void Hide()
    {
        Extend(widthBeforeExtend);
        text.Color = Color.White.WithAlpha(0);
    }

    public override void UpdateView()
    {
    }

    public void HideGift()
    {
        canvasGroup.Alpha = 0;
        canvasGroup.BlocksPointer = false;
    }

    public void KillTweener() => tweener?.Kill();

    public void OnButtonClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        GiftBagPanel.Open();
        if (app.canvasManager.CheckTopPanel(VeskPanel.GiftBagPanel))
            Hide();
        StoreEntry.SendLog(byCoins: false);
    }

    void Extend(float width)
    {
        KillTweener();
        tweener = extendImageRtf.TweenSize(new Vector2(width), duration, Axes.X);
    }
}
