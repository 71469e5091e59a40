using System.Globalization;

namespace Vesk.App.Practice;

/// <summary>A figure of the result that counts up, and the ring that fills with it.</summary>
public sealed class ScoreDataAnim : Component
{
    const float Full = 100;
    const float PointsPerSecond = 60;

    /// <summary>Round ends of the arc: the first stays at the top, the second is turned to where the arc ends.</summary>
    public Image[] caps = [];

    Text valueText = null!;
    Image? circleImage;
    int targetValue;
    float counted;
    bool isStart;
    Action? animCompleteCallback;

    public void StartAnim(int targetValue, Action? callback = null)
    {
        this.targetValue = targetValue;
        animCompleteCallback = callback;
        counted = 0;
        isStart = true;
    }

    public void Tint(Color color)
    {
        circleImage?.Color = color;
        foreach (var cap in caps)
            cap.Color = color;
    }

    protected override void OnCreate()
    {
        valueText = Node.Require<Text>("Value");
        circleImage = Node.Search("CircleFront")?.Get<Image>();
        Show(0, 0);
    }

    protected override void Update()
    {
        if (!isStart)
            return;
        counted += PointsPerSecond * Clock.DeltaTime;
        var filled = (int)MathF.Round(counted);
        if (filled <= targetValue)
        {
            // The ring is a point ahead of the figure.
            Show(Math.Max(0, filled - 1), filled);
            return;
        }
        Show(targetValue, targetValue);
        isStart = false;
        animCompleteCallback?.Invoke();
    }

    void Show(int figure, int filled)
    {
        valueText.Value = figure.ToString(CultureInfo.InvariantCulture);
        circleImage?.FillAmount = filled / Full;
        foreach (var cap in caps)
            cap.Enabled = filled > 0;
        if (caps is [_, var end])
            end.Node.Parent!.Rotation = -360 * filled / Full;
    }
}
