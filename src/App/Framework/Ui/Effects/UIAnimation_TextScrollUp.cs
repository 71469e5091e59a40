namespace Vesk.App.Framework;

/// <summary>Rolls a number up and out, and its successor in from below.</summary>
public sealed class UIAnimation_TextScrollUp : Component
{
    const float Overshoot = 6;

    public float positionUp;
    public float positionMiddle;
    public float positionDown;
    public float scrollTime;
    public float shakeTime = 0.15f;

    readonly TweenList tweens = new();

    Text label_01 => field ??= Node.Require<Text>("value_1");

    Text label_02 => field ??= Node.Require<Text>("value_2");

    public void SetTextValue(string from, string to)
    {
        label_01.Value = from;
        label_02.Value = to;
    }

    public float GetAnimationTime() => scrollTime + shakeTime;

    public void Play()
    {
        var leaving = label_01.Node;
        var coming = label_02.Node;
        tweens.Clear();
        leaving.Y = positionMiddle;
        coming.Y = positionDown;
        tweens.Add(leaving.TweenY(positionUp, scrollTime));
        tweens.Add(coming.TweenY(positionMiddle + Overshoot, scrollTime)
            .OnComplete(() => tweens.Add(coming.TweenY(positionMiddle, shakeTime))));
        Node.Get<AudioSource>()?.Play();
    }

    protected override void OnCreate() => label_02.Node.Get<Animator>()?.Enabled = false;

    protected override void OnEnable() => Play();
}
