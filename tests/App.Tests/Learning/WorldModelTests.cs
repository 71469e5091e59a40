using Vesk.App.Framework;
using Vesk.App.Learning;
using Vesk.App.Api;
using Vesk.App.Tests.Framework;

namespace Vesk.App.Tests.Learning;

public sealed class WorldModelTests : BareRun
{
    [Theory]
    [InlineData(Instrument.Guitar, CourseGrade.Primary, "GuitarStudyMap", "GuitarPracticeMap")]
    [InlineData(Instrument.Ukulele, CourseGrade.Intermediate, "UkuleleStudyMapIntermediateDegree",
        "UkulelePracticeMapIntermediateDegree")]
    [InlineData(Instrument.Keyboard, CourseGrade.Primary, "KeyboardStudyMapPrimaryDegree", "KeyboardPracticeMapPrimaryDegree")]
    [InlineData(Instrument.Musicality, CourseGrade.Primary, "MusicianStudyMap", "MusicalityPracticeMap")]
    public void Maps_are_named_after_instrument_and_grade(Instrument instrument, CourseGrade grade, string study, string practice)
    {
        GlobalData.CurrentInstrument = instrument;
        GlobalData.CurrentCourseGrade = grade;

        Assert.Equal(study, MapName.StudyMap);
        Assert.Equal(practice, MapName.PracticeMap);
    }

    [Fact]
    public void A_course_and_its_state_keep_the_lessons_before_one_of_an_unknown_kind()
    {
        var detail = Read<Json_listOneWithUnlock>("""
            {"type":"theory","lessons":[
              {"order":"0","lessonType":"video","isEnabled":"true","description":"shown|hidden","videoLength":"long"},
              {"order":"1","lessonType":"game","isEnabled":"false","gameType":" pitchTrainer "},
              {"order":"2","lessonType":"game","isEnabled":"false","gameType":" normal "},
              {"order":"3","lessonType":"slide","isEnabled":"false"},
              {"order":"4","lessonType":"practice","isEnabled":"false"}]}
            """);
        var course = new VeskCourse();
        var state = new CourseState();

        course.SetData(detail);
        state.SetState(detail);

        Assert.Equal(
            [typeof(VeskVideo), typeof(VeskPitchTrainer), typeof(VeskRhythmTrainer)],
            course.Lessons.Values.Select(lesson => lesson.GetType()));
        Assert.Equal(course.Lessons.Keys, state.lessonStates.Keys);
        Assert.Equal("shown", course.GetLessonData(0)!.description);
        Assert.True(state.EnableNextLesson());
        Assert.False(state.EnableNextLesson());
    }

    [Theory]
    [InlineData(0, 0.65f, 0.65f, 65, true, true)]
    [InlineData(0.7f, 0.5f, 0.7f, 0, false, false)]
    [InlineData(0.7f, 0.7f, 0.7f, 0, false, false)]
    [InlineData(0.8f, 0.86f, 0.86f, 6, true, false)]
    [InlineData(0.3f, 0.599f, 0.599f, 29, false, false)]
    public void A_run_counts_and_only_a_better_one_raises_the_best(
        float before, float score, float best, int increment, bool winsStar, bool isFirstPass)
    {
        var state = new PracticeState { highestScore = before, score = score };

        state.Finish();

        Assert.Equal(1, state.practiceTimes);
        Assert.Equal(best, state.highestScore);
        Assert.Equal(increment, state.highestScoreIncrement);
        Assert.Equal(winsStar, state.isPlayStarAnim);
        Assert.Equal(isFirstPass, state.isFirstTimePassingThisPractice);
    }

    [Fact]
    public void The_plan_sorts_days_and_lessons_and_knows_which_lesson_ends_a_day()
    {
        var plan = new VeskStudyPlan();
        plan.SetData(Read<Json_ListOneStudyPlanbyNameAndUserId>("""
            {"lessons":[
              {"day":"3","isPending":"true","lessons":[{"lessonId":"e","lessonType":"practice"}]},
              {"day":"1","isFinished":"TRUE","lessons":[
                {"lessonId":"b","lessonType":"practice","lessonOrderInCourse":"1","isPassed":"true"},
                {"lessonId":"a","lessonType":"practice","lessonOrderInCourse":"0","isPassed":"true"}]},
              {"day":"2","isCurrent":"true","lessons":[
                {"lessonId":"c","lessonType":"video","lessonOrderInCourse":"2","isPassed":"true"},
                {"lessonId":"d","lessonType":"practice","lessonOrderInCourse":"3"}]}]}
            """));
        var day = -1;
        var songs = -1;
        plan.GetPlanDay("d", ref day, ref songs);

        Assert.Equal([1, 2, 3], plan.planDaysList!.Select(entry => entry.order));
        Assert.Equal(2, plan.CurrentDayIndex);
        Assert.Equal(1, day);
        Assert.Equal(3, songs);
        Assert.Equal("b", plan.GetCheckInLessonId());
        Assert.False(plan.CheckOpenClockIn("c"));
        Assert.True(plan.CheckOpenClockIn("d"));

        plan.SetData(new Json_progress { isJustPassedOneStudyPlanDay = "true" });

        Assert.Equal("d", plan.GetCheckInLessonId());
        Assert.True(plan.needRefresh);

        // Whoever owns the course may leave days out.
        plan.SetData(new Json_progress { isJustPassedOneStudyPlanDay = "true", lessonId = "e" });
        Assert.True(plan.GetPlanDayByContentId("e")!.IsFinished);

        // The finished plan of another instrument keeps no day of this one.
        plan.SetData(Read<Json_ListOneStudyPlanbyNameAndUserId>("""{"lessons":[{"day":"1","isFinished":"true"}]}"""));
        Assert.Null(plan.currentPlanDay);
    }

    static T Read<T>(string json) where T : class, new() => JsonTree.Parse(json).To<T>();
}
