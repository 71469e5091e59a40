/*
 * Holds a course that is filled in two steps, by one SetData overload for the summary and one for
 * the detail. The detail leaves order, level, isEnabled and the category flags alone, so those
 * come from the summary. Lessons are keyed by their order and stay empty until the detail has been
 * read, which isDetail records.
 */
namespace Vesk.App.Learning;

/// <summary>One station of a map: its summary comes with the map's course list, its lessons with its own detail.</summary>
[Scriptable]
public sealed class VeskCourse
{
    public string id = "";
    public string chineseName = "";
    public int order;
    public CourseType type = CourseType.Null_Invalid;
    public bool isEnabled;
    public string newNotificationType = "";
    public bool isNewLesson;
    public bool isMusicStyle;
    public bool isImprove;
    public bool isThrum;
    public bool isMusicality;
    public int level;
    public string videoUrl = "";
    public string spoilerDescription = "";
    public string spoilerVideo = "";
    public string description = "";

    /// <summary>The id of the course that belongs with this one in the other world.</summary>
    public string accessory = "";

    public bool isDetail;
    public Dictionary<int, VeskLesson> Lessons = [];

    public bool hasNewCourse => newNotificationType == "newCourse";
    public bool hasNewLesson => newNotificationType == "newLesson";

    /// <summary>
    /// Two texts stand for the practice island. An unknown or null text is logged and gives
    /// Null_Invalid rather than an exception, so the course is still kept.
    /// </summary>
    public static CourseType GetCourseType(string? text)
    {
        var type = text switch
        {
            "performance" => CourseType.Performance,
            "theory" => CourseType.Theory,
            "island" or "practiceIsland" => CourseType.PracticeIsland,
            "senimar" => CourseType.Seminar,
            _ => CourseType.Null_Invalid,
        };
        if (type == CourseType.Null_Invalid)
            AppLog.Error($"无此课程类型:{text}");
        return type;
    }

    public void SetData(Json_coursesWithUnlock summary)
    {
        id = summary._id;
        chineseName = summary.chineseName;
        type = GetCourseType(summary.type);
        // Text that isn't a number becomes 0, and VeskMap uses this order as the key of the
        // course.
        order = ServerText.Int(summary.order);
        level = summary.level;
        newNotificationType = summary.badgeType;
        videoUrl = summary.videoUrl;
        // An empty text means the server said nothing, so the earlier value stays; any other text
        // that isn't a boolean counts as false.
        if (summary.isEnabled != "")
            isEnabled = ServerText.Flag(summary.isEnabled);
        // These flags are only ever switched on here: reading a later summary without the category
        // leaves them set.
        isNewLesson |= summary.categories.Contains("latest");
        isMusicStyle |= summary.categories.Contains("normal");
        isImprove |= summary.categories.Contains("advancedPlaying");
        isThrum |= summary.categories.Contains("classicFingerstyle");
        isMusicality |= summary.categories.Contains("musicalityPromotion");
    }

    public void SetData(Json_listOneWithUnlock detail)
    {
        id = detail._id;
        chineseName = detail.chineseName;
        type = GetCourseType(detail.type);
        spoilerDescription = detail.spoilerDescription;
        spoilerVideo = detail.spoilerVideo;
        description = detail.description;
        newNotificationType = detail.badgeType;
        accessory = detail.accessory;
        isDetail = true;
        // Emptied first, so that reading a detail again leaves no lessons from the earlier one.
        Lessons.Clear();
        foreach (var (lessonType, entry) in ServerText.KnownLessons(detail))
        {
            var lesson = NewLesson(lessonType, entry.gameType);
            lesson.SetData(entry);
            // Of two lessons with the same order the later one wins. An unknown lesson kind ends
            // the list, so the lessons after it are missing here.
            Lessons[lesson.order] = lesson;
        }
    }

    public VeskLesson? GetLessonData(int order) => Lessons.GetValueOrDefault(order);

    public int GetLessonCount() => Lessons.Count;

    /// <summary>
    /// Unknown kinds have been filtered out by KnownLessons, so the last three arms see games only.
    /// A game type that is neither normal nor pitchTrainer, even an empty one, becomes a rhythm
    /// trainer.
    /// </summary>
    static VeskLesson NewLesson(LessonType type, string gameType) => type switch
    {
        LessonType.Video => new VeskVideo(),
        LessonType.Practice => GlobalData.IsKeyboard ? new VeskKeyboardPractice() : new VeskPractice(),
        _ when gameType == "normal" => new VeskGame(),
        _ when gameType.Trim() == "pitchTrainer" => new VeskPitchTrainer(),
        _ => new VeskRhythmTrainer(),
    };
}
