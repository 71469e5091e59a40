using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Compares the courses and levels of each grade with the stations and signs of the map that shows them.</summary>
sealed class StationCheck(Workshop shop)
{
    public void Run(Worlds worlds)
    {
        // Musicality has no drawn map: its script makes a station for each course.
        foreach (var grade in worlds.Grades.Where(grade => grade.Instrument != World.Musicality))
            shop.Problems.Try(() => Compare(grade));
    }

    void Compare(Grade grade)
    {
        var place = grade.StudyMap.Place;
        var name = $"{(grade.Degree == Grade.Intermediate ? "InterMediate" : "")}{grade.Instrument}StudyMap";
        var archive = $"{grade.Instrument}/studymap/{grade.Degree}studymap".ToLowerInvariant();
        var template = shop.Sources.Find($"{archive}/{name}", AssetKind.Template, place)!;
        var map = new Expander(shop.Sources, shop.Load).Expand(template.File);
        Require(grade.StudyMap.Courses.Count, "courses", "_Pivots", "stations");
        Require(grade.Levels.Count, "levels", "_LevelBtns", "signs");

        void Require(int wanted, string what, string container, string pieces)
        {
            var group = map.Children.Find(child => child["name"]?.Value == container);
            var drawn = group?.Children.Count(child => !child.IsComponent) ?? 0;
            if (drawn != wanted)
                shop.Problems.Add(new ContentException(place, $"the grade has {wanted} {what}, but {name} has {drawn} {pieces}"));
        }
    }
}
