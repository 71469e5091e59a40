/*
 * Unrolls a strip with an icon and words, holds it for a moment and rolls it up again.
 * OnModeSwitched first clears whatever is left of an earlier run and then starts a new one if the
 * score asks for it.
 */
using System.Collections;

namespace Vesk.App.Practice;

/// <summary>A line that unrolls at the start of a performance which asks for a plectrum.</summary>
public sealed class PlectrumHint : SongPart
{
    const float Width = 542.72f;

    Node plectrumBG => Node["Right/_plectrumBG"];

    public void PlayPlectrumAni() => RestartRoutine(PlayPlectrumAniCor());

    public override void OnModeSwitched(bool isPerformance)
    {
        StopRoutine(nameof(PlayPlectrumAniCor));
        // The tweens belong to the node, so stopping the routine is not enough to end them.
        plectrumBG.KillTweens(deep: true);
        plectrumBG.Active = false;
        if (isPerformance && Song.Score is { hasPlectrum: true })
            PlayPlectrumAni();
    }

    IEnumerator PlayPlectrumAniCor()
    {
        var hint = plectrumBG;
        var icon = hint.Require<Image>("_plectrumIcon");
        var words = hint.Require<Text>("_plectrumDescribe");
        icon.Color = icon.Color.WithAlpha(0);
        words.Color = words.Color.WithAlpha(0);
        hint.SizeDelta = hint.SizeDelta with { X = 0 };
        yield return Wait.Seconds(1);
        hint.Active = true;
        // The strip is open after 0.5 seconds, the words are full from 0.7 to 2.75, and all is
        // closed at 3.5. Only the width changes.
        yield return hint.Sequence()
            .Insert(0, hint.TweenSize(new Vector2(Width), 0.5, Axes.X))
            .Insert(0.3, icon.TweenAlpha(1, 0.1))
            .Insert(0.5, words.TweenAlpha(1, 0.2))
            .Insert(2.75, words.TweenAlpha(0, 0.4))
            .Insert(3.15, hint.TweenSize(Vector2.Zero, 0.35, Axes.X))
            .Insert(3.25, icon.TweenAlpha(0, 0.1));
        hint.Active = false;
    }
}
