namespace Vesk.Hearing;

/// <summary>
/// Tempo in quarter notes a minute and time signature; the metronome counts from second 0. Zeros keep it silent.
/// </summary>
public readonly record struct Metre(double Bpm, int Beats, int BeatType)
{
    public bool IsKnown => Bpm > 0 && Beats > 0 && BeatType > 0;

    public double SecondsPerBeat => 60 / Bpm * 4 / BeatType;
}
