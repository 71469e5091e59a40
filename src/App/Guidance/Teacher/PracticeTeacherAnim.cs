/*
 * Runs a 71-frame animation around the help button, timed in frames of 1/30 s. TeacherAnimStart
 * resets the parts, then builds one sequence into which circle, rings and, in the full form, the
 * bubble are inserted at fixed frames. The sequence ends by switching the animated node off, so a
 * new run must go through TeacherAnimInit, which switches it on again.
 */
namespace Vesk.App.Guidance;

/// <summary>Draws attention to the help button of a song: rings swell out of it; in the full form a bubble bobs too.</summary>
public sealed class PracticeTeacherAnim : Component
{
    /// <summary>
    /// 71 / 30, about 2.37 s. The guidance tip waits this long before it takes its teacher hint
    /// back.
    /// </summary>
    public const double Length = 71 * frame;

    const double frame = 1 / 30.0;
    const float RingScale = 1.6f;

    static readonly Color transparentColor = Color.Parse("#FFFFFF00");
    static readonly Color circleInitColor = Color.Parse("#FFFFFF2E");
    static readonly Color circleColor = Color.Parse("#FFFFFF33");
    /// <summary>
    /// A ring brightens for 9 frames, then fades for Fade frames. The last starts at 51, and its
    /// short fade has it gone by 51 + 9 + 3 = 63, before the node is switched off.
    /// </summary>
    static readonly (int Start, int Fade)[] Rings = [(21, 23), (37, 23), (51, 3)];
    /// <summary>
    /// Starts lie 10 frames apart and a bob lasts 10, so they join without a gap from 21 to 71.
    /// </summary>
    static readonly (int Start, float Y)[] Bobs = [(21, -143), (31, -137), (41, -143), (51, -137), (61, -143)];

    Node animTransform => Node["Right/__helpBtn/Anim"];

    CanvasGroup Dialog => animTransform["Dialog"].GetOrAdd<CanvasGroup>();

    public void TeacherAnimStart(bool isCircleOnly)
    {
        TeacherAnimInit();
        TeacherAnim(isCircleOnly);
    }

    public void TeacherAnimInit()
    {
        animTransform.Active = true;
        Dialog.Alpha = 0;
        foreach (var ring in animTransform["Circle"].GetAllBelow<Image>())
        {
            ring.Color = circleInitColor;
            ring.Node.Scale = Vector2.One;
        }
    }

    public void TeacherAnim(bool isCircleOnly)
    {
        var backgroundCircle = animTransform.Parent!.Require<Image>("BackgroundCircleImage");
        var teacherSequence = Node.Sequence()
            .Insert(0, backgroundCircle.TweenAlpha(0, 24 * frame))
            .Insert(63 * frame, backgroundCircle.TweenAlpha(1, 8 * frame))
            .Insert(Length, () => animTransform.Active = false);
        for (var index = 0; index < Rings.Length; index++)
            CircleAnim(teacherSequence, index);
        if (isCircleOnly)
            return;

        teacherSequence.Insert(14 * frame, Dialog.TweenAlpha(1, 6 * frame)).Insert(73 * frame, Dialog.TweenAlpha(0, 5 * frame));
        foreach (var (start, y) in Bobs)
            teacherSequence.Insert(start * frame, Dialog.Node.TweenY(y, 10 * frame));
    }

    void CircleAnim(Sequence sequence, int index)
    {
        var ring = animTransform.Require<Image>($"Circle/{index}");
        var (start, fade) = Rings[index];
        sequence
            .Insert(start * frame, ring.Node.TweenScale(RingScale, 33 * frame))
            .Insert(start * frame, ring.TweenColor(circleColor, 9 * frame))
            .Insert((start + 9) * frame, ring.TweenColor(transparentColor, fade * frame));
    }
}
