namespace Vesk.App.Notation;

/// <summary>A chord symbol with its diagram.</summary>
public sealed class Harmony_Node
{
    static readonly string[] NumberWords =
        ["first", "second", "third", "fourth", "fifth", "sixth", "seventh", "eighth", "ninth", "tenth", "11th"];

    public int id;

    /// <summary>The <see cref="Note_Node.noteId"/> of the entry that follows the symbol.</summary>
    public int firstNoteId;
    public string root_step = "";
    public string root_alter = "";
    public readonly string?[] kindArray = new string?[2];
    public string? bass_step;
    public string? bass_alter;
    public readonly List<Degree> degrees = [];
    public int frame_strings;
    public int frame_frets;
    public int first_frets;

    /// <summary>Fret + 1 for each string from the highest; 0 where the string is not played.</summary>
    public readonly int[] frame_notes = new int[6];
    string _stringFret = "";

    public int MeasureId { get; internal set; }

    /// <summary>Onset in beats from the start of the measure.</summary>
    public float Offset { get; internal set; }

    /// <summary>The name put together from the symbol's pieces, before the chord tables have their say.</summary>
    public string BuiltName => root_step + root_alter + GetKind() + GetDegree0() + GetDegree1() + GetBass();

    /// <summary>The name to show: the built one, unless the instrument's table replaces it or says to go by the shape.</summary>
    public string GetName()
    {
        var name = BuiltName;
        var key = GetChordStringFret();
        if (Stage.Current.Live<ResourceManager>() is not { } tables || !(GlobalData.IsGuitar || GlobalData.IsUkulele))
            return name;
        var (replacements, shapes) = GlobalData.IsGuitar
            ? (tables.chordNameReplace_Guitar, tables.stringFret_ChordName_Guitar)
            : (tables.chordNameReplace_Ukulele, tables.stringFret_ChordName_Ukulele);
        var replacement = replacements.GetValueOrDefault(name, name);
        if (replacement != "string")
            return replacement;
        if (!shapes.ContainsKey(key))
            AppLog.Info($"MusicXML----------缺少弦品对：{key}");
        return shapes.GetValueOrDefault(key, name);
    }

    /// <summary>The key for the current instrument; empty for one without strings.</summary>
    public string GetChordStringFret() => GetChordStringFret(GlobalData.IsGuitar ? 6 : GlobalData.IsUkulele ? 4 : 0);

    /// <summary>The diagram as the key of the chord tables, such as "1_0,2_1,3_0,4_2,5_3,6_-1".</summary>
    public string GetChordStringFret(int strings)
    {
        if (_stringFret == "")
            _stringFret = string.Join(',', frame_notes.Take(strings).Select((value, index) => $"{index + 1}_{value - 1}"));
        return _stringFret;
    }

    internal void SetHarmonyKind(string kind, bool useSymbols)
    {
        var words = kind switch
        {
            "half-diminished" => ["half_diminished"],
            "augmented-seventh" when useSymbols => ["augmented_symbol"],
            _ => kind.Split('-'),
        };
        kindArray[0] = words[0];
        kindArray[1] = words.ElementAtOrDefault(1);
    }

    string GetKind() => GetKindType() + GetKindNumber();

    string GetKindType() => kindArray[0] switch
    {
        "minor" => "m",
        "major" when kindArray[1] != null => "maj",
        "power" => "5",
        "dominant" => "7",
        "suspended" => "sus",
        "diminished" => "dim",
        "half_diminished" => "m7-5",
        "augmented" => "aug",
        "augmented_symbol" => "+7",
        _ => "",
    };

    string GetKindNumber() => Array.IndexOf(NumberWords, kindArray[1]) is >= 0 and var index ? $"{index + 1}" : "";

    string GetDegree0() => degrees is [{ degree_alter: "-1", degree_type: not "alter" } first, ..]
        ? $"(-{first.degree_value})"
        : DegreeText(0);

    string GetDegree1() => DegreeText(1);

    string DegreeText(int index) => degrees.ElementAtOrDefault(index) switch
    {
        { degree_alter: "-1" } degree => $"(b{degree.degree_value})",
        { degree_alter: "+1" } degree => "#" + degree.degree_value,
        { degree_alter: "0", degree_type: "add" } degree => "add" + degree.degree_value,
        _ => "",
    };

    string GetBass() => bass_step != null && bass_alter != null ? "/" + bass_alter + bass_step : "";
}
