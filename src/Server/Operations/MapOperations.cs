/*
 * Describes the maps, then the courses of one map, then the lessons of one course, and separately
 * the levels of the learner's grade. What is open, reached or best comes from the learner's
 * Progress, read once per reply and handed down to the methods that describe lessons. A Station
 * ties a course to its map and level, which the checks for access need. Exercises have a reply
 * shape of their own, apart from the other lessons. These requests only read.
 */
using System.Globalization;

namespace Vesk.Server;

/// <summary>Maps, their courses and levels, each with what is open to the learner.</summary>
static class MapOperations
{
    /// <summary>The others have to be bought.</summary>
    public const int FreeMusicalityLessons = 2;

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("map/list", ListMaps),
        Operation.Get("course/listByMapIdWithUnlock", ListCourses),
        Operation.Get("course/listOneWithUnlock", DescribeCourse),
        Operation.Get("level/list", ListLevels),
    ];

    /// <summary>
    /// Both song fields carry the same value, and depend on the learner's own date.
    /// </summary>
    static object ListMaps(Call call) => new
    {
        maps = call.World.Maps.Select(map => new
        {
            _id = map.Id,
            name = map.Name,
            degree = map.Degree,
            hasNewSong = map.HasNewSong(call.Learner.Today),
            newSong = map.HasNewSong(call.Learner.Today),
        }),
    };

    static object ListCourses(Call call)
    {
        var id = call.Request.Required("mapId");
        // Searches the maps of all worlds, whereas ListMaps names those of the call's world, so a
        // map of another instrument can be opened by its id.
        var map = call.Worlds.All.SelectMany(world => world.Maps).FirstOrDefault(each => each.Id == id)
            ?? throw Refusal.NotFound("map");
        // One reading serves all courses, so the flags in a reply agree with each other.
        var progress = call.Learner.ReadProgress();
        return new
        {
            _id = map.Id,
            name = map.Name,
            chineseName = map.Name,
            hasNewSong = map.HasNewSong(call.Learner.Today),
            courses = map.Courses.Select(course => new
            {
                _id = course.Id,
                name = NameOf(course),
                chineseName = call.Say(course.Name),
                type = course.Type,
                order = course.Order.Text(),
                level = call.Worlds.FindCourse(course.Id)!.Level.Weight,
                degree = map.Degree,
                videoUrl = "",
                isEnabled = progress.IsOpen(map, course).Text(),
                isReached = progress.HasReached(map, course).Text(),
                badgeType = course.BadgeOn(call.Learner.Today),
                categories = course.Categories,
            }),
        };
    }

    /// <summary>
    /// The position of a lesson in the course, counted from 0, is passed on as its order and
    /// decides whether it is open. Rearranging a course's lessons therefore changes what a learner
    /// can enter. A course is a starting point of the study plan if its first lesson belongs to day
    /// 1; a course without lessons is not.
    /// </summary>
    static object DescribeCourse(Call call)
    {
        var station = call.Worlds.FindCourse(call.Request.Required("courseId")) ?? throw Refusal.NotFound("course");
        var course = station.Course;
        var progress = call.Learner.ReadProgress();
        return new
        {
            _id = course.Id,
            name = NameOf(course),
            chineseName = call.Say(course.Name),
            type = course.Type,
            description = call.Say(course.Description),
            spoilerTitle = call.Say(course.Name),
            spoilerDescription = call.Say(course.Description),
            spoilerVideo = PreviewOf(station)?.Id ?? "",
            badgeType = course.BadgeOn(call.Learner.Today),
            accessory = course.Accessory,
            isStudyPlanStartPoint = course.Lessons is [{ Day: 1 }, ..],
            lessons = course.Lessons.Select((lesson, order) => lesson is Exercise exercise
                ? DescribeExercise(call, progress, station, exercise, order)
                : DescribeLesson(call, progress, station, lesson, order)),
        };
    }

    static object DescribeLesson(Call call, Progress progress, Station station, Lesson lesson, int order)
    {
        // Null for anything but a video lesson, and this steers several fields. The name is the
        // song's, else the video's clip, else the lesson's id. Play times come from call.PlayTimes
        // for a video, and from the runs in the learner's progress for the rest.
        var video = (lesson as VideoLesson)?.Video;
        // Level and degree are those of the lesson itself, looked up apart from the station
        // through which it was reached.
        var standing = call.Worlds.StandingOf(lesson);
        // Set for songs that have such a date. Other lessons report the common update time
        // instead. The invariant culture keeps the format below from following the server's
        // regional calendar.
        var since = (lesson as SongLesson)?.Song.Since;
        return new
        {
            _id = lesson.Id,
            name = (lesson as SongLesson)?.Song.Name ?? video?.Clip ?? lesson.Id,
            chineseName = call.Say(lesson.Name),
            description = call.Say(lesson.Description),
            lessonType = lesson.Type,
            gameType = (lesson as GameLesson)?.GameType ?? "",
            order = order.Text(),
            isEnabled = progress.IsOpen(station.Map, station.Course, order).Text(),
            highestScore = progress.ShownBest(call.Worlds, lesson).Text(),
            playTimes = video is null ? progress.RunsOfSong(call.Worlds, lesson) : call.PlayTimes(lesson),
            level = standing.Level.Weight,
            degree = standing.Grade.Degree,
            hardness = standing.Level.Weight.Text(),
            image = call.Cover(lesson),
            videoUrl = "",
            videoLength = call.SecondsOf(video).Text(),
            likes = call.Likes(lesson),
            liked = call.Has(Mark.Like, lesson),
            guides = call.DescribeGuides(lesson),
            updated = since?.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture) ?? call.Worlds.Updated.Text(),
        };
    }

    /// <summary>
    /// Being enabled and being unlocked are separate: the first follows progress, the second
    /// purchase. With two free lessons, orders 0 and 1 are unlocked for everyone, and order 2 needs
    /// the map to be owned. Order and the two flags go out as a plain number and booleans here,
    /// while DescribeLesson sends its order and isEnabled as text.
    /// </summary>
    static object DescribeExercise(Call call, Progress progress, Station station, Exercise exercise, int order) => new
    {
        _id = exercise.Id,
        name = call.Say(exercise.Name),
        lessonType = exercise.Type,
        order,
        left = call.Say(exercise.Left),
        right = call.Say(exercise.Right),
        isEnabled = progress.IsOpen(station.Map, station.Course, order),
        isUnlocked = order < FreeMusicalityLessons || progress.Owns(station.Map),
        highestScore = progress.Best(exercise).Text(),
        panel = exercise.Panel,
        clip = exercise.Clip,
    };

    static object ListLevels(Call call)
    {
        // Levels come from this grade and courses from its study map. Each course is put under the
        // level that LevelOf finds for its order, so courses of the map are not stored per level.
        // The level's id is made from the map's name and the weight, so it stays the same between
        // calls but changes if the map is renamed.
        var grade = call.Grade;
        return new
        {
            levels = grade.Levels.Select(level => new
            {
                _id = Ids.Of($"level/{grade.StudyMap.Name}/{level.Weight}"),
                name = $"{grade.Instrument}{grade.Degree}Level{level.Weight}",
                chineseName = call.Say(level.Name),
                description = call.Say(level.Description),
                weight = level.Weight.Text(),
                created = call.Worlds.Updated.Text(),
                courses = grade.StudyMap.Courses.Where(course => grade.LevelOf(course.Order) == level).Select(course => new
                {
                    _id = course.Id,
                    courseId = course.Id,
                    name = NameOf(course),
                    chineseName = call.Say(course.Name),
                    order = course.Order.Text(),
                }),
            }),
        };
    }

    /// <summary>The musicality screens tell their two kinds of course by name.</summary>
    static string NameOf(Course course) => course.Type switch
    {
        "busStop" => "Rhythm_Musicianship",
        "wharf" => "Folk_Musicianship",
        _ => course.Name.Simplified,
    };

    /// <summary>The first video of a study course, else the first of its level.</summary>
    static Video? PreviewOf(Station station) => station.Course.Lessons
        .Concat(station.Map.Courses.Skip(station.Level.FirstCourse).SelectMany(course => course.Lessons))
        .OfType<VideoLesson>().FirstOrDefault()?.Video;
}
