namespace Vesk.Songs;

/// <summary>The parts of one sound effect or piece of background music.</summary>
/// <param name="LoopTicks">The length after which it begins again; 0 for a sound that is played once.</param>
/// <param name="Seconds">The time by which a sound has to be over, because a screen waits for it; 0 lets it ring out.</param>
public sealed record SoundScore(List<Part> Parts, double Tempo, double Loudness, int LoopTicks = 0, double Seconds = 0);
