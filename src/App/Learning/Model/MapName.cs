/*
 * Builds map names from the current instrument and grade, and sorts a given name into study,
 * practice or song book by the word it contains. The names are computed at each read, so they
 * follow a change of course at once. GetCurrentMapName yields the unknown name when no map is
 * loaded.
 */
namespace Vesk.App.Learning;

/// <summary>The names of the maps of the current instrument and grade.</summary>
[Scriptable]
public static class MapName
{
    public const string Null = "Null";
    public const string GuitarIntermediateStudyMap = "GuitarStudyMapIntermediateDegree";
    public const string UkuleleStudyMap = "UkuleleStudyMap";
    public const string UkuleleIntermediateStudyMap = "UkuleleStudyMapIntermediateDegree";
    public const string KeyboardStudyMap = "KeyboardStudyMapPrimaryDegree";

    /// <summary>
    /// The value lives in an object shared through the current stage. StudyMap builds its own name
    /// and doesn't follow a change made here.
    /// </summary>
    public static string GuitarStudyMap
    {
        get => Stage.Current.Shared<Renamed>().GuitarStudyMap;
        set => Stage.Current.Shared<Renamed>().GuitarStudyMap = value;
    }

    public static string StudyMap =>
        GlobalData.IsMusicality ? "MusicianStudyMap" : $"{GlobalData.CurrentInstrument}StudyMap{Degree}";

    public static string PracticeMap => $"{GlobalData.CurrentInstrument}PracticeMap{Degree}";

    /// <summary>
    /// Has no grade, so both grades of an instrument share one play map.
    /// </summary>
    public static string PlayMap => $"{GlobalData.CurrentInstrument}PlayMap";

    /// <summary>
    /// Guitar gives GuitarStudyMap for primary and GuitarStudyMapIntermediateDegree for
    /// intermediate; only the keyboard names its primary grade, as in
    /// KeyboardStudyMapPrimaryDegree.
    /// </summary>
    static string Degree =>
        GlobalData.IsIntermediate ? "IntermediateDegree" : GlobalData.IsPrimary && GlobalData.IsKeyboard ? "PrimaryDegree" : "";

    public static bool IsStudyMap(string name) => name.Contains("StudyMap");

    public static bool IsPracticeMap(string name) => name.Contains("PracticeMap");

    public static bool IsSongBookMap(string name) => name.Contains("SongBookMap");

    /// <summary>The kind of the current map, as the analytics name it.</summary>
    public static string GetCurrentMapName() => (PlaygroundManager.Instance?.GetMapData()?.mapName ?? "") switch
    {
        var name when IsStudyMap(name) => "study",
        var name when IsPracticeMap(name) => "practice",
        var name when IsSongBookMap(name) => "songbookmap",
        _ => "unknown mapName",
    };

    sealed class Renamed
    {
        public string GuitarStudyMap = "GuitarStudyMap";
    }
}
