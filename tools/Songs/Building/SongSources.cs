namespace Vesk.Songs;

/// <summary>Reads tunes and chord shapes from content/songs and arranges songs from them.</summary>
public sealed class SongSources(Workspace workspace)
{
    const string Folder = "content/songs";

    public Tune Tune(string name) => AbcReader.Read(TuneText(name), TuneFile(name));

    public Arrangement Arrangement(string tune) => Songs.Arrangement.Read(ArrangementText(tune), ArrangementFile(tune));

    public Wordings Wordings() => new(workspace.Read(Songs.Wordings.File));

    public ChordBook Chords(StringInstrument instrument) =>
        ChordBook.Read(instrument, workspace.Read(ChordFile(instrument)), ChordFile(instrument));

    public Song Arrange(SongName name)
    {
        var written = Tune(name.Tune);
        var tempo = (int)Math.Round((double)written.Tempo * name.Speed / SongName.FullSpeed);
        var tune = written.Transposed(name.Shift) with { Tempo = tempo };
        var arrangement = Arrangement(name.Tune);
        var strings = StringsOf(name);
        if (strings is { IsUkulele: true } && name.Style == StringPart.Melody)
            tune = tune.Above(strings.Open.Min());
        var strokes = strings != null ? new StringPart(tune, arrangement, Chords(strings), name.FullBarre).Arrange(name.Style)
            : name.Style == StringPart.Melody ? KeyFingering.Finger(tune)
            : throw new ContentException($"the keyboard has no arrangement \"{name.Style}\"");
        return new Song(name, tune, arrangement, strings, strokes);
    }

    string TuneText(string tune) => DrillTunes.Abc(tune) ?? workspace.Read(TuneFile(tune));

    string ArrangementText(string tune) =>
        DrillTunes.Abc(tune) != null ? Json.Text(new Arrangement(BandStyle.Trainer)) : workspace.Read(ArrangementFile(tune));

    static StringInstrument? StringsOf(SongName name) =>
        Array.Find(StringInstrument.All, strings => strings.Name == name.Instrument);

    static string TuneFile(string tune) => $"{Folder}/{tune}/tune.abc";

    static string ArrangementFile(string tune) => $"{Folder}/{tune}/arrangement.json";

    static string ChordFile(StringInstrument instrument) => $"{Folder}/{instrument.Name}-chords.tsv";
}
