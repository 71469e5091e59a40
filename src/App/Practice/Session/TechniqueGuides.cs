using Vesk.App.Guidance;
using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>The songs of the study maps that bring a new technique, each explained once before the song starts.</summary>
public static class TechniqueGuides
{
    static (int Guide, int Course, int Lesson)[] Guitar =>
        [(2, 3, 1), (3, 13, 2), (4, 13, 5), (5, 14, 6), AppConst.IsTraditional ? (6, 14, 14) : (6, 16, 5)];

    static (int Guide, int Course, int Lesson)[] Ukulele =>
        [(2, 2, 1), (3, 3, 3), (4, 5, 2), (5, 7, 2), (6, 6, 2), .. UkuleleExtra];

    static (int, int, int)[] UkuleleExtra => AppConst.IsTraditional ? [(7, 3, 5)] : [];

    /// <summary>The number of the guide that the current lesson still owes the learner, if any.</summary>
    public static int? Due(PlaygroundManager playground)
    {
        var (map, key, guides) = GlobalData.IsGuitar
            ? (MapName.GuitarStudyMap, "practice", Guitar)
            : (MapName.UkuleleStudyMap, "upractice", Ukulele);
        foreach (var (guide, course, lesson) in guides)
        {
            if (playground.IsMatch(map, course, lesson) && GuideManager.IsPending($"{key}{guide}"))
                return guide;
        }
        return null;
    }
}
