/*
 * Runs the weekly sign-in screen, from loading the week to paying out a day. Opening asks for the
 * week's history and hands each Day its entry. A tapped Day calls OnClickAttendance, which sends
 * the request; the reply goes through OnAttended into the AddCoinProcess routine. The new balances
 * wait in earned until the coin lands or the screen closes, and playAddCoinEffect spans the whole
 * path, so that a second tap meanwhile does nothing.
 */
using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>The sign-in week: each day pays picks or biscuits to whoever comes.</summary>
public sealed class DailyAttendancePanel : Panel
{
    const string Page = "签到界面";
    const float CoinRest = 0.4f;

    /// <summary>Flies from the key to the balance.</summary>
    public Node coinImageRTF = null!;

    public AudioClip? pick1;
    public AudioClip? pick2;
    public AudioClip? pick3;
    public AudioClip? biscuit2;
    public AudioClip? biscuit3;

    readonly EarnedReward earned = new();
    WidgetViewBase pickCoinWidget = null!;
    WidgetViewBase biscuitsCoinWidget = null!;
    List<Day> weekDays = [];

    // Set from the tap until the coin has arrived. After a failure nobody knows whether the server has signed the day, so it
    // stays set until the screen opens anew and asks.
    bool playAddCoinEffect;

    public override void OnOpen()
    {
        if (GuideManager.IsPending(NavigationProgressDefine.signIn))
            GuideManager.MarkDone(NavigationProgressDefine.signIn);
        Tallyo.PageBegin(Page);
        if (TopPanel.GetInstance() != null)
            TallyoSender.Send_Click("首页-签到-打开");
        pickCoinWidget = LoadHelper.LoadGameObjectAndGetScript<PickCoinWidgetView>("Widget/PickCoinWidget", Node);
        biscuitsCoinWidget = LoadHelper.LoadGameObjectAndGetScript<BiscuitsCoinWidgetView>("Widget/BiscuitsCoinWidget", Node);
        Need(new Http_listWeeklyHistoryByUserId { userId = ServerInterface.getUserId() }, OnLoadWeeklyHistory);
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(Page);
        // Closing in mid-flight still brings the balance up to date. Show drops its action once
        // run, so a further call does nothing.
        earned.Show();
    }

    public void OnClickAttendance(Day day)
    {
        if (playAddCoinEffect)
            return;
        playAddCoinEffect = true;
        day.Lock();
        new Http_createOne_attendance { userId = ServerInterface.getUserId(), weekday = $"{day.dayOfWeek}" }.Send(
            reply => OnAttended(day, reply));
    }

    protected override void OnCreate()
    {
        weekDays = Node.GetAllBelow<Day>();
        FollowTheDay();
    }

    void OnLoadWeeklyHistory(Json_listWeeklyHistoryByUserId reply)
    {
        // The week is read back from the user just below, so the reply has to be stored first.
        app.userManager.me?.SetData(reply);
        if (app.userManager.me is not { weeklyHistory: var week })
            return;
        // dayOfWeek counts from 1 and the array from 0: Wednesday, 3, reads entry 2.
        foreach (var day in weekDays)
            day.InitShow(week.dailyHistoryArray[day.dayOfWeek - 1], week.dayOfWeek);
    }

    void OnAttended(Day day, Json_createOne_attendance reply)
    {
        if (app.userManager.me is not { weeklyHistory.dailyHistoryArray: var week })
            return;
        // The ref points into the user's own array, so the assignment below changes the stored
        // week and not just a local copy.
        ref var history = ref week[day.dayOfWeek - 1];
        history = history with { isAttended = true, rewardAmount = ServerText.Int(reply.reward) };
        earned.Hold(reply.userAssetsInfo);
        if (IsDestroyed)
        {
            // With the screen gone no coin will fly, so the balances held a moment ago are shown
            // at once.
            earned.Show();
            return;
        }
        TallyoSender.Send_Click("完成签到");
        new LogRequest("redeemAttendanceRewardEvent").send();
        if (!history.isBiscuit)
            TallyoSender.Send_AddCoin("AttendanceAddCoin");
        StartRoutine(AddCoinProcess(day, history));
    }

    /// <summary>
    /// The balance changes about 0.9 seconds after the reply: 0.4 for CoinRest, then 0.5 for the
    /// flight in EarnedReward.
    /// </summary>
    IEnumerator AddCoinProcess(Day day, DailyHistory history)
    {
        day.Press(history);
        coinImageRTF.Require<Image>().Sprite = history.isBiscuit ? day.biscuitSprite : day.pickSprite;
        coinImageRTF.Position = day.CoinPlace;
        coinImageRTF.Active = true;
        app.audioManager.PlaySFX(pick1);
        yield return Wait.Seconds(CoinRest);

        app.audioManager.PlaySFX(history.isBiscuit ? biscuit2 : pick2);
        yield return EarnedReward.Fly(coinImageRTF, (history.isBiscuit ? biscuitsCoinWidget : pickCoinWidget).Node);

        app.audioManager.PlaySFX(history.isBiscuit ? biscuit3 : pick3);
        coinImageRTF.Active = false;
        earned.Show();
        playAddCoinEffect = false;
    }
}
