namespace Vesk.App.Practice;

public sealed partial class ChordController
{
    /// <summary>
    /// For each string from the highest, the finger that the chord library gives a shape: the index finger is 0, and -1 is none.
    /// Null for an instrument without strings.
    /// </summary>
    public static int[]? GetChordStringHand(string key)
    {
        if (!GlobalData.IsGuitar && !GlobalData.IsUkulele)
            return null;
        int[] fingers = [.. Enumerable.Repeat(-1, GlobalData.IsGuitar ? 6 : 4)];
        var tables = Stage.Current.Live<ResourceManager>();
        var library = GlobalData.IsGuitar ? tables?.fingerKinds_Guitar : tables?.fingerKinds_Ukulele;
        if (library?.GetValueOrDefault(key) is not { } pairs)
        {
            ReportMissingShape(key);
            return fingers;
        }
        foreach (var pair in pairs.Split(','))
        {
            if (pair.Split('-') is [var left, var right] && int.TryParse(left, out var _string)
                && int.TryParse(right, out var finger) && _string >= 1 && _string <= fingers.Length)
            {
                fingers[_string - 1] = finger - 1;
            }
        }
        return fingers;
    }

    /// <summary>
    /// The usual fingers of a ukulele chord by its name, from the highest string; the index finger is 1, none 0.
    /// </summary>
    public static int[] GetChordStringHandUKLL(string? name) => name switch
    {
        "A" => [0, 0, 1, 2],
        "Am" => [0, 0, 0, 2],
        "bB" => [1, 1, 2, 3],
        "Bm" => [1, 1, 1, 3],
        "C" => [3, 0, 0, 0],
        "Csus4" => [3, 1, 0, 0],
        "D" => [0, 3, 2, 1],
        "D7" => [3, 2, 1, 0],
        "Dm" => [0, 1, 3, 2],
        "E" => [1, 4, 3, 2],
        "Em" => [1, 2, 3, 0],
        "F" => [0, 1, 0, 2],
        "Fm" => [4, 2, 0, 1],
        "G" => [2, 3, 1, 0],
        "G7" => [3, 1, 2, 0],
        "Gm" => [1, 3, 2, 0],
        _ => [0, 0, 0, 0],
    };

    static void ReportMissingShape(string key)
    {
        Logger.Log("chordName", $"The chord library has no shape {key}");
        if (!GlobalData.IsUkulele || !GlobalData.hasTestNoteColor
            || Stage.Current.Live<TablatureViewController>()?.chordControllerLackChordstr.Add(key) != true)
        {
            return;
        }
        var message = $"这是一个报错弹窗，提醒编曲师大大和弦库中缺少和弦哦，缺少和弦的弦品对为：{key}\n补充完毕后，通知产品经理。";
        MessageBox.Instance.Show(true).Set(message, "好的", MessageBoxPanel.Style.Blue);
    }
}
