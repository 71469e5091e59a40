/*
 * Draws a lesson of an album, adapting the row to whether it is a song or a video. The base part
 * sets name and stars first; level and grade then appear for songs, length for videos.
 */
using Vesk.App.Learning;
using Vesk.App.Social;

namespace Vesk.App.Worlds;

public sealed class PlayLessonItem : CourseListRow
{
    public Text practiceTimesText = null!;
    public Text levelText = null!;

    public override void UpdateView()
    {
        base.UpdateView();
        var song = lesson as VeskSong;
        var video = lesson as VeskVideo;
        Node["Lv"].Active = song != null;
        Node["video_icon"].Active = Node["video_length"].Active = video != null;
        // A video brings its own play count; other lessons take theirs from the practice state, or
        // 0 without one.
        practiceTimesText.Value = video is null
            ? StrRes.Format("992404", practiceState?.practiceTimes ?? 0)
            : StrRes.Format("100104", video.playTimes);
        if (song != null)
        {
            levelText.Value = $"lv.{song.level}";
            Node.Require<Text>("Lv/Text_Level").Value = RankItem.GradeName(song.degree);
        }
        if (video != null)
            Node.Require<Text>("video_length").Value = LengthOf(video);
    }
}
