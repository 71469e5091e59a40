namespace Vesk.App.Practice;

/// <summary>The "3, 2, 1" before play goes on.</summary>
public sealed class CountDownDial : Component
{
    const float Seconds = 3;
    const float Fade = 0.1f;
    const float RingDegrees = -1440;

    // When each digit comes and how long it grows.
    static readonly (string Digit, float At, float Growth)[] Digits = [("3", 0.05f, 0.25f), ("2", 1, 0.3f), ("1", 2, 0.3f)];

    public Text countDownText = null!;
    public Node countDownIcon = null!;

    /// <summary>Shows the dial, and hides it at the end. One time line, so that the seconds don't grow by a frame each.</summary>
    public Tween Run()
    {
        var fader = Node.Require<CanvasGroup>();
        var digit = countDownText.Node;
        Node.Active = true;
        fader.Alpha = 0;
        countDownIcon.Rotation = 0;
        countDownText.Value = Digits[0].Digit;
        Node.SetScale(1);
        digit.SetScale(0.5f);

        var steps = Node.Sequence()
            .Insert(0, fader.TweenAlpha(1, Fade))
            .Insert(0, countDownIcon.TweenRotation(RingDegrees, Seconds).Linear())
            .Insert(Seconds - Fade, Node.TweenScale(0, Fade));
        foreach (var (text, at, growth) in Digits)
        {
            steps.Insert(at, () => countDownText.Value = text)
                .Insert(at, digit.TweenValue(0.5f, 1.2f, growth, digit.SetScale))
                .Insert(at + growth, digit.TweenScale(1, 0.2));
        }
        return steps.OnComplete(() => Node.Active = false);
    }

    public void Cancel()
    {
        Node.KillTweens(deep: true);
        Node.Active = false;
    }
}
