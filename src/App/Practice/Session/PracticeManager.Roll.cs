/*
 * Answers the roll through IRollSession: it supplies mode, speed and chord diagrams, has the
 * thumbnail drawn from a laid-out score, and reports when the note names are switched.
 */
namespace Vesk.App.Practice;

// The run as the roll sees it.
public sealed partial class PracticeManager : IRollSession
{
    bool IRollSession.IsPerformance => ModelType != ModelType.Practice;

    float IRollSession.SpeedRatio => vriableSpeed;

    ChordController IRollSession.Diagrams => chordC;

    void IRollSession.OnScoreLaidOut(MusicXML score)
    {
        practiceProccessSliderC.CreateThumbnail(score);
    }

    void IRollSession.OnNoteNamesSwitched(bool on)
    {
        TallyoSender.Send_Click($"{ClickContext}-音名标注");
        SendActionLog(on ? "notation-on" : "notation-off");
    }
}
