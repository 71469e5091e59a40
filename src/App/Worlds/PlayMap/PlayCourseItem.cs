using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>An album of the play world, as a stage of the festival.</summary>
public sealed class PlayCourseItem : CourseItem
{
    public void Init(int order, VeskCourse course, Archive? archive, JsonTree sizes)
    {
        Init(order, course);
        Node.Require<Text>("Text").Value = course.chineseName;
        var picture = Node.Require<RawImage>("_img");
        picture.Texture = MapPictures.Find(archive, course.chineseName, "defaultPlay1");
        if (sizes[course.chineseName] is { Exists: true } size)
            Node.Size = new(size["width"].AsFloat, size["height"].AsFloat);
        if (course.hasNewLesson || course.hasNewCourse)
        {
            LoadHelper.GetGameObjectInstance("playmap_newnotification", Node).Require<Text>("_frame/_text").Value =
                StrRes.GetText(course.hasNewLesson ? "000401" : "000402");
        }
    }

    public override void OnLoadCourse()
    {
        if (IsDestroyed || NotificationOffer.TakesPlaceOfSong())
            return;
        app.canvasManager.GrowFrom(Node, Node["Opening"]);
        app.canvasManager.SwitchPanel(VeskPanel.PlayCoursePanel);
    }
}
