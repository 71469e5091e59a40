namespace Vesk.App.Learning;

/// <summary>One key of the week: still to come, to be signed, signed, or missed.</summary>
public class Day : VeskElement
{
    const float Sunk = 16;
    const float SinkSeconds = 0.05f;
    const float LockedAlpha = 0.6f;

    /// <summary>From 1 for Monday.</summary>
    public int dayOfWeek;

    public Sprite? biscuitSprite;
    public Sprite? pickSprite;

    /// <summary>Where the coin of a signed day lies.</summary>
    public Vector2 CoinPlace => Reward.Position;

    protected Node ResultBg { get; private set; } = null!;

    protected Node DayImage { get; private set; } = null!;

    protected Node CanNotClick { get; private set; } = null!;

    protected Node AttendanceButton { get; private set; } = null!;

    /// <summary>The picture of what the day pays; its amount is beside it.</summary>
    protected virtual Node Reward => ResultBg["Coin"];

    public virtual void InitShow(DailyHistory history, int currentDay)
    {
        var isToCome = currentDay < dayOfWeek;
        var isSigned = history.isAttended;
        ShowReward(history);
        Node["Today"].Active = currentDay == dayOfWeek;
        CanNotClick.Active = Node["CircleBg"].Active = DayImage["laterText"].Active = !isSigned && !history.canAttend;
        DayImage.Require<Text>("laterText").Value = StrRes.GetText(isToCome ? "992601" : "992603");
        AttendanceButton.Active = !isSigned && history.canAttend;
        if (isSigned)
            Press(history);
    }

    /// <summary>The day is being signed.</summary>
    public void Lock()
    {
        AttendanceButton.Require<Button>().Interactable = false;
        AttendanceButton.Require<CanvasGroup>().Alpha = LockedAlpha;
    }

    /// <summary>The key goes down and stays there.</summary>
    public virtual void Press(DailyHistory history)
    {
        ShowReward(history);
        AttendanceButton.Active = false;
        ResultBg.Active = true;
        DayImage.TweenY(-Sunk, SinkSeconds);
    }

    protected override void OnCreate()
    {
        ResultBg = Node["ResultBg"];
        DayImage = Node["DayImage"];
        CanNotClick = Node["CanNotClick"];
        AttendanceButton = Node["AttendanceButton"];
        AttendanceButton.Require<Button>().OnClick.Add(() => Node.GetAbove<DailyAttendancePanel>()!.OnClickAttendance(this));
    }

    protected void ShowReward(DailyHistory history)
    {
        var sprite = history.isBiscuit ? biscuitSprite : pickSprite;
        foreach (var coin in new[] { Reward, AttendanceButton["CoinImage"], Node.Find("CircleBg/Coin") })
            coin?.Require<Image>().Sprite = sprite;
        Reward.Parent!.Require<Text>("Amount").Value = $"+{history.rewardAmount}";
    }
}
