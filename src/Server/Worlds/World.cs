namespace Vesk.Server;

/// <summary>All that there is to learn on one instrument.</summary>
/// <param name="Plan">The name by which the app asks for the study plan; empty without one.</param>
/// <param name="Tips">What is shown while a song loads, joined by "^".</param>
/// <param name="TrainerTips">A hint for each chord or key that a trainer asks for.</param>
/// <param name="VideoModes">The videos of the tuner and the tours, by the mode that the app names.</param>
public sealed record World(
    string Instrument,
    string Plan,
    IReadOnlyList<Grade> Grades,
    Map? PlayMap,
    SongBook SongBook,
    Phrase Tips,
    IReadOnlyDictionary<string, Phrase> TrainerTips,
    IReadOnlyDictionary<string, Video> VideoModes,
    Place Place)
{
    public const string Guitar = "Guitar";
    public const string Ukulele = "Ukulele";
    public const string Keyboard = "Keyboard";
    public const string Musicality = "Musicality";

    public IEnumerable<Map> Maps =>
        Grades.SelectMany(grade => new[] { grade.StudyMap, grade.PracticeMap }).Append(PlayMap).OfType<Map>();

    /// <summary>The lessons of the maps, then the songs of the song book; a song comes as often as it stands there.</summary>
    public IEnumerable<Lesson> Lessons => Maps.SelectMany(map => map.Lessons).Concat(SongBook.Songs);

    /// <summary>Each song that can be played outside the study maps, once.</summary>
    public IReadOnlyList<SongLesson> Songs { get; } =
    [
        .. Grades.Select(grade => grade.PracticeMap).Append(PlayMap).OfType<Map>()
            .SelectMany(map => map.Lessons).OfType<SongLesson>().Concat(SongBook.Songs).DistinctBy(song => song.Id),
    ];

    public Grade GradeOrPrimary(string? degree) =>
        Grades.FirstOrDefault(grade => grade.Degree.Equals(degree, StringComparison.OrdinalIgnoreCase)) ?? Grades[0];
}

/// <summary>
/// The primary or intermediate half of a world: a study map with its levels and plan, and the practice map beside it.
/// </summary>
public sealed record Grade(string Instrument, string Degree, Map StudyMap, Map? PracticeMap, IReadOnlyList<Level> Levels)
{
    public const string Primary = "Primary";
    public const string Intermediate = "Intermediate";

    /// <summary>How long the course takes. Without a plan, every station is a day's work.</summary>
    public int Days => PlanDays.Count > 0 ? PlanDays.Count : StudyMap.Courses.Count;

    public IReadOnlyList<PlanDay> PlanDays { get; } =
    [
        .. StudyMap.Courses.SelectMany(course => course.Lessons.Where(lesson => lesson.Day > 0)
            .GroupBy(lesson => lesson.Day, (number, lessons) => new PlanDay(number, [.. lessons], course.Lessons[^1]))),
    ];

    /// <summary>A tag for each level, with the songs of its practice courses that no lower level has.</summary>
    public IEnumerable<Tag> LevelTags =>
        from level in Levels
        join placed in from course in PracticeMap?.Courses ?? []
                       from song in course.Lessons.OfType<SongLesson>()
                       group (song, home: LevelOf(course.Order)) by song.Id into places
                       select places.First()
            on level equals placed.home into songs
        select new Tag(
            Ids.Of($"tag/{StudyMap.Name}/{level.Weight}"),
            Tag.Level,
            level.Name,
            level.Description,
            [.. songs.Select(placed => placed.song)])
        {
            Degree = Degree,
            LevelWeight = level.Weight,
        };

    public Level LevelOf(int courseOrder) => Levels.LastOrDefault(level => level.FirstCourse <= courseOrder) ?? Levels[0];
}

/// <summary>A sign on the study map; it is reached when its first course opens.</summary>
public sealed record Level(int Weight, Phrase Name, Phrase Description, int FirstCourse, Place Place)
{
    /// <summary>The songs of this level that no practice course has.</summary>
    public IReadOnlyList<SongLesson> PlaySongs { get; init; } = [];
}

/// <summary>How far a learner should be to play something.</summary>
public sealed record Standing(Grade Grade, Level Level);

public sealed record PlanDay(int Number, IReadOnlyList<Lesson> Lessons, Lesson EndOfCourse);

public sealed record Map(string Name, string Degree, IReadOnlyList<Course> Courses, Place Place)
{
    public string Id { get; } = Ids.Of($"map/{Name}");

    public IEnumerable<Lesson> Lessons => Courses.SelectMany(course => course.Lessons);

    public bool IsStudyMap => Name.Contains("StudyMap");

    public Lesson? LessonAfter(Lesson lesson) => Lessons.SkipWhile(each => each != lesson).ElementAtOrDefault(1);

    public bool HasNewSong(DateOnly today) => Courses.Any(course => course.BadgeOn(today) != "");
}

/// <summary>A station or card of a map.</summary>
public sealed record Course(
    string Id, int Order, Phrase Name, Phrase Description, string Type, IReadOnlyList<Lesson> Lessons, Place Place)
{
    /// <summary>The id of a study course's practice course, and the other way round.</summary>
    public string Accessory { get; init; } = "";

    /// <summary>What is new about it, and since when.</summary>
    public (string Name, DateOnly Since) Badge { get; init; } = ("", default);

    /// <summary>What its room on the practice map or its stage on the play map shows.</summary>
    public string Picture { get; init; } = "";

    public IReadOnlyList<string> Categories { get; init; } = [];

    /// <summary>News are new for four weeks.</summary>
    public string BadgeOn(DateOnly today) => today < Badge.Since.AddDays(28) ? Badge.Name : "";
}

public sealed record SongBook(
    IReadOnlyList<Tag> Themes, IReadOnlyList<Tag> HotTags, IReadOnlyList<SongLesson> Tutorials, IReadOnlyList<Show> Shows)
{
    public static readonly SongBook Empty = new([], [], [], []);

    public IEnumerable<SongLesson> Songs =>
        [.. Themes.Concat(HotTags).SelectMany(tag => tag.Songs), .. Tutorials, .. Shows.Select(show => show.Song)];
}

/// <summary>Songs that go together.</summary>
public sealed record Tag(string Id, string Category, Phrase Name, Phrase Description, IReadOnlyList<SongLesson> Songs)
{
    public const string Level = "level";
    public const string Theme = "theme";
    public const string Hot = "hot";

    /// <summary>The grade of a level's songs; empty on other tags.</summary>
    public string Degree { get; init; } = "";

    public int LevelWeight { get; init; }
}

/// <param name="Backdrop">The colour of its stage, as in FFFFFF.</param>
public sealed record Show(SongLesson Song, Phrase Description, Video Video, string Backdrop);
