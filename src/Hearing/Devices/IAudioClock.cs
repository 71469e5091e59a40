namespace Vesk.Hearing;

/// <summary>Steady time, readable from any thread. It smooths the song position and stands in for a missing device.</summary>
public interface IAudioClock
{
    double Seconds { get; }
}
