using System.Collections;

namespace Vesk.App.Practice;

/// <summary>The card at the end of the roll that shows the figures of a practice pass.</summary>
public sealed class PracticeModelScore : Component
{
    const float fixedFrame = 6;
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

    static IEnumerator Animate(Action<float> show)
    {
        for (var frame = 1; frame <= fixedFrame; frame++)
        {
            show(frame / fixedFrame);
            yield return null;
        }
    }

    IEnumerator ShowScore()
    {
        var roll = Node.GetAbove<TablatureViewController>()!;
        while (Node.X > roll.timeLineToRollPosX && !roll.Session.IsPlaying())
        {
            Node.X -= roll.speed * Clock.DeltaTime;
            yield return null;
        }
        Node.AnchoredPosition = originPos = new(roll.timeLineToRollPosX, 0);
        yield return Animate(Stretch);
        yield return Animate(share => Stretch(1 - share));
        yield return Animate(showRtf.SetScale);
    }

    void Stretch(float share) => Node.SizeDelta = originSize with { Y = originSize.Y + heightOffest * share };
}
