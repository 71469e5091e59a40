namespace Vesk.App.Tuner;

/// <summary>Shows the level of the microphone as three bars, each made of two objects.</summary>
public sealed class MicStatus : Component
{
    // -36, -24 and -12 dB.
    static readonly float[] Thresholds = [0.015848933f, 0.06309573f, 0.25118864f];

    Node[] volumes = [];

    public void SetMicStatus(float rms)
    {
        for (var i = 0; i < volumes.Length; i++)
            volumes[i].Active = rms > Thresholds[i % Thresholds.Length];
    }

    protected override void OnCreate()
    {
        volumes = [.. Enumerable.Range(1, 2 * Thresholds.Length).Select(number => Node[$"Volume{number}"])];
        SetMicStatus(0);
    }
}
