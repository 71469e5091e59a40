/*
 * Compares each world, and each instrument on sale, with tables of fixed names and positions.
 * CheckWorld hands every world to CheckAgreements, which looks up its row, checks it and passes
 * its game types on to CheckGames. CheckShop hands the shop's instruments to CheckModel. Breaches
 * land in the problem list that the whole class shares.
 */
namespace Vesk.Server;

// What the app knows by heart: names, places and ids that stand in its code.
public sealed partial class WorldCheck
{
    /// <summary>
    /// The row is fetched by indexer, so a world whose instrument has no row here throws instead of
    /// yielding a problem.
    /// </summary>
    static readonly Dictionary<string, Agreement> Agreements = new()
    {
        [World.Guitar] = new(
            "TestStudyPlan01",
            [
                "GuitarStudyMap",
                "GuitarPracticeMap",
                "GuitarStudyMapIntermediateDegree",
                "GuitarPracticeMapIntermediateDegree",
                "GuitarPlayMap",
            ],
            [GameLesson.MiniGame, GameLesson.ChordTrainer],
            ["GuitarTunerVideo01", "GuitarTunerVideo02", "GuitarPrimary", "GuitarIntermediate"],
            [(0, 1), (1, 2), (3, 1), (13, 2), (13, 5), (14, 6), (14, 14), (16, 5)]),
        [World.Ukulele] = new(
            "UkuleleStudyPlan01",
            [
                "UkuleleStudyMap",
                "UkulelePracticeMap",
                "UkuleleStudyMapIntermediateDegree",
                "UkulelePracticeMapIntermediateDegree",
                "UkulelePlayMap",
            ],
            [GameLesson.MiniGame, GameLesson.ChordTrainer],
            ["UkuleleTunerVideo01", "UkuleleTunerVideo02", "UkulelePrimary"],
            [(0, 1), (2, 1), (3, 3), (3, 5), (5, 2), (6, 2), (7, 2)]),
        [World.Keyboard] = new(
            "KeyboardStudyMapPrimaryDegree",
            ["KeyboardStudyMapPrimaryDegree", "KeyboardPracticeMapPrimaryDegree", "KeyboardPlayMap"],
            [GameLesson.PitchTrainer, GameLesson.RhythmTrainer],
            [],
            []),
        [World.Musicality] = new("", ["MusicianStudyMap"], [], [], []),
    };

    /// <summary>The instruments of which the app has pictures: by brand and model joined, keyboards by brand.</summary>
    static readonly Dictionary<string, string[]> Models = new()
    {
        [World.Guitar] = ["kamad1c", "halmorafg800"],
        [World.Ukulele] = ["tomtuc200", "tomtuc680m"],
        [World.Keyboard] = ["ark", "halmora"],
    };

    void CheckAgreements(World world)
    {
        var agreed = Agreements[world.Instrument];
        Require(world.Plan == agreed.Plan, world.Place, $"the plan is named \"{agreed.Plan}\"");
        // Order counts: World.Maps gives each grade's study map and practice map, then the play
        // map, and leaves out absent ones. A missing, extra or swapped map therefore breaks the
        // match.
        Require(
            world.Maps.Select(map => map.Name).SequenceEqual(agreed.Maps),
            world.Place,
            $"the maps are {string.Join(", ", agreed.Maps)}");
        // Works one way only: a mode that the row doesn't name is allowed.
        foreach (var mode in agreed.VideoModes.Except(world.VideoModes.Keys))
            problems.Add(world.Place.Problem($"\"videoModes\" lacks \"{mode}\""));

        CheckGames(world, agreed.GameTypes);
        var map = world.Grades[0].StudyMap;
        // Both numbers count from 0, so (0, 1) is the second lesson of the first course.
        foreach (var (courseOrder, lessonOrder) in agreed.GuidedSongs)
        {
            var course = map.Courses.ElementAtOrDefault(courseOrder);
            var lesson = course?.Lessons.ElementAtOrDefault(lessonOrder);
            // Past the end of a list the lookups give null, which is no SongLesson and so fails
            // below. The problem then points to the nearest thing that does exist.
            var place = lesson?.Place ?? course?.Place ?? map.Place;
            Require(lesson is SongLesson, place, $"the guides need a song as lesson {lessonOrder} of course {courseOrder}");
        }
    }

    void CheckGames(World world, string[] gameTypes)
    {
        var games = world.Lessons.OfType<GameLesson>().ToList();
        // This loop finds agreed types without a game, the next one games of other types. An empty
        // row thus forbids games altogether.
        foreach (var type in gameTypes.Except(games.Select(game => game.GameType)))
            problems.Add(world.Place.Problem($"no lesson is a game of the type \"{type}\""));

        foreach (var game in games)
            Require(gameTypes.Contains(game.GameType), game.Place, "this instrument has no such game");
    }

    void CheckModel(InstrumentProduct each)
    {
        var known = Models.GetValueOrDefault(each.Instrument, []);
        // Brand and model are joined without a separator and compared by exact case. A keyboard of
        // the brand "ark" passes whatever its model is.
        Require(
            known.Contains(each.Instrument == World.Keyboard ? each.Brand : each.Brand + each.Model),
            each.Product.Place,
            $"the app knows only {string.Join(" and ", known)}");
    }

    /// <param name="GuidedSongs">The places on the primary study map where guides and campaigns expect a song.</param>
    sealed record Agreement(
        string Plan, string[] Maps, string[] GameTypes, string[] VideoModes, (int, int)[] GuidedSongs);
}
