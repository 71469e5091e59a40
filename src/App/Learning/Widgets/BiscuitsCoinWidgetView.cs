using System.Collections;
using Vesk.App.Store;

namespace Vesk.App.Learning;

/// <summary>The balance of biscuits, which rolls up when some were earned. A tap explains what they are for.</summary>
[Scriptable]
public sealed class BiscuitsCoinWidgetView : WidgetViewBase
{
    const float RestAfterRoll = 0.2f;
    const float ShowTime = 1;

    public Button biscuitsCoinWidgetBtn = null!;
    public AudioClip? biscuitAddClip;
    public float startY;
    public float offsetY;
    public float moveSpeed = 0.8f;

    CanvasGroup canvasGroup = null!;
    Text biscuitsCoinText = null!;
    bool holdsBack;
    Routine? count;

    public bool IsCounting => count is { IsDone: false };

    /// <summary>The part of the balance that is still to be counted up, on the map or before it.</summary>
    int Held => holdsBack ? Map?.coursePassAddBiscuit ?? 0 : 0;

    VeskMap? Map => app.playgroundManager.maps.GetValueOrDefault(MapName.StudyMap);

    public override void Init()
    {
        canvasGroup = Node.Require<CanvasGroup>("view");
        biscuitsCoinText = Node.Require<Text>("biscuitsCoinText");
        // A panel that loads the widget while it is being created is not on the stack yet.
        var isOnlyShown = IsTop(VeskPanel.ScorePanel, VeskPanel.LevelSplash) || Node.GetAbove<Panel>()?.Node.Name == "ScorePanel";
        holdsBack = isOnlyShown || Node.GetAbove<Panel>() is StudyMapPanel;
        biscuitsCoinWidgetBtn.Interactable = !isOnlyShown && !GlobalData.IsMusicality;
        if (!isOnlyShown && GlobalData.IsMusicality)
            After(1, DelayClick);
        // Only there biscuits can be exchanged, and a tap leads on to where that is done.
        Node["Plus"].Active = AppConst.IsRegion_CN && !isOnlyShown && Node.GetAbove<ExchangePanel>() == null;
        Listen<RefreshBiscuitsCoinMessage>(RefreshBiscuitsCoin);
        // A result gets the balance with the reply to its report. One that was asked for before could come later.
        var user = app.userManager.me;
        if (!isOnlyShown)
            Http_profile.Refresh(profile => user?.BiscuitsCoin = profile.userAssetsInfo.biscuit);
        UpdateView();
    }

    public override void Show()
    {
        canvasGroup.Alpha = 1;
        canvasGroup.BlocksPointer = true;
    }

    public override void Hide()
    {
        canvasGroup.Alpha = 0;
        canvasGroup.BlocksPointer = false;
    }

    public override void UpdateView() => ShowBalance(app.userManager.me?.BiscuitsCoin ?? 0);

    public void RefreshPickCoin() => UpdateView();

    public void RefreshBiscuitsCoin(RefreshBiscuitsCoinMessage message) => ShowBalance(message.currentBiscuitsCoinCount);

    /// <summary>Counts up to the balance, in which the biscuits are by now.</summary>
    /// <param name="isCoursePlay">They are the map's reward for a course, which counts as shown from now on.</param>
    public void PlayAddBiscuitEffect(float addBiscuitNum, bool isCoursePlay)
    {
        if (addBiscuitNum != 0)
        {
            Show();
            if (isCoursePlay)
                Map?.coursePassAddBiscuit = 0;
            _ = new RefreshBiscuitsCoinMessage(app.userManager.me?.BiscuitsCoin ?? 0);
            count = RestartRoutine(AddBiscuitEffect((int)addBiscuitNum));
        }
        else if (IsTop(VeskPanel.ScorePanel))
        {
            Hide();
        }
    }

    void DelayClick() => biscuitsCoinWidgetBtn.Interactable = true;

    void OnClick()
    {
        if (!AppConst.IsRegion_CN || IsTop(VeskPanel.WishingPoolPanel, VeskPanel.ExchangePanel))
            return;
        app.audioManager.PlaySFXOnClickFunItem();
        StoreEntry.CloseRewardPanel();
        app.canvasManager.PushPanel(VeskPanel.BiscuitIntroducedPanel);
    }

    bool IsTop(params VeskPanel[] panels) => panels.Any(app.canvasManager.CheckTopPanel);

    void ShowBalance(int balance) => biscuitsCoinText.Value = $"{balance - Held}";

    IEnumerator AddBiscuitEffect(int increment)
    {
        var viewport = Node["biscuitsView"];
        var list = Node["biscuitsContent"];
        LayOutNumbers(list, ServerText.Int(biscuitsCoinText.Value) - increment, increment);
        viewport.Active = true;
        biscuitsCoinText.Node.Active = false;
        Node.Require<Text>("Gain/Text").Value = $"+{increment}";
        Node["Gain"].Active = true;
        yield return null;
        yield return null;
        app.audioManager.PlaySFX(biscuitAddClip);
        list.TweenY(list.Height - biscuitsCoinText.Node.Height, moveSpeed - RestAfterRoll);
        yield return Wait.Seconds(moveSpeed);
        viewport.Active = false;
        biscuitsCoinText.Node.Active = true;
        yield return Wait.Seconds(ShowTime);
        Node["Gain"].Active = false;
        if (Node.GetAbove<Panel>()?.panelTag == VeskPanel.ScorePanel)
            Hide();
    }

    void LayOutNumbers(Node list, int first, int increment)
    {
        list.DestroyChildren(1);
        var height = startY;
        for (var number = first; number <= first + increment; number++)
        {
            var label = list["Clone"].Clone(list);
            label.Active = true;
            label.AnchoredPosition = new Vector2(0, -height);
            label.Require<Text>().Value = $"{number}";
            height += label.Height + offsetY;
        }
        list.Height = height;
        list.Y = 0;
    }
}
