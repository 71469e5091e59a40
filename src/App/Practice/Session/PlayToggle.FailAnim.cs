/*
 * Plays a timed hint on one sequence: the menu fades in, a mask over its tuner button blinks, and
 * the menu fades out again. InterruptFailAnim sets the resting look for the toggle's present
 * state. It is the sequence's last step, and a caller who breaks off has to kill the sequence and
 * can then call it too.
 */
namespace Vesk.App.Practice;

// Shows a learner who keeps missing where the tuner is: the menu opens as if paused, and its tuner button blinks.
public sealed partial class PlayToggle
{
    const double AnimFrame = 1.0 / 30;
    const double MenuFade = 3 * AnimFrame;
    const double BlinkFade = 23 * AnimFrame;
    const int Blinks = 4;

    Image TunerMask => menu.Node.Require<Image>("_Tuner/AnimMask");

    Image PauseImage => Node.Require<Image>("Play/bg/Pause");

    /// <returns>The running animation, which the caller kills if it interrupts it.</returns>
    public Sequence FailAnim(Action? callback)
    {
        var mask = TunerMask;
        menu.Alpha = 0;
        playImage.Color = Color.White.WithAlpha(0);
        playImage.Enabled = true;
        HideMenuGo(true);
        var steps = Node.Sequence();
        FadeMenu(steps, 0, alpha: 1);
        steps.Insert(MenuFade, () => mask.Node.Active = true);
        // Even fades go to 1 and odd ones to 0, so four blinks take eight fades of 23 frames,
        // about 6.1 seconds.
        for (var fade = 0; fade < 2 * Blinks; fade++)
            steps.Insert(MenuFade + fade * BlinkFade, mask.TweenAlpha(fade % 2 == 0 ? 1 : 0, BlinkFade));

        var end = MenuFade + 2 * Blinks * BlinkFade;
        // The callback comes before the menu's closing fade, not after it.
        steps.Insert(end - BlinkFade, () => mask.Node.Active = false).Insert(end, () => callback?.Invoke());
        FadeMenu(steps, end, alpha: 0);
        return steps.Insert(end + MenuFade, InterruptFailAnim);
    }

    public void InterruptFailAnim()
    {
        var mask = TunerMask;
        mask.Color = mask.Color.WithAlpha(0);
        mask.Node.Active = false;
        playImage.Color = Color.White;
        // The play image shows only while the toggle is off, as in OnValueChange.
        playImage.Enabled = !IsOn;
        PauseImage.Color = Color.White;
        menu.Alpha = 1;
        HideMenuGo(!IsOn);
    }

    /// <summary>
    /// The pause image fades against the other two, so that one picture gives way to the other.
    /// </summary>
    void FadeMenu(Sequence steps, double at, float alpha) => steps
        .Insert(at, menu.TweenAlpha(alpha, MenuFade))
        .Insert(at, playImage.TweenAlpha(alpha, MenuFade))
        .Insert(at, PauseImage.TweenAlpha(1 - alpha, MenuFade));
}
