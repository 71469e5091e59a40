namespace Vesk.Songs;

/// <summary>The sounds that need no note list: every piano key, and every chord of the chord trainer.</summary>
public static class InstrumentSounds
{
    const int LowestKey = 21;
    const int Keys = 88;
    const double Tempo = 60;
    const double Loudness = -20;
    const double StrumTicks = 14;

    static readonly string[] KeyNames = ["C", "Csharp", "D", "Dsharp", "E", "F", "Fsharp", "G", "Gsharp", "A", "Asharp", "B"];

    /// <summary>Each with the file below the media folder that the app loads it from.</summary>
    public static IEnumerable<(string File, SoundScore Score)> All(SongSources sources) =>
        Enumerable.Range(LowestKey, Keys).Select(PianoKey)
            .Concat(StringInstrument.All.SelectMany(instrument => Chords(sources.Chords(instrument))));

    public static Voice VoiceOf(StringInstrument? strings) =>
        strings == null ? Voice.Piano : strings.IsUkulele ? Voice.NylonGuitar : Voice.SteelGuitar;

    static (string, SoundScore) PianoKey(int key) =>
        ($"content/keyboard/audioclips/playpianopanel/pianokey{KeyNames[key % 12]}{key / 12 - 1}.mp3",
            Single(Voice.Piano, [new Hit(0, 1.5 * Ticks.Quarter, key, 84)], seconds: 1.8));

    static IEnumerable<(string, SoundScore)> Chords(ChordBook book) => new ChordTables(book).TrainerChords.Select(chord =>
        (new ChordTables(book).TrainerFile("audio", chord.Name) + ".mp3",
            Single(VoiceOf(book.Instrument), SoundReader.Strum(chord.Shape, 0, Ticks.Half, StrumTicks, 80), seconds: 2)));

    static SoundScore Single(Voice voice, IEnumerable<Hit> hits, double seconds) =>
        new([Part.Of(voice, hits) with { Reverb = 0.12f }], Tempo, Loudness, Seconds: seconds);
}
