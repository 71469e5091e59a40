/*
 * Turns the entry tree of one instrument into a World, from the grades down to single lessons,
 * which it leaves to a LessonReader over the same file and library. Read takes the grades first
 * and goes on to the play map, song book, tips and tables only when there is a grade and none
 * lacks levels. In a grade, study and practice courses are built side by side and linked by id.
 * Musicality takes another path throughout: it is asked for no plan, practice, play map or song
 * book, and its lessons are read as exercises.
 */
namespace Vesk.Server;

/// <summary>Reads the file of one instrument. Ids come from names, so progress stays when lessons are added or moved.</summary>
sealed class WorldReader(string instrument, Entry file, Entry? library)
{
    public static readonly string[] PlayCategories =
        ["latest", "normal", "advancedPlaying", "classicFingerstyle", "musicalityPromotion"];

    public static readonly string[] Badges = ["newCourse", "newLesson"];

    /// <summary>The colours that the stages of shows take in turn.</summary>
    static readonly string[] Backdrops = ["0F8F5E", "3E66C8", "7C57C9", "E0752B", "1787A8"];

    readonly LessonReader lessons = new(instrument, file, library);

    bool IsMusicality => instrument == World.Musicality;

    /// <summary>Null when the file has nothing that a learner could start with.</summary>
    public World? Read()
    {
        // Called for the check alone: the instrument is already known from the constructor, so the
        // result is dropped.
        file.OneOf("instrument", [instrument]);
        // The list is made at once, because the check below goes through the grades before the
        // World takes them.
        var grades = file.List("grades").Select(ReadGrade).ToList();
        if (grades.Count == 0 || grades.Any(grade => grade.Levels.Count == 0))
        {
            file.Report("a world needs a grade, and each grade its levels");
            return null;
        }

        // IsMusicality is tested before each Required call, so a musicality file is never asked
        // for entries it has no use for.
        return new World(
            instrument,
            IsMusicality ? "" : file.Text("plan"),
            grades,
            !IsMusicality && file.Required("playMap") is { } playMap ? ReadPlayMap(playMap) : null,
            !IsMusicality && file.Required("songBook") is { } songBook ? ReadSongBook(songBook) : SongBook.Empty,
            Phrase.Join("^", file.OptionalList("tips").ConvertAll(tip => tip.Phrase())),
            Table("trainerTips", tip => tip.Phrase()),
            Table("videoModes", lessons.ReadVideo),
            file.Place);
    }

    /// <summary>
    /// Without a badge the name is empty and the date optional. With one, the date is asked for as
    /// required, and if it is still missing the default 0001-01-01 stands in.
    /// </summary>
    static (string Name, DateOnly Since) ReadBadge(Entry entry) => entry["badge"] is { } badge
        ? (badge.OneOf(Badges), entry.Required("since")?.Date() ?? default)
        : ("", entry["since"]?.Date() ?? default);

    /// <summary>
    /// An id written in the file wins. Otherwise it is made from the names of map and course, so
    /// moving a course within its map keeps the id, while renaming either changes what it is made
    /// from.
    /// </summary>
    static string CourseId(string map, Entry course) =>
        course["id"]?.Text() ?? course.Id($"course/{map}", course.Text("name"));

    /// <summary>What a song doesn't name is the last clip before it in its course, or else the first after it.</summary>
    List<Lesson> WithOwnClips(IEnumerable<Lesson> read)
    {
        // Gone through twice below, so it is made a list first; otherwise the lessons would be
        // read twice.
        var course = read.ToList();
        // Starting with the first clip of the course serves the songs that stand before it. In the
        // order song, clip 1, song, clip 2, song, the songs get clips 1, 1 and 2.
        var clip = course.OfType<VideoLesson>().FirstOrDefault()?.Video;
        return course.ConvertAll(lesson =>
        {
            clip = (lesson as VideoLesson)?.Video ?? clip;
            return lesson is SongLesson song ? lessons.WithClip(song, clip) : lesson;
        });
    }

    /// <summary>
    /// A missing table gives an empty dictionary. Of members with the same name the first counts,
    /// as ToDictionary would throw on the second.
    /// </summary>
    Dictionary<string, T> Table<T>(string name, Func<Entry, T> read) =>
        (file[name]?.Members ?? []).DistinctBy(member => member.Name)
            .ToDictionary(member => member.Name, member => read(member.Value));

    Grade ReadGrade(Entry entry)
    {
        var degree = entry.OneOf("degree", [Grade.Primary, Grade.Intermediate]);
        var studyName = entry.Text("studyMap");
        var practiceName = IsMusicality ? "" : entry.Text("practiceMap");
        var study = new List<Course>();
        var practice = new List<Course>();
        foreach (var course in entry.OrderedList("courses"))
        {
            // The count before adding is the position of the course, from 0.
            study.Add(ReadStudyCourse(course, studyName, study.Count));
            // A course without practice leaves a gap in the practice map, not a shift, since
            // practice courses take the order of their study course.
            if (!IsMusicality && course.Required("practice") is { } songs)
            {
                practice.Add(ReadPracticeCourse(songs, practiceName, study[^1]));
                // The link goes both ways. The practice course needs the study id first, so the
                // study course is replaced by a copy once the practice id is known.
                study[^1] = study[^1] with { Accessory = practice[^1].Id };
            }
        }

        // Weights are positions from 0. The levels are read only when the list is made in the
        // return statement.
        var levels = entry.List("levels").Select((level, weight) =>
            new Level(weight, level.Phrase("name"), level.Phrase("description"), level.Integer("firstCourse"), level.Place)
            {
                PlaySongs = level.OptionalList("playSongs").ConvertAll(lessons.ReadSharedSong),
            });
        var practiceMap = IsMusicality ? null : new Map(practiceName, degree, practice, entry.Place);
        return new Grade(instrument, degree, new Map(studyName, degree, study, entry.Place), practiceMap, [.. levels]);
    }

    /// <summary>
    /// An exercise also gets a code from two positions counted from 0, each padded to two digits:
    /// lesson 11 of course 3 is "m0210".
    /// </summary>
    Course ReadStudyCourse(Entry entry, string map, int order) => new(
        CourseId(map, entry),
        order,
        entry.Phrase("name"),
        entry.Phrase("description"),
        entry.OneOf("type", IsMusicality ? ["busStop", "wharf"] : ["performance", "theory"]),
        WithOwnClips(entry.OrderedList("lessons").Select((lesson, position) => IsMusicality
            ? lessons.ReadExercise(lesson, map, $"m{order:00}{position:00}")
            : lessons.ReadStudyLesson(lesson, map))),
        entry.Place);

    Course ReadPracticeCourse(Entry entry, string map, Course study) =>
        new(
            CourseId(map, entry),
            study.Order,
            entry.Phrase("name"),
            study.Description,
            "practiceIsland",
            ReadClipsAndSongs(entry),
            entry.Place)
        {
            Accessory = study.Id,
            Badge = ReadBadge(entry),
            Picture = entry["picture"]?.Text() ?? "",
        };

    Map ReadPlayMap(Entry entry)
    {
        var name = entry.Text("name");
        var courses = entry.OrderedList("courses").Select((course, order) => ReadPlayCourse(course, name, order));
        return new Map(name, Grade.Primary, [.. courses], entry.Place);
    }

    Course ReadPlayCourse(Entry entry, string map, int order) => new(
        CourseId(map, entry), order, entry.Phrase("name"), entry.Phrase("description"),
        "senimar", ReadClipsAndSongs(entry), entry.Place)
    {
        Badge = ReadBadge(entry),
        Picture = entry["picture"]?.Text() ?? "",
        Categories = entry.List("categories").ConvertAll(category => category.OneOf(PlayCategories)),
    };

    /// <summary>
    /// Clips come before songs, wherever the two lists stand in the file.
    /// </summary>
    List<Lesson> ReadClipsAndSongs(Entry entry) =>
        [.. entry.OptionalList("videos").Select(lessons.ReadSharedVideo), .. ReadSongs(entry)];

    /// <summary>
    /// Shows without a song are left out before they are numbered, so ReadShow can rely on the song
    /// and the colours follow on without a gap.
    /// </summary>
    SongBook ReadSongBook(Entry entry) => new(
        entry.List("themes").ConvertAll(tag => ReadTag(tag, Tag.Theme)),
        entry.List("hotTags").ConvertAll(tag => ReadTag(tag, Tag.Hot)),
        entry.Required("tutorials") is { } tutorials ? ReadSongs(tutorials) : [],
        [.. entry.List("shows").Where(show => show.Required("song") is not null).Select(ReadShow)]);

    Tag ReadTag(Entry entry, string category) => new(
        Ids.Of($"tag/{instrument}/{entry.Text("name")}"),
        category,
        entry.Phrase("name"),
        entry.Phrase("description"),
        ReadSongs(entry));

    Show ReadShow(Entry entry, int order)
    {
        var song = lessons.ReadSharedSong(entry["song"]!);
        // The colours start again after the fifth: the show at position 7 gets number 7 % 5 = 2,
        // "7C57C9".
        return new Show(song, entry.Phrase("description"), new Video(instrument, $"show-{song.Song.Tune}", 0),
            Backdrops[order % Backdrops.Length]);
    }

    List<SongLesson> ReadSongs(Entry entry) => entry.List("songs").ConvertAll(lessons.ReadSharedSong);
}
