/*
 * Moves a block's parts while the song runs past the time line, and shows the grade it earned.
 * Animate advances the swell, lets MatchingEffect shrink the bar and place the marker, and then
 * steps the grade icon for as long as that is enabled. ShowRessult starts the icon and
 * DisableResult stops it together with the swell, for attached blocks as well. The marker copies
 * its label and colour from the bar, so ResetHitMarker has to run after those are set.
 */
namespace Vesk.App.Practice;

// What moves: the bar that the time line eats, the marker that rides on the line, and the grade icon.
public sealed partial class Roll
{
    const float hitHeightOffest = 15;
    const float MarkerSize = 76;
    const float MarkerTextWidth = 64;
    const float NarrowMarkerFont = 34;
    const float FillLag = 17;
    const float ResultInset = 57.5f;
    const int ResultFadeFrames = 5;

    static readonly Color missColor = Color.FromBytes(30, 36, 82);
    static readonly Vector2[] ResultPop = [new(0.4f, 0.6f), new(0.6f, 0.6f), Vector2.One];

    readonly Pulse swell = new();
    Image resultImage = null!;
    Image hitColorImage = null!;
    CachedText hitText = null!;
    Node rollHit = null!;
    int resultFrame;
    float resultStay;

    public Sprite? GetResultSprite(HitType grade) => grade switch
    {
        HitType.Perfect => tablatureVC.perfect,
        HitType.Good => tablatureVC.good,
        HitType.Ok => tablatureVC.ok,
        _ => tablatureVC.miss,
    };

    public void ShowRessult(HitType grade)
    {
        PaintBackground(grade == HitType.Miss ? missColor : Color.White);
        resultImage.Sprite = GetResultSprite(grade);
        resultImage.Color = Color.White;
        resultImage.Enabled = true;
        resultImage.Node.Size = resultImage.Sprite!.Size / 1.5f;
        resultImage.Node.Scale = ResultPop[0];
        resultFrame = 0;
        // The icon stays for as long as the block takes to travel its own width: 300 at a speed of
        // 150 gives 2.
        resultStay = Node.Width / tablatureVC.speed;
    }

    public void DisableResult()
    {
        swell.Stop();
        rollHit.Active = resultImage.Enabled = false;
        foreach (var attached in moreRollList)
            attached.DisableResult();
    }

    void FindEffectParts()
    {
        resultImage = Node.Require<Image>("_result");
        rollHit = Node["_rollHit"];
        hitColorImage = Node.Require<Image>("_hitColor");
        hitText = Node.Require<CachedText>("_hitText");
    }

    void ResetHitMarker()
    {
        DisableResult();
        hitColorImage.Color = noteImage.Color;
        if (chordNameText.Value != "")
        {
            hitText.Value = chordNameText.Value;
            hitText.FontSize = ChordLook.BlockFont;
        }
        else
        {
            hitText.Value = fretText.Value;
            hitText.FontSize = note.isHarmonic ? NarrowMarkerFont : FretFont;
        }
        // Only ever shrinks: a label 128 wide is halved to fit 64. The lower bound of 1 keeps an
        // empty label from dividing by zero.
        hitText.Node.SetScale(Math.Min(1, MarkerTextWidth / Math.Max(1, hitText.PreferredWidth)));
        hitText.Node.Y = (BarHeight - MarkerSize) / 2;
    }

    void PaintBackground(Color color)
    {
        rollImage.Color = color;
        foreach (var attached in moreRollList)
            attached.rollImage.Color = color;
        foreach (var point in pointImags)
            point.image.Color = color;
    }

    void RestoreColors()
    {
        // Restores this block's background only, as each attached block has a colour of its own;
        // LeaveOut therefore calls it on each of them.
        rollImage.Color = noteImage.Color;
        resultImage.Enabled = false;
        foreach (var point in pointImags)
            point.ResetColor();
    }

    void OnRollHitTimeLine()
    {
        if (!note.isHammer && !note.isSlide)
            Node.MoveToFront();
        swell.Start(tablatureVC);
    }

    void Animate()
    {
        swell.Step(Clock.DeltaTime);
        MatchingEffect();
        if (resultImage.Enabled)
            AnimateResult();
    }

    void MatchingEffect()
    {
        // Negative until the line reaches the block. The bar stays whole for the first 17 units,
        // then shrinks: at 117 into a width of 200, left is 1 - 100 / 200 = 0.5, unless the
        // arrival check already makes it 0.
        var passed = tablatureVC.timeLineToRollPosX - Node.X;

        // It leaves the line as the next block arrives. A guide may hold the song there, and only that one is to be marked.
        var left = passed < Node.Width - ArrivalDistance ? Math.Clamp(1 - (passed - FillLag) / Node.Width, 0, 1) : 0;
        var isWhole = left >= 1;
        noteImage.Node.Size = new Vector2(left * Node.Width, BarHeight + hitHeightOffest * swell.Share);
        bendTypeText.Node.Parent!.Active = isWhole && note.isBend && bendTypeText.Value != "";
        noteNameText.Enabled = isWhole && tablatureVC.isShowNoteName;

        // While the bar is still whole, the marker needs a running swell, or must be showing
        // already with the line not moved back before the block.
        var isOnLine = left > 0 && (!isWhole || swell.Share > 0 || (rollHit.Active && passed >= 0));
        // A marker first appears only during play, but one that is showing survives a pause.
        rollHit.Active = isOnLine && (rollHit.Active || Session.IsPlaying());
        fretText.Enabled = chordNameText.Enabled = isWhole && !rollHit.Active;
        // A block on one string is 38 + 38 = 76 high, the marker's own size, and swells both ways;
        // a tall one grows in height only.
        var growth = BarHeight == MarkerSize ? new Vector2(45) : new Vector2(0, 30);
        rollHit.Size = new Vector2(MarkerSize, BarHeight) + growth * swell.Share;
        rollHit.X = passed;
    }

    void AnimateResult()
    {
        // Three frames of popping up, then the stay, which counts down only during play, then five
        // frames of fading. The first fading frame raises resultFrame from 3 to 4 and gives an
        // alpha of 0.8; at 8 it is 0 and the icon is switched off.
        if (resultFrame < ResultPop.Length)
            resultImage.Node.Scale = ResultPop[resultFrame++];
        else if (resultStay > 0)
            resultStay -= Session.IsPlaying() ? Clock.DeltaTime : 0;
        else
            resultImage.Color = Color.White.WithAlpha(1 - (float)(++resultFrame - ResultPop.Length) / ResultFadeFrames);
        resultImage.Enabled = resultImage.Color.A > 0;
    }
}
