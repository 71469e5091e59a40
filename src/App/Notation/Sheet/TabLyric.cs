namespace Vesk.App.Notation;

/// <summary>A word of the lyric, and where in the score it is sung.</summary>
public sealed record TabLyric(string Word, int Measure, float Beat);
