/*
 * Draws a lesson of a practice course, with type markers selected by the name of its lesson type
 * and a length for videos.
 */
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

public sealed class PracticeLessonItem : CourseListRow
{
    public Text lessonDescriptionText = null!;

    public override void UpdateView()
    {
        base.UpdateView();
        lessonDescriptionText.Value = lesson.description;
        Node["_typeInfo"].ActiveOnly(lesson.lessonType.ToString());
        Node["_typeImg"].ActiveOnly(lesson.lessonType.ToString());
        // A lesson that is neither video nor song is logged, but its row stays.
        if (lesson is VeskVideo video)
            Node.Require<Text>("_timeLabel").Value = LengthOf(video);
        else if (lesson is not VeskSong)
            Logger.Error($"unspported practice lessonType:{lesson.lessonType}  from :{lesson.chineseName}");
    }
}
