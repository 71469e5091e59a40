namespace Vesk.App.Social;

/// <summary>A number of two digits that counts up to its target, and never back.</summary>
public sealed class ProfileTimeCount : Component
{
    /// <summary>Frames for each step.</summary>
    public float time = 1;

    Text text = null!;
    int nowValue;
    int maxValue;
    int timer;

    public void StartCount(int maxValue) => this.maxValue = maxValue;

    protected override void OnCreate()
    {
        text = Node.Require<Text>();
        text.Value = "00";
    }

    protected override void Update()
    {
        timer++;
        if (timer < time)
            return;
        timer = 0;
        if (nowValue < maxValue)
            nowValue++;
        text.Value = $"{Math.Min(nowValue, maxValue):00}";
    }
}
