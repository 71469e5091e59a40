namespace Vesk.App.Framework;

/// <summary>Shrinks a button that is tapped in time: at once on the way down, softly on the way up.</summary>
public sealed class RhythmScaleWithSize : PressScale
{
    public float downDuration;
    public float upDuration = 0.1f;

    protected override float PressSeconds => downDuration;

    protected override float ReleaseSeconds => upDuration;
}
