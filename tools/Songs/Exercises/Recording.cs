namespace Vesk.Songs;

/// <summary>A sound that is still to be rendered.</summary>
/// <param name="File">Its place below the media folder.</param>
public sealed record Recording(string File, IReadOnlyList<Part> Parts, int Tempo, double Seconds);
