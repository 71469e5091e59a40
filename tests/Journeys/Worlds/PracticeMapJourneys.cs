/*
 * Drives the practice map by scripted steps and checks where its list stands, which grade is
 * current and whether rooms can still be tapped. Each scenario hands lines of text to Do, then
 * reads the outcome from the live panel or from GlobalData. App.Act carries the changes made in
 * code instead of by a tap, such as choosing another instrument. The scroll height is the common
 * measure: zero is the top, and a larger number lies further down.
 */
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Worlds;

namespace Vesk.Journeys;

public sealed class PracticeMapJourneys : Journey
{
    static PracticeMapPanel Panel => PracticeMapPanel.GetInstance()!;

    /// <summary>
    /// Looked up afresh at each read, so a height to be compared later has to be copied first, as
    /// the first scenario does.
    /// </summary>
    static float Height => Panel.Node["PracticeMap/Scroll View/Viewport/Content"].Y;

    [Fact]
    public void From_home_to_a_room_far_down_and_back_to_where_the_map_was()
    {
        Do("""
            sign-in
            wait TopPanel
            run 2
            tap Practice
            wait PracticeMapPanel
            run 1
            wheel 700,500 -12
            run 2
            """);
        var height = Height;
        // Guards the comparison below: from a list still at the top, a return to the top would
        // pass for a return to the same place.
        Assert.True(height > 1000);
        Do("""
            tap "八音阶梯"
            wait PracticeCoursePanel
            wait "1/4"
            tap BackButton
            wait PracticeMapPanel
            run 1
            """);
        Assert.Equal(height, Height, 1f);

        // The dial's middle is dragged by two sections.
        Do("drag 1754,465 1754,570 0.6", "run 1.5");
        Assert.Equal("分解和弦", App.TextOf("_Level/_Text"));

        Do("tap \"中级\"", "wait \"热身操场\"", "run 1");
        Assert.Equal(CourseGrade.Intermediate, GlobalData.CurrentCourseGrade);
        // The height of over 1000 belonged to the grade that was left; it must not be carried into
        // the new one.
        Assert.Equal(0f, Height);

        App.Act(() => InstrumentSwitcher.SelectInstrument(Instrument.Ukulele, CourseGrade.Null));
        App.Act(() => InstrumentSwitcher.SwitchInstrument(false));
        Do("wait TopPanel", "run 2", "tap Practice", "wait \"空弦沙滩\"");
        Assert.Equal(0, Height);
    }

    [Fact]
    public void Another_learner_begins_at_the_top()
    {
        const string ToMap = """
            tap Accept
            signed-in
            wait TopPanel
            run 2
            tap Practice
            wait PracticeMapPanel
            run 1
            """;
        Do("board", "guides off", "tap qq", ToMap, "wheel 700,500 -12", "run 2");
        Assert.True(Height > 1000);

        Do("tap \"首页\"", "include to-settings", "tap LogOut", "wait LoginBoard", "run 1");
        App.AcceptTerms();
        Do("tap wechat", ToMap);
        Assert.Equal(0, Height);
    }

    [Fact]
    public void A_grade_switch_that_fails_leaves_the_old_map_usable()
    {
        Do("""
            sign-in ukulele
            map UkulelePracticeMap
            wait PracticeMapPanel
            run 1
            server stop
            tap IntermediateCourseBtnUkulele
            wait excessiveImage
            gone excessiveImage 60
            see "空弦沙滩"
            """);
        Assert.Equal(CourseGrade.Primary, GlobalData.CurrentCourseGrade);
        Assert.Equal(MapName.PracticeMap, App.Playground.MapName);
    }

    [Fact]
    public void Whoever_comes_back_with_another_grade_finds_its_map()
    {
        Do("sign-in", "map GuitarPracticeMap", "wait PracticeMapPanel", "run 1");
        // The grade changes while another panel is on top, so the map has to notice it when it is
        // shown again.
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.TopPanel));
        App.Act(() => InstrumentSwitcher.SelectInstrument(Instrument.Guitar, CourseGrade.Intermediate));
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.PracticeMapPanel));
        Do("wait \"热身操场\"", "run 1", "tap \"热身操场\"", "wait PracticeCoursePanel");
    }

    [Fact]
    public void At_the_first_visit_the_map_comes_in_from_above()
    {
        Do("newcomer guitar", "done flow1", "start", "wait TopPanel", "run 2",
            "map GuitarPracticeMap", "wait PracticeMapPanel", "run 1");
        // Caught on its way: after one second the map still stands above zero. Three more seconds
        // pass before the grade is tapped.
        Assert.True(Panel.Node["PracticeMap"].LocalPosition.Y > 0);
        Do("run 3", "tap \"中级\"", "wait \"热身操场\"", "run 1");
        Assert.Single(Panel.Node.Descendants(), node => node.Name == "_Level");
        Assert.False(GuideManager.IsPending("practicemap1"));
    }
}
