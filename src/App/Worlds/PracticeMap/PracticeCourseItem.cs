using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>A course of the practice world: a room that hangs on strings and rocks when they come to rest.</summary>
public sealed class PracticeCourseItem : CourseItem
{
    const float RockingDegrees = 1.5f;
    const float RockingSeconds = 0.6f;

    /// <summary>Hangs the room with the course's own picture.</summary>
    /// <returns>The room's height.</returns>
    public float Init(int order, VeskCourse course, Archive? archive, JsonTree positions, JsonTree sizes)
    {
        Init(order, course);
        var name = course.chineseName;
        Node.Require<Text>("Name/Text").Value = name;
        Node["Bird"].Active = order == 1;
        Node.Require<RawImage>().Texture = MapPictures.Find(archive, name, "defaultPractice");
        if (sizes[name] is { Exists: true } size)
            Node.Size = new(size["width"].AsFloat, size["height"].AsFloat);
        if (course.hasNewLesson || course.hasNewCourse)
            HangBadge(course.hasNewLesson ? "000411" : "000412", positions[name]);
        return Node.Height;
    }

    public void Rock()
    {
        var pose = Node.Require<Pose>();
        Node.TweenValue(0, MathF.Tau, RockingSeconds, angle => pose.Tilt = RockingDegrees * MathF.Sin(angle))
            .Ease(Ease.InOutSine);
    }

    /// <summary>The learner steps through the room's open wall.</summary>
    protected override void GrowCourse() => app.canvasManager.GrowFrom(Node, Node["Opening"]);

    void HangBadge(string textId, JsonTree position)
    {
        const float margin = 42;
        var badge = LoadHelper.GetGameObjectInstance("practicemap_newnotification", Node);
        var text = badge.Require<Text>("_frame/_text");
        text.Value = StrRes.GetText(textId);
        badge["_frame"].Height = text.PreferredHeight + margin;
        badge.LocalPosition = position.Exists ? new(position["x"].AsFloat, position["y"].AsFloat)
            : order % 2 == 1 ? new(372, -413)
            : new(-330, -359);
    }
}
