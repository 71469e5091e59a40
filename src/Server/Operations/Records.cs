namespace Vesk.Server;

/// <summary>The look-ups and reply records that several domains share.</summary>
static class Records
{
    public static Lesson Lesson(this Call call, string field) =>
        call.Worlds.FindLesson(call.Request.Required(field)) ?? throw Refusal.NotFound("lesson");

    public static object Describe(this Call call, Grade grade, Level level) => new
    {
        weight = level.Weight,
        chineseName = call.Say(level.Name),
        description = call.Say(level.Description),
        degree = grade.Degree,
        instrumentName = grade.Instrument,
    };

    public static IEnumerable<object> DescribeGuides(this Call call, Lesson lesson) =>
    [
        .. ((lesson as SongLesson)?.Guides ?? []).Select(guide => new
        {
            video = guide.Video.Id,
            startAt = guide.From,
            endAt = guide.To,
            isRead = call.Learner.Marks.Has(Mark.WatchedGuide, guide.Video.Id),
        }),
    ];

    /// <summary>Reports and practice starts of all learners.</summary>
    public static int PlayTimes(this Call call, Lesson lesson)
    {
        var ids = call.Worlds.IdsOf(lesson);
        return call.Sql.First<int>(
            $"""
             select (select count(*) from runs where lesson in (select value from json_each({ids})))
                 + (select coalesce(sum(count), 0) from practice_starts where lesson in (select value from json_each({ids})))
             """);
    }

    /// <summary>The heart belongs to the song or clip, at whatever door it was given.</summary>
    public static bool Has(this Call call, Mark heart, Lesson lesson) =>
        call.Worlds.IdsOf(lesson).Any(id => call.Learner.Marks.Has(heart, id));

    /// <summary>Sets or removes a mark as the field says, or without it the other way than before. Returns whether it is set.</summary>
    public static bool Switch(this Call call, Mark mark, Lesson lesson, string field)
    {
        var marks = call.Learner.Marks;
        var ids = call.Worlds.IdsOf(lesson);
        var isSet = call.Request[field] is null ? !call.Has(mark, lesson) : call.Request.Flag(field);
        if (isSet)
            marks.Set(mark, lesson.Id);
        else
            ids.ToList().ForEach(id => marks.Remove(mark, id));

        return isSet;
    }

    public static int Likes(this Call call, Lesson lesson) => call.Sql.First<int>(
        $"""
         select count(distinct learner) from marks
         where kind = {Mark.Like} and key in (select value from json_each({call.Worlds.IdsOf(lesson)}))
         """);

    public static int SecondsOf(this Call call, Video? video) => video is null ? 0 : call.Backend.Media.SecondsOf(video);

    public static string Cover(this Call call, Lesson lesson) => call.Link(ServedPictures.CoverOf(lesson));
}
