namespace Vesk.App.Framework;

/// <summary>Shows a scroll view's bar only while the content moves, and for a moment after.</summary>
public sealed class ScrollViewEffect : Component
{
    public Image scrollbarImg = null!;
    public float delayTime = 0.5f;

    bool isDraging;
    float currTime;

    protected override void OnCreate()
    {
        Node.Require<ScrollView>().OnValueChanged.Add(_ => ShowBar(true));
        ShowBar(false);
    }

    protected override void Update()
    {
        if (isDraging && (currTime += Clock.DeltaTime) >= delayTime)
            ShowBar(false);
    }

    void ShowBar(bool isShown)
    {
        isDraging = isShown;
        currTime = 0;
        scrollbarImg.Color = scrollbarImg.Color.WithAlpha(isShown ? 1 : 0);
    }
}
