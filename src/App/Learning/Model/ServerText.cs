using System.Globalization;

namespace Vesk.App.Learning;

/// <summary>Reads the values that the server sends as text; what can't be read counts as 0 or false.</summary>
public static class ServerText
{
    public static int Int(string? text) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0;

    public static float Float(string? text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number) ? number : 0;

    public static bool Flag(string? text) => bool.TryParse(text, out var flag) && flag;

    /// <summary>A file's hash as it stands in the names of cached files.</summary>
    public static string HashForm(string hash) => hash.Replace('.', '_');

    internal static void ToHashForm(params IEnumerable<Json_PianoFileDetails> files)
    {
        foreach (var file in files)
            file.hash = HashForm(file.hash);
    }

    /// <summary>
    /// The lessons of a course up to the first of an unknown kind, so that records and states cover the same orders.
    /// </summary>
    internal static IEnumerable<(LessonType Type, Json_lessonsWithUnlock Entry)> KnownLessons(Json_listOneWithUnlock course)
    {
        foreach (var entry in course.lessons)
        {
            var type = entry.lessonType switch
            {
                "video" => LessonType.Video,
                "practice" => LessonType.Practice,
                "game" => LessonType.Game,
                _ => LessonType.Null_Invalid,
            };
            if (type == LessonType.Null_Invalid)
            {
                AppLog.Error("type error!");
                yield break;
            }
            yield return (type, entry);
        }
    }
}
