namespace Vesk.Server;

/// <summary>The world data of all instruments, as the server and the content build read it, with look-ups by id.</summary>
public sealed class Worlds
{
    /// <summary>Ids that the app's test screens ask for by heart.</summary>
    public const string SampleVideoId = "5f0d35a08a647f7969833a99";

    public const string SampleExerciseId = "5f0297eb14f1ca0013ddbe88";

    public const string LastMusicalityCourseId = "5efbe5bb8a647f796954334e";

    static readonly string[] Instruments = [World.Guitar, World.Ukulele, World.Keyboard, World.Musicality];

    readonly Dictionary<string, Station> stations = [];
    readonly Dictionary<string, Lesson> lessons = [];
    readonly Dictionary<string, Station> homes = [];
    readonly Dictionary<string, Standing> standings = [];
    readonly Dictionary<string, Video> videos = [];
    readonly Dictionary<string, List<string>> places = [];

    Worlds(List<World> all, Rewards rewards, List<Problem> problems)
    {
        All = all;
        Rewards = rewards;
        ReadingProblems = [.. problems.Distinct()];
        all.ForEach(Index);
    }

    public IReadOnlyList<World> All { get; }

    public Rewards Rewards { get; }

    /// <summary>What could not be read. The rest is usable; <see cref="WorldCheck"/> adds the breaches of the rules.</summary>
    public IReadOnlyList<Problem> ReadingProblems { get; }

    /// <summary>When the data last changed.</summary>
    public DateTimeOffset Updated { get; private init; }

    public int ScoredLessonCount => lessons.Values.Count(lesson => lesson.IsScored);

    public IEnumerable<Grade> Grades => All.SelectMany(world => world.Grades);

    public static Worlds Load(string folder) => Load(new Reading(folder));

    public static Worlds Load(Reading reading)
    {
        var library = reading.Open("library");
        var all = Instruments.Select(instrument =>
            reading.Open(instrument) is { } file ? new WorldReader(instrument, file, library).Read() : null);
        return new Worlds([.. all.OfType<World>()], Rewards.Read(reading.Open("rewards")), reading.Problems)
        {
            Updated = Directory.GetLastWriteTimeUtc(reading.Folder),
        };
    }

    public World? Find(string instrument) =>
        All.FirstOrDefault(world => world.Instrument.Equals(instrument, StringComparison.OrdinalIgnoreCase));

    public Station? FindCourse(string id) => stations.GetValueOrDefault(id);

    public Lesson? FindLesson(string id) => lessons.GetValueOrDefault(id);

    /// <summary>By the id of the video or of a lesson that shows it.</summary>
    public Video? FindVideo(string id) => videos.GetValueOrDefault(id);

    /// <summary>
    /// Under which ids runs and marks of a lesson's song or clip are stored: each study lesson has its own, all other places
    /// share one.
    /// </summary>
    public IReadOnlyList<string> IdsOf(Lesson lesson) => KeyOf(lesson) is { } key ? places[key] : [lesson.Id];

    public World WorldOf(Lesson lesson) => Find(lesson.Instrument)!;

    /// <summary>The first course in which a lesson stands; null for a song that only the song book has.</summary>
    public Station? HomeOf(Lesson lesson) => homes.GetValueOrDefault(lesson.Id);

    public Standing StandingOf(Lesson lesson)
    {
        var first = WorldOf(lesson).Grades[0];
        return standings.GetValueOrDefault(lesson.Id) ?? new Standing(first, first.Levels[0]);
    }

    static string? KeyOf(Lesson lesson) => lesson switch
    {
        SongLesson song => song.Song.Key,
        VideoLesson clip => clip.Video.Id,
        _ => null,
    };

    void Index(Grade grade)
    {
        foreach (var course in grade.StudyMap.Courses.Concat(grade.PracticeMap?.Courses ?? []))
            Place(course.Lessons, grade.LevelOf(course.Order));

        foreach (var level in grade.Levels)
            Place(level.PlaySongs, level);

        void Place(IEnumerable<Lesson> placed, Level level)
        {
            foreach (var lesson in placed)
                standings.TryAdd(lesson.Id, new Standing(grade, level));
        }
    }

    void Index(World world)
    {
        foreach (var grade in world.Grades)
            Index(grade);

        foreach (var map in world.Maps)
        {
            foreach (var course in map.Courses)
            {
                var station = stations[course.Id] = new Station(world, world.GradeOrPrimary(map.Degree), map, course);
                foreach (var lesson in course.Lessons)
                {
                    homes.TryAdd(lesson.Id, station);
                    Index(lesson);
                }
            }
        }

        foreach (var song in world.SongBook.Songs)
            Index(song);

        foreach (var video in world.SongBook.Shows.Select(show => show.Video))
        {
            videos[video.Id] = video;
            videos.TryAdd(SampleVideoId, video);
        }
    }

    void Index(Lesson lesson)
    {
        if (lessons.TryAdd(lesson.Id, lesson) && KeyOf(lesson) is { } key && !places.TryAdd(key, [lesson.Id]))
            places[key].Add(lesson.Id);

        IEnumerable<Video?> shown = lesson switch
        {
            VideoLesson { Video: var video } => [video],
            SongLesson song => [song.TeachingVideo, .. song.Guides.Select(guide => guide.Video)],
            GameLesson game => [game.Clip],
            _ => [],
        };
        foreach (var video in shown.OfType<Video>())
            videos[video.Id] = video;

        if (lesson is VideoLesson { Video: var own })
            videos[lesson.Id] = own;

        if (lesson is Exercise { IsScored: true })
            lessons.TryAdd(SampleExerciseId, lesson with { Id = SampleExerciseId });
    }
}

/// <summary>A course together with where it stands.</summary>
public sealed record Station(World World, Grade Grade, Map Map, Course Course)
{
    public Level Level => Grade.LevelOf(Map == World.PlayMap ? 0 : Course.Order);
}
