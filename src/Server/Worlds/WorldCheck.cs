/*
 * Tests loaded worlds, rewards and shop against a set of rules and returns the breaches as a list
 * instead of throwing. The overloads of Run build on each other: one loads the folder, the next
 * adds a search for missing tune files, and the last creates a WorldCheck and walks through the
 * worlds. Its checks report through Require and RequireDistinct into one list and carry on after a
 * breach, so no check may take for granted that an earlier one held. Grades[0] and Levels[0] are
 * read without a guard: a world must arrive with a grade, and a grade with a level.
 */
namespace Vesk.Server;

/// <summary>The rules that the app silently relies on. A breach fails the content build; the server only logs it.</summary>
public sealed partial class WorldCheck
{
    /// <summary>
    /// Belongs to a single run: Run creates a new instance each time, so problems don't pile up
    /// from one run to the next.
    /// </summary>
    readonly List<Problem> problems = [];

    WorldCheck()
    {
    }

    /// <summary>Checks the worlds below a content folder, and that each of their songs has its tune there.</summary>
    public static IReadOnlyList<Problem> Run(string contentFolder) =>
        Run(Worlds.Load(Path.Combine(contentFolder, "worlds")), contentFolder);

    public static IReadOnlyList<Problem> Run(Worlds worlds, string contentFolder)
    {
        // A song without a tune name is exempt. The query runs only when the result below is
        // built.
        var withoutTune = worlds.All.SelectMany(world => world.Lessons).OfType<SongLesson>().Select(lesson => lesson.Song)
            .Where(song => song.Tune != "" && !File.Exists(Path.Combine(contentFolder, "songs", song.Tune, "tune.abc")));
        // World.Lessons repeats a song for every place where it stands, so Distinct is there to
        // drop equal problems.
        return
        [
            .. Run(worlds),
            .. withoutTune.Select(song => song.Place.Problem($"songs/{song.Tune}/tune.abc is missing")).Distinct(),
        ];
    }

    /// <summary>
    /// Rewards and shop belong to all worlds together and are checked once, after the loop; inside
    /// it their breaches would be repeated for each world. Problems met while reading come first in
    /// the result.
    /// </summary>
    public static IReadOnlyList<Problem> Run(Worlds worlds)
    {
        var check = new WorldCheck();
        foreach (var world in worlds.All)
        {
            check.CheckWorld(world);
            check.CheckAlbums(world.PlayMap?.Courses ?? [], worlds);
            check.CheckOffers(world, worlds.Rewards.Shop);
        }

        check.CheckRewards(worlds.Rewards);
        check.CheckShop(worlds.Rewards.Shop, worlds.Rewards.Place);
        return [.. worlds.ReadingProblems, .. check.problems];
    }

    /// <summary>
    /// Only records the breach; the caller goes on. The condition is worked out before the call, so
    /// it must itself cope with missing data.
    /// </summary>
    void Require(bool holds, Place place, string rule)
    {
        if (!holds)
            problems.Add(place.Problem(rule));
    }

    /// <summary>
    /// The first item with a key passes and each later one is reported at its own place: three
    /// items with one key give two problems.
    /// </summary>
    void RequireDistinct<T>(IEnumerable<T> items, Func<T, string> key, Func<T, Place> place, string rule) =>
        problems.AddRange(items.GroupBy(key).SelectMany(same => same.Skip(1)).Select(item => place(item).Problem(rule)));

    void CheckWorld(World world)
    {
        CheckAgreements(world);
        foreach (var map in world.Maps)
            CheckMap(map);

        foreach (var grade in world.Grades)
            CheckLevels(grade);

        // Musicality leaves here, so the rules on study lessons, plans, guides, play map and song
        // book don't apply to it.
        if (world.Instrument == World.Musicality)
        {
            CheckMusicality(world.Grades[0]);
            return;
        }

        foreach (var grade in world.Grades)
        {
            CheckStudyLessons(world, grade.StudyMap);
            CheckPlan(grade);
        }

        var hasGuides = world.Lessons.Any(lesson => lesson is SongLesson { Guides.Count: > 0 });
        Require(hasGuides, world.Place, "no song has a guide");
        CheckPlayMap(world.PlayMap);
        CheckSongBook(world);
    }

    void CheckMap(Map map)
    {
        RequireDistinct(
            map.Courses, course => course.Name.Simplified, course => course.Place, "two courses of a map have this name");
        foreach (var course in map.Courses)
            Require(course.Lessons.Count > 0, course.Place, "a course needs a lesson");

        // Practice and play maps may hold a lesson more than once; only a map with "StudyMap" in
        // its name may not.
        if (map.IsStudyMap)
            RequireDistinct(map.Lessons, lesson => lesson.Id, lesson => lesson.Place, "this lesson stands twice on its map");
    }

    void CheckLevels(Grade grade)
    {
        Require(grade.Levels.Count >= 4, grade.StudyMap.Place, "a grade needs at least four levels");
        Require(grade.Levels[0].FirstCourse == 0, grade.Levels[0].Place, "the first level begins with course 0");
        // Zip pairs each level with the next: first courses 0, 3, 7 give (0, 3) and (3, 7).
        // Grade.LevelOf needs this rising order, as it takes the last level that begins at or
        // before a course. Course 8 would get the wrong level from 0, 7, 3.
        foreach (var (before, level) in grade.Levels.Zip(grade.Levels.Skip(1)))
        {
            var hasCourses = level.FirstCourse > before.FirstCourse && level.FirstCourse < grade.StudyMap.Courses.Count;
            Require(hasCourses, level.Place, "a level begins with a course of the map, later than the level before");
        }
    }

    void CheckMusicality(Grade grade)
    {
        var map = grade.StudyMap;
        // CheckLevels wants first courses that start at 0, rise and stay below the number of
        // courses. With equal counts only one solution is left: level n begins with course n, as
        // in 0, 1, 2, 3, 4 for five courses.
        Require(grade.Levels.Count == map.Courses.Count, map.Place, "each musicality course is a level");
        Require(
            map.Courses is [.., { Id: Worlds.LastMusicalityCourseId }],
            map.Place,
            $"the last course has the id {Worlds.LastMusicalityCourseId}");
    }

    void CheckStudyLessons(World world, Map map)
    {
        var opensRight = map.Courses is [{ Lessons: [VideoLesson, SongLesson, ..] }, ..];
        Require(
            opensRight,
            map.Courses is [var first, ..] ? first.Place : map.Place,
            "the first course opens with a video and a song");
        // An empty course passes here because CheckMap has already reported it.
        foreach (var course in map.Courses)
            Require(course.Lessons is [] or [.., SongLesson], course.Place, "a study course ends with a song");

        // Compares the keys of the songs, whereas CheckMap compares lesson ids, so two lessons
        // with different ids can still clash here.
        RequireDistinct(
            map.Lessons.OfType<SongLesson>(),
            song => song.Song.Key,
            song => song.Place,
            "another lesson of this map has this name and its scores; \"slow\" and \"lessSlow\" say what differs");
        foreach (var song in map.Lessons.OfType<SongLesson>())
        {
            Require(song.Guides.Count <= 3, song.Place, "a song has room for three guides");
            Require(song.Guides.All(guide => guide.From < guide.To), song.Place, "a guide ends after it begins");
        }

        foreach (var game in map.Lessons.OfType<GameLesson>())
        {
            // A game with a variant may list nothing; without one it needs at least one chord or
            // item.
            Require(
                game.Variant != "" || game.Chords.Count + game.Items.Count > 0, game.Place, "a trainer needs something to train");
            Require(game.Chords.All(world.TrainerTips.ContainsKey), game.Place, "each chord needs its entry in \"trainerTips\"");
        }
    }

    void CheckPlan(Grade grade)
    {
        // PlanDays counts only days above 0. Though Grade.Days can do without a plan, each grade
        // that gets here must have one.
        Require(grade.PlanDays.Count >= 14, grade.StudyMap.Place, "a plan needs 14 days");
        var day = 0;
        foreach (var course in grade.StudyMap.Courses)
        {
            foreach (var (position, lesson) in course.Lessons.Index())
            {
                // A day may continue only within its course, so a course's first lesson has to
                // start a new day. Days 1, 1, 2 in one course and 3 in the next pass; if the next
                // began with 2, it would be reported.
                var goesOn = position > 0 && lesson.Day == day;
                Require(
                    goesOn || lesson.Day == day + 1,
                    lesson.Place,
                    $"day {day + 1} is expected: days have no gaps and stay inside a course");
                // Taking over the day even after a breach keeps one gap from spoiling the rest: of
                // 1, 2, 4, 5 only the 4 is reported.
                day = lesson.Day;
            }
        }

        foreach (var last in grade.PlanDays.Select(each => each.Lessons[^1]))
            Require(last is SongLesson, last.Place, "a plan day ends with a song");
    }

    void CheckPlayMap(Map? map)
    {
        // A missing play map shows up in CheckAgreements, where the list of maps comes out too
        // short.
        if (map is null)
            return;

        foreach (var category in WorldReader.PlayCategories.Except(map.Courses.SelectMany(course => course.Categories)))
            problems.Add(map.Place.Problem($"no course has the category \"{category}\""));

        foreach (var badge in WorldReader.Badges.Except(map.Courses.Select(course => course.Badge.Name)))
            problems.Add(map.Place.Problem($"no course has the badge \"{badge}\""));
    }

    void CheckAlbums(IEnumerable<Course> albums, Worlds worlds)
    {
        foreach (var album in albums)
        {
            var songs = album.Lessons.OfType<SongLesson>().ToList();
            // False sorts before true, so primary songs come first, then lower weights. The sort
            // is stable: songs of equal standing may stand in any order, and only a harder song
            // before an easier one breaks the match.
            var sorted = songs.OrderBy(song => worlds.StandingOf(song).Grade.Degree == Grade.Intermediate)
                .ThenBy(song => worlds.StandingOf(song).Level.Weight);
            Require(songs.SequenceEqual(sorted), album.Place, "the songs of an album go from easy to hard");
        }
    }

    void CheckSongBook(World world)
    {
        var book = world.SongBook;
        // World.Songs also takes in the play map and the song book. Whatever stands only there has
        // to be listed under a level, or it would have no place in these ids.
        var placed = world.Grades.SelectMany(grade => (grade.PracticeMap?.Lessons ?? [])
            .Concat(grade.Levels.SelectMany(level => level.PlaySongs))).Select(song => song.Id).ToHashSet();
        foreach (var song in world.Songs.Where(song => !placed.Contains(song.Id)))
            problems.Add(song.Place.Problem("a song that no practice course has stands among the \"playSongs\" of a level"));

        // A studied song that can also be played outside the study maps is left out by its key, or
        // it would clash with its own name. What remains is compared by name with all the others.
        var studied = world.Grades.SelectMany(grade => grade.StudyMap.Lessons).OfType<SongLesson>();
        RequireDistinct(
            world.Songs.Concat(studied.ExceptBy(world.Songs.Select(song => song.Song.Key), song => song.Song.Key)),
            song => song.Name.Simplified,
            song => song.Place,
            "another song has this name; the \"remarks\" of the library say what differs");
        Require(book.Themes.Count >= 4, world.Place, "the song book needs four themes");
        Require(book.Themes.Any(theme => theme.Songs.Count >= 25), world.Place, "one theme needs 25 songs");
        Require(
            book.Themes.All(theme => theme.Songs.Count >= 2),
            world.Place,
            "each theme needs two songs for the playlist of a day");
        Require(book.HotTags.Any(tag => tag.Songs.Count == 1), world.Place, "one hot tag needs a single song");
        Require(book.HotTags.Any(tag => tag.Songs.Count > 1), world.Place, "one hot tag needs several songs");
        Require(book.Tutorials.Count >= 7, world.Place, "the song book needs seven tutorials");
        Require(book.Shows.Count >= 5, world.Place, "the song book needs five shows");
        foreach (var tutorial in book.Tutorials)
        {
            Require(
                book.Themes.Any(theme => theme.Songs.Any(song => song.Id == tutorial.Id)),
                tutorial.Place,
                "a tutorial needs a theme");
        }
    }

    void CheckOffers(World world, Shop shop)
    {
        var offers = shop.TuitionOffers.Where(offer => offer.Instrument == world.Instrument).ToList();
        foreach (var grade in world.Grades.Where(grade => grade.PlanDays.Count > 0))
        {
            // Only an offer for exactly this one degree counts. Without one, days is null and the
            // comparison is false, so a missing offer and one that asks for 21 days of a 20-day
            // plan give the same problem.
            var days = offers.Find(offer => offer.Degrees is [var only] && only == grade.Degree)?.ShareDays;
            Require(
                days <= grade.PlanDays.Count,
                grade.StudyMap.Place,
                "a grade needs a tuition offer that asks for no more days than its plan has");
        }

        Require(offers.Count > 0, world.Place, "an instrument needs a tuition offer");
        Require(shop.Promotions.Any(each => each.Instrument == world.Instrument), world.Place, "an instrument needs a promotion");
    }

    void CheckRewards(Rewards rewards)
    {
        Require(rewards.Week.Count == 7, rewards.Place, "the week needs seven rewards");
        Require(rewards.Quests.All(quest => quest.Target >= 1), rewards.Place, "a quest's target is at least 1");
        RequireDistinct(rewards.Quests, quest => quest.Key, _ => rewards.Place, "two quests have the same key");
        foreach (var category in QuestTemplate.Categories)
        {
            Require(
                rewards.Quests.Count(quest => quest.Category == category) >= 2,
                rewards.Place,
                $"\"{category}\" needs two quests");
        }

        foreach (var category in Mail.Categories)
            Require(rewards.Mails.Any(mail => mail.Category == category), rewards.Place, $"\"{category}\" needs a mail");

        Require(rewards.Mails.Any(mail => mail.Reward is not null), rewards.Place, "one mail needs a reward");
        Require(rewards.Mails.Any(mail => mail.Picture is null), rewards.Place, "one mail comes without a picture");
    }

    void CheckShop(Shop shop, Place place)
    {
        // Products joins courses, instruments, coin packs and cards, and a product's id is made
        // from its key alone, so keys must differ across all four. Gift ids have a prefix of their
        // own.
        RequireDistinct(shop.Products, product => product.Key, product => product.Place, "two products have this key");
        RequireDistinct(shop.Gifts, gift => gift.Id, gift => gift.Place, "two gifts have this key");
        Require(shop.Cards.Count == 2, place, "the monthly card has two tiers");
        Require(shop.Gifts.Count >= 7, place, "the exchange needs seven gifts");
        foreach (var gift in shop.Gifts)
            Require(gift.Biscuits > 0, gift.Place, "a gift costs at least one biscuit");

        foreach (var each in shop.Instruments)
            CheckModel(each);
    }
}
