namespace Vesk.App.Framework;

/// <summary>A hint at the tuner that each user sees once, for a moment.</summary>
public sealed class Balloon : VeskElement
{
    const string NavigationKey = "bubbleTuning";
    const float Seconds = 2.5f;

    float currtime;

    protected override void OnCreate() => Node.Active = app.userManager.me?.CheckNavigation(NavigationKey) == true;

    protected override void Update()
    {
        if ((currtime += Clock.DeltaTime) <= Seconds)
            return;
        app.userManager.SetUserNavigationProgress(NavigationKey);
        Node.Active = false;
    }
}
