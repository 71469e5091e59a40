/*
 * Cuts strings at fixed separators and keeps no state; where a name or payload lacks the part
 * asked for, the methods with a fallback constant return that instead of throwing.
 */
namespace Vesk.App.Notation;

/// <summary>Takes apart file links, clip names and exercise payloads for the scripts.</summary>
[Scriptable]
public static class MusicNameTools
{
    const string Missing = "miss";
    const string DefaultRhythmLook = "tavo";

    /// <summary>
    /// Without a slash LastIndexOf gives -1, so the cut starts at 0 and keeps the whole link.
    /// </summary>
    public static string GetFileName(string link) => link[(link.LastIndexOf('/') + 1)..];

    /// <summary>
    /// Cuts at the first dot: "a/song.v2.mp3" gives "song".
    /// </summary>
    public static string GetFileNameNoExtendName(string link) => GetFileName(link).Split('.')[0];

    public static string GetMusicIndex(string musicName) => musicName.Split('_').ElementAtOrDefault(1) ?? Missing;

    public static string GetMusicNoteType(string musicName) => musicName.Split('_').ElementAtOrDefault(2) ?? Missing;

    public static string GetRhythmGameType(string payload) => payload.Split('-')[0];

    public static string GetRhythmUIType(string payload) => payload.Split('-').ElementAtOrDefault(1) ?? DefaultRhythmLook;

    public static string ReplaceFileHash(string hashStr) => hashStr.Replace('.', '_');

    public static string[] GetSplitStrArray(string targetStr, char symbol) => targetStr.Split(symbol);
}
