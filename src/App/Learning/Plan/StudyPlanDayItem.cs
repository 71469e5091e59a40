namespace Vesk.App.Learning;

/// <summary>The tile of one day of the study plan.</summary>
public sealed class StudyPlanDayItem : VeskElement
{
    const float FontSizeByWidth = 0.175f;
    const float LargestFontSize = 42;
    const float DuckSeconds = 0.15f;

    /// <summary>The white keys of an octave, counted from 0, that have a black one at their left.</summary>
    static readonly int[] AfterBlackKeys = [1, 2, 4, 5, 6];

    public Node targetGo = null!;
    public Node currentRing = null!;
    public Arrival bird = null!;
    public Text dayText = null!;
    public Image bgImage = null!;
    public Image frontImage = null!;
    public Color finishedColor, currentColor, pendingColor;
    public float currentScale = 1;

    /// <summary>Hangs over the joint with the day before, where days are the keys of a piano.</summary>
    public Node? blackKey;

    VeskPlanDay planDay = null!;
    bool isTargetDay;

    public void Init(VeskPlanDay day, bool isTargetDay)
    {
        planDay = day;
        this.isTargetDay = isTargetDay;
        finishedColor = Color.Rgb(BoardColors.Current.Finished);
        UpdateView();
    }

    public void FitTo(float width, int column)
    {
        dayText.FontSize = MathF.Round(Math.Min(width * FontSizeByWidth, LargestFontSize));
        blackKey?.Active = AfterBlackKeys.Contains(column % 7);
    }

    /// <summary>After a day has been finished, the bird ducks behind the old day before it comes up behind the new one.</summary>
    public void MoveBird(bool fromHere)
    {
        if (!fromHere)
        {
            bird.delay += DuckSeconds;
            bird.Begin();
            return;
        }
        currentRing.Active = true;
        currentRing["Halo"].Active = currentRing["Ring"].Active = false;
        bird.End();
        bird.Node.TweenAnchored(bird.from, DuckSeconds).Relative().Delay(bird.delay + app.canvasManager.HiddenSeconds);
    }

    public void UpdateView()
    {
        if (planDay.ColorOfStatus(pendingColor, finishedColor, currentColor) is { } color)
        {
            bgImage.Color = color;
            frontImage.Color = planDay.status == VeskPlanDay.Status.Pending ? Color.White : color;
        }
        currentRing.Active = planDay.status == VeskPlanDay.Status.Current;
        Node.SetScale(currentRing.Active ? currentScale : 1);
        targetGo.Active = isTargetDay;
        dayText.Value = $"Lesson {planDay.order:00}";
    }
}
