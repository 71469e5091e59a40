namespace Vesk.Songs;

/// <summary>A tune in the key and tempo of one lesson, with what the learner plays.</summary>
/// <param name="Strings">Null for the keyboard.</param>
public sealed record Song(SongName Name, Tune Tune, Arrangement Arrangement, StringInstrument? Strings,
    IReadOnlyList<Stroke> Strokes)
{
    /// <summary>
    /// The band carries the melody over the learner's chords, hints at one he learns, and leaves him one he knows.
    /// </summary>
    double MelodyLevel =>
        Name.IsAccompaniment ? 3 : Name.Style == StringPart.Melody && Name.Speed <= SongName.FullSpeed ? -6 : -12;

    public bool PlaysHandsTogether => Strokes.Any(stroke => stroke.UsesBothHands);

    public Stroke[] StrokesOf(bool isLeftHand) =>
    [
        .. Strokes.Select(stroke => stroke with { Stops = [.. stroke.Stops.Where(stop => stop.IsLeftHand == isLeftHand)] })
            .Where(stroke => stroke.Stops.Length > 0),
    ];

    public List<Part> Backing()
    {
        var played = Strokes.SelectMany(stroke => stroke.Stops).Select(stop => stop.Pitch);
        return new Band(Tune, BandStyle.All[Arrangement.Band], played, Name.IsAccompaniment).Arrange(MelodyLevel);
    }
}
