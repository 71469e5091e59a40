/*
 * Follows the passage from a station on the study map into its course and back. It clicks the
 * first station, leaves the course while the passage is still there, and checks that nothing of it
 * remains on the canvas.
 */
using Vesk.App.Learning;

namespace Vesk.Journeys;

/// <summary>Screens that come from where they were opened.</summary>
public sealed class PassageJourneys : Journey
{
    [Fact]
    public void A_station_grows_into_its_course_which_can_be_left_in_the_first_frame()
    {
        Do("sign-in", "include learner", "advance 1", "map", "run 3");
        var canvas = CanvasManager.instance;
        App.Act(() => canvas.PopPanel(VeskPanel.StudyPlanPanel));
        var station = canvas.ReturnTopPanel()!.Node.GetAllBelow<CourseItem>().First(course => course.getOrder == 0);
        App.Act(station.OnCourseButtonClick);
        App.WaitUntil(() => canvas.CheckTopPanel(VeskPanel.StudyCoursePanel), "course board");
        Assert.True(Passages() > 0);

        // The short limit of 0.1 makes the back button usable while the course is still growing.
        Do("tap StudyCoursePanel/BackButton 0.1");
        App.WaitUntil(() => canvas.CheckTopPanel(VeskPanel.StudyMapPanel), "map");
        Do("run 0.6");
        Assert.Equal(0, Passages());

        int Passages() => canvas.canvasRtf.Children.Count(child => child.Name == "Passage");
    }
}
