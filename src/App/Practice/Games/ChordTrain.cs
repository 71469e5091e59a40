namespace Vesk.App.Practice;

/// <summary>
/// Lets a row of chords roll in, leave and jolt. Only its picture moves: its chords can be heard and filled in from the first
/// frame.
/// </summary>
public sealed class ChordTrain : Pose
{
    public const float LeaveSeconds = 0.7f;

    const float ArriveSeconds = 0.6f;
    const float JoltSeconds = 0.3f;
    const float Jolt = 10;

    Func<float, float> way = _ => 0;
    float seconds;
    float time;

    float Beyond => (Stage.Root.Width + Node.Width) / 2;

    public void Arrive() => Move(ArriveSeconds, share => Beyond * (1 - Ease.OutQuad.At(share)));

    public void Leave() => Move(LeaveSeconds, share => -Beyond * Ease.InQuad.At(share));

    public void Bump() => Move(JoltSeconds, share => -Jolt * float.SinPi(share));

    protected override void Update()
    {
        if (time >= seconds)
            return;
        time += Clock.DeltaTime;
        Show();
    }

    void Move(float duration, Func<float, float> course)
    {
        seconds = duration;
        way = course;
        time = 0;
        Show();
    }

    void Show() => Shift = new(way(Math.Min(1, time / seconds)), 0);
}
