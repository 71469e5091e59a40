/*
 * Shows the hit, rhythm and score figures of a practice pass on a card that travels with the roll.
 * InitRtf sets the card's start position and hides its figures; ShowPracticeScore fills them in
 * and starts the ShowScore routine, which DisablePracticeScore can stop and undo. OnCreate must
 * have run before these, as it finds the figures' node and records the card's size.
 */
using System.Collections;

namespace Vesk.App.Practice;

/// <summary>The card at the end of the roll that shows the figures of a practice pass.</summary>
public sealed class PracticeModelScore : Component
{
    const float StageSeconds = 0.1f;
    const float heightOffest = 60;

    Node showRtf = null!;
    Vector2 originSize;
    Vector2 originPos;

    public void InitRtf(bool isPerformance, float posX)
    {
        Node.Active = !isPerformance;
        originPos = new(posX, 0);
        if (!isPerformance)
            DisablePracticeScore();
    }

    public void ShowPracticeScore(int hit, int rhythm, int score)
    {
        Node.Require<Text>("_hitText").Value = $"{hit}";
        Node.Require<Text>("_rhythmText").Value = $"{rhythm}";
        Node.Require<Text>("_scoreText").Value = $"{score}";
        showRtf.SetScale(0);
        RestartRoutine(ShowScore());
    }

    public void DisablePracticeScore()
    {
        // The routine is stopped by name, and first, or it would go on changing the size and
        // position that are reset below.
        StopRoutine(nameof(ShowScore));
        showRtf.SetScale(0);
        Node.AnchoredPosition = originPos;
        Node.SizeDelta = originSize;
    }

    protected override void OnCreate()
    {
        showRtf = Node["_Show"];
        originSize = Node.SizeDelta;
    }

    IEnumerator ShowScore()
    {
        var roll = Node.GetAbove<TablatureViewController>()!;
        // The card moves left at the roll's speed until it reaches the time line, or stops early
        // once the session is playing; either way it then snaps to the line.
        while (Node.X > roll.timeLineToRollPosX && !roll.Session.IsPlaying())
        {
            Node.X -= roll.speed * Clock.DeltaTime;
            yield return null;
        }
        Node.AnchoredPosition = originPos = new(roll.timeLineToRollPosX, 0);

        // The card grows, shrinks back, and then unfolds its figures.
        for (var stage = 0f; stage < 3;)
        {
            stage += Clock.DeltaTime / StageSeconds;
            // Growth rises to 1 at stage 1 and is back to 0 at stage 2: at stage 0.5 the card is
            // 30 higher, at stage 1 it is 60 higher. The figures scale up between stages 2 and 3.
            // The last pass has a stage of 3 or more, so the card ends at its own size with full
            // figures.
            var growth = Math.Max(0, 1 - Math.Abs(stage - 1));
            Node.SizeDelta = originSize with { Y = originSize.Y + heightOffest * growth };
            showRtf.SetScale(Math.Clamp(stage - 2, 0, 1));
            yield return null;
        }
    }
}
