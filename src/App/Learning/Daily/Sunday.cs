namespace Vesk.App.Learning;

/// <summary>The stage at the end of the week. Its gift can be had on the day itself only.</summary>
public sealed class Sunday : Day
{
    Node man = null!;
    Node resultCoinBg = null!;

    protected override Node Reward => resultCoinBg["Coin"];

    public override void InitShow(DailyHistory history, int currentDay)
    {
        var isToday = currentDay == dayOfWeek;
        ShowReward(history);
        CanNotClick.Active = !isToday;
        AttendanceButton.Active = isToday && !history.isAttended;
        if (isToday && history.isAttended)
            Press(history);
    }

    /// <summary>The gift opens, and the bird makes room for what was in it.</summary>
    public override void Press(DailyHistory history)
    {
        ShowReward(history);
        AttendanceButton.Active = DayImage.Active = man.Active = false;
        ResultBg.Active = resultCoinBg.Active = true;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        man = Node["man"];
        resultCoinBg = Node["ResultCoinBg"];
    }
}
