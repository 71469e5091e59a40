namespace Vesk.App.Learning;

/// <summary>A song of a map as the search lists it.</summary>
/// <param name="matchLevel">How well it matches the words searched for; -1 before a search.</param>
public sealed record MusicInfo(int musicCourseOrder, Json_lessonsWithUnlock musicInfo, float matchLevel = -1);
