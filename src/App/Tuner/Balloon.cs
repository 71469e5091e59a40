using Vesk.App.Guidance;

namespace Vesk.App.Tuner;

/// <summary>A hint at the tuner that each user sees once, for a moment.</summary>
public sealed class Balloon : VeskElement
{
    const string NavigationKey = NavigationProgressDefine.bubbleTuning;
    const float Seconds = 2.5f;

    float currtime;

    protected override void OnCreate() => Node.Active = GuideManager.IsPending(NavigationKey);

    protected override void Update()
    {
        if ((currtime += Clock.DeltaTime) <= Seconds)
            return;
        GuideManager.MarkDone(NavigationKey);
        Node.Active = false;
    }
}
