/*
 * Makes a button draw the eye with two endless animations: two masked lines that swing in opposite
 * directions, and a background that fades out and back. StartGuideBtnAnim builds both and
 * StopGuideBtnAnim kills them and restores the still look. The line sequence field is also the
 * running flag, so stopping has to clear it.
 */
using Vesk.App.Guidance;

namespace Vesk.App.Practice;

/// <summary>The button that starts the first song over note by note, as it draws attention to itself.</summary>
public sealed class GuideButton : Component
{
    const float animFrame = 1f / 30;
    const float GuideLineSwing = 13;

    Sequence? guideBtnLineSequence;
    Sequence? guideBtnBackgroundSequence;

    public bool isGuideBtnAnimPlaying => guideBtnLineSequence != null;

    public void StartGuideBtnAnim()
    {
        GuideFunnel.FirstMiss.Report();
        var background = Node.Require<Image>("Background");
        var upper = Node["LineMask/LineUp"];
        var lower = Node["LineMask/LineDown"];
        Node["LineMask"].Active = true;
        var swing = Node.TweenValue(-GuideLineSwing, GuideLineSwing, 13 * animFrame, x =>
        {
            upper.X = x;
            lower.X = -x;
        });
        guideBtnLineSequence = Node.Sequence().Append(swing.Linear());
        // Kept apart from the lines because its round lasts 25 frames against their 13, and each
        // loops at its own length.
        guideBtnBackgroundSequence = Node.Sequence()
            .Append(background.TweenAlpha(0, 5 * animFrame))
            .Append(background.TweenAlpha(1, 20 * animFrame));
        guideBtnLineSequence.Loop();
        guideBtnBackgroundSequence.Loop();
    }

    public void StopGuideBtnAnim()
    {
        guideBtnLineSequence?.Kill();
        guideBtnBackgroundSequence?.Kill();
        guideBtnLineSequence = guideBtnBackgroundSequence = null;
        // A kill can come in mid-fade, so the alpha is put back by hand.
        var background = Node.Require<Image>("Background");
        background.Color = background.Color.WithAlpha(1);
        Node["LineMask"].Active = false;
    }
}
