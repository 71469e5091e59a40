namespace Vesk.App.Learning;

/// <summary>The tile of one day of the study plan.</summary>
public sealed class StudyPlanDayItem : Component
{
    const float FontSizeByWidth = 0.175f;
    const float LargestFontSize = 42;
    const float CurrentScale = 1.1f;

    public Node targetGo = null!;
    public Node currentRing = null!;
    public Text dayText = null!;
    public Image bgImage = null!;
    public Image frontImage = null!;
    public Color finishedColor, currentColor, pendingColor;

    VeskPlanDay planDay = null!;
    bool isTargetDay;

    public void Init(VeskPlanDay day, bool isTargetDay)
    {
        (planDay, this.isTargetDay) = (day, isTargetDay);
        finishedColor = Color.Rgb(BoardColors.Current.Finished);
        UpdateView();
    }

    public void FitTo(float width) => dayText.FontSize = MathF.Round(Math.Min(width * FontSizeByWidth, LargestFontSize));

    public void UpdateView()
    {
        if (planDay.ColorOfStatus(pendingColor, finishedColor, currentColor) is { } color)
            (bgImage.Color, frontImage.Color) = (color, planDay.status == VeskPlanDay.Status.Pending ? Color.White : color);
        currentRing.Active = planDay.status == VeskPlanDay.Status.Current;
        Node.SetScale(currentRing.Active ? CurrentScale : 1);
        targetGo.Active = isTargetDay;
        dayText.Value = $"Lesson {planDay.order:00}";
    }
}
