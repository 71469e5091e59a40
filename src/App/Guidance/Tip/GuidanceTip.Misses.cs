/*
 * Runs two timers for a note that isn't played and turns one that runs out into a hint.
 * StartMissTimers starts them; FailAnim waits, takes the mask, clears the usual hint away and
 * shows the reason, then hands over to the tuner, a timed wait or the teacher animation. Those end
 * in FailAnimBack, which restores the tip and lowers the mask. The mask doubles as the sign that a
 * hint is running, by which a cancel knows whether there is anything to undo.
 */
using System.Collections;
using Vesk.App.Practice;

namespace Vesk.App.Guidance;

// When a note takes long, the bird points to the tuner, or only says that no sound comes, and later to the teacher; each once in a
// guided run.
public sealed partial class GuidanceTip
{
    /// <summary>
    /// Both delays count from the same moment: the first hint is due at 15 s and the teacher at 30
    /// s, not at 45.
    /// </summary>
    static readonly FailAnimArgument MissHint = new(delay: 15, isFirst: true);
    static readonly FailAnimArgument TeacherHint = new(delay: 30, isFirst: false);

    const double SilenceSeconds = 6;

    public Text tipReasonText = null!;

    readonly TweenList failAnimTweenerList = new();
    bool missFirst;
    bool missSecond;

    CanvasGroup Reason => tipReasonText.Node.Parent!.Require<CanvasGroup>();

    /// <summary>Stops the timers, and the animation if one of them has started it.</summary>
    public void CancalFailAnim()
    {
        StopRoutine(nameof(FailAnim));
        KillFallAnimSequence();
    }

    void StartMissTimers()
    {
        CancalFailAnim();
        if (!missFirst)
            StartRoutine(FailAnim(MissHint));
        if (!missSecond)
            StartRoutine(FailAnim(TeacherHint));
    }

    void KillFallAnimSequence()
    {
        if (!HoldsMask)
            return;
        failAnimTweenerList.Clear();
        // The mask is released before the check for a destroyed tip, so that it doesn't outlive
        // the tip.
        LowerMask();
        if (Node.IsDestroyed)
            return;
        practiceManager.playToggle.InterruptFailAnim();
        PoseAtRest();
    }

    void LowerMask() => HoldMask(false);

    Sequence NewFailSequence()
    {
        var steps = Node.Sequence();
        failAnimTweenerList.Add(steps);
        return steps;
    }

    IEnumerator FailAnim(FailAnimArgument argument)
    {
        yield return Wait.Seconds(argument.delay);

        // A learner who has paused is left in peace; playing on starts the timers anew.
        if (practiceManager.state != E_States.Empty)
            yield break;
        // Set after the check above, so a timer that ran out during a pause hasn't used up its
        // hint.
        missFirst |= argument.isFirst;
        missSecond |= !argument.isFirst;
        HoldMask(true);

        // Read once, so that the text at frame 6 and the action at frame 13 agree even if a sound
        // comes in between.
        var hearsNothing = PeluAU.Engine.HearsNothing;
        var steps = NewFailSequence()
            .Insert(6 * frame, () => ShowReason(argument.isFirst, hearsNothing))
            .Insert(13 * frame, tipReasonText.TweenAlpha(1, 3 * frame))
            .Insert(13 * frame, () => failAnimTweenerList.Add(
                !argument.isFirst ? TeacherAnim() : hearsNothing ? TellOfSilence() : PointToTuner()));
        figure.StepAside(steps);
        FadeHint(steps, at: 1, to: 0, frames: 2);
    }

    /// <summary>
    /// The target serves as opacity for the number and bubbles and as scale for the badge's parts:
    /// 0 clears them away, 1 brings them back. The scaling takes 3 frames, whatever the number
    /// passed for the fade.
    /// </summary>
    void FadeHint(Sequence steps, int at, float to, int frames)
    {
        foreach (var group in new[] { Badge.Numbers, Bubble, VideoButtonGroup })
            steps.Insert(at * frame, group.TweenAlpha(to, frames * frame));
        foreach (var part in Badge.Parts)
            steps.Insert(at * frame, part.TweenScale(to, 3 * frame));
    }

    void ShowReason(bool isMissHint, bool hearsNothing)
    {
        var bubble = Reason.Node;
        var text = tipReasonText;
        if (isMissHint)
        {
            bubble.Size = new Vector2(611.4f, 236.7f);
            text.Node.Size = new Vector2(534.1f, 204.5f);
            text.Align = TextAnchor.MiddleLeft;
            text.Value = Sentences.BreakAtFullStops(StrRes.GetText(hearsNothing ? "996640" : "304310"));
        }
        else
        {
            bubble.Size = new Vector2(463.19f, 108.41f);
            text.Node.Size = new Vector2(464, 108);
            text.Align = TextAnchor.MiddleCenter;
            text.Value = StrRes.GetText("301934");
        }
        // The bubble grows at once, while its text stays clear until FailAnim fades it in at frame
        // 13.
        Reason.Alpha = 1;
        bubble.Scale = Vector2.Zero;
        text.Color = text.Color.WithAlpha(0);
        bubble.TweenScale(1, 5 * frame);
    }

    Sequence PointToTuner() => practiceManager.playToggle.FailAnim(() => FailAnimBack(GuideFunnel.SongMissHint));

    Sequence TellOfSilence() => Node.Sequence().Insert(SilenceSeconds, () => FailAnimBack(GuideFunnel.SongMissHint));

    Sequence TeacherAnim()
    {
        practiceManager.Node.GetOrAdd<PracticeTeacherAnim>().TeacherAnimStart(true);
        return Node.Sequence().Insert(PracticeTeacherAnim.Length, () => FailAnimBack(GuideFunnel.SongTeacherHint));
    }

    void FailAnimBack(GuideFunnel funnel)
    {
        funnel.Send();
        // The bird's way back takes 15 frames, so the mask comes down just as it lands.
        var steps = NewFailSequence().Insert(9 * frame, Reason.TweenAlpha(0, 5 * frame)).Insert(15 * frame, LowerMask);
        figure.StepBack(steps);
        FadeHint(steps, at: 10, to: 1, frames: 3);
    }

    readonly record struct FailAnimArgument(float delay, bool isFirst);
}
