/*
 * Fills three maps for one instrument. Load asks the server for the current version, then takes
 * the finger and name tables from the files named after it, or downloads the rules, splits them
 * into those two tables and stores them. Replacements and shipped names come from the app's own
 * data instead. All rows pass through Fill, which never overwrites a key.
 */
namespace Vesk.App.Framework;

/// <summary>
/// The chord shapes of one instrument: fetched once for each version that the server reports, then read from two files.
/// </summary>
sealed class ChordLibrary(Instrument instrument)
{
    const string FretKey = "stringFret";
    const string FingerKey = "stringFinger";
    const string NameKey = "chordName";

    public Dictionary<string, string> Fingers { get; } = [];
    public Dictionary<string, string> Names { get; } = [];
    public Dictionary<string, string> Replacements { get; } = [];

    string Initial => instrument == Instrument.Guitar ? "G" : "U";

    public void Load(Action? then) =>
        new Http_getHashByInstrumentName { instrumentName = Module.Of(instrument) }.Send(version =>
        {
            // GetFileName drops any folders in the hash, so the files stay directly in the data
            // folder. For the guitar, hash "a1" gives "a1GChordStringFret_Finger.json"; a new hash
            // gives new names, and so a download.
            var files = Path.Combine(UConfig.DataFolder, $"{Path.GetFileName(version.hash)}{Initial}ChordStringFret");
            var fingerFile = $"{files}_Finger.json";
            var nameFile = $"{files}_Name.json";
            // Both files must hold arrays; if either doesn't, both are downloaded again.
            if (ReadCache(fingerFile) is { IsArray: true } fingers && ReadCache(nameFile) is { IsArray: true } names)
            {
                Take(fingers, names);
                then?.Invoke();
            }
            else
            {
                Download(fingerFile, nameFile, then);
            }
        });

    public void LoadReplacements() =>
        Fill(Replacements, GlobalData.ReadData($"{Initial}ChordNameReplace"), "ChordName", "ChordNameReplace");

    /// <summary>
    /// Names loaded earlier keep their place: shipped ones stay if they come before the server's,
    /// and only fill gaps if they come after.
    /// </summary>
    public void LoadShippedNames() => Fill(Names, GlobalData.ReadData($"{Initial}ChordName_StringFret"), FretKey, NameKey);

    void Download(string fingerFile, string nameFile, Action? then) =>
        new Http_chord { instrumentName = Module.Of(instrument) }.Send(reply =>
        {
            // The ukulele's list ends with a filler.
            var rules =
                reply.rules.SkipLast(instrument == Instrument.Ukulele ? 1 : 0).DistinctBy(rule => rule.chordFretPair).ToList();
            var fingers = Table(rules, FingerKey, rule => rule.chordFingerPair);
            var names = Table(rules, NameKey, rule => rule.chordName);
            // The maps are filled from memory before the files are written, so this run doesn't
            // depend on the cache.
            Take(fingers, names);
            WriteCache(fingerFile, fingers);
            WriteCache(nameFile, names);
            then?.Invoke();
        });

    void Take(JsonTree fingers, JsonTree names)
    {
        Fill(Fingers, fingers, FretKey, FingerKey);
        Fill(Names, names, FretKey, NameKey);
    }

    /// <summary>
    /// Writes the same row shape that Take reads, so a downloaded table and a cached one are
    /// handled alike.
    /// </summary>
    static JsonTree Table(List<Json_rule> rules, string key, Func<Json_rule, string> value) =>
        JsonTree.NewArray(rules.Select(rule => new JsonTree { [FretKey] = rule.chordFretPair, [key] = value(rule) }));

    static void Fill(Dictionary<string, string> map, JsonTree rows, string key, string value)
    {
        // The first row for a key wins, and a repeated load adds only keys that are new.
        foreach (var row in rows)
            map.TryAdd(row[key].Text, row[value].Text);
    }

    static JsonTree ReadCache(string path) => JsonTree.Parse(AtomicFile.TryRead(path));

    static void WriteCache(string path, JsonTree table) => AtomicFile.TryWrite(path, table.ToString());
}
