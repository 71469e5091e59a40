namespace Vesk.Songs;

/// <summary>How a chord is held; the stops run from the string nearest the player's chin.</summary>
public sealed record ChordShape(Chord Chord, Stop[] Stops)
{
    public const int DiagramFrets = 4;

    public int HighestFret => Stops.Max(stop => stop.Fret);

    public int FirstFret => HighestFret <= DiagramFrets ? 1 : Stops.Where(stop => stop.Fret > 0).Min(stop => stop.Fret);

    public bool IsMovable => Stops.All(stop => stop.Fret > 0);

    public Stop[] On(int number) => [.. Stops.Where(stop => stop.String == number)];

    public ChordShape MovedUp(int frets) =>
        new(Chord.Transposed(frets),
            [.. Stops.Select(stop => stop with { Pitch = stop.Pitch + frets, Fret = stop.Fret + frets })]);
}
