/*
 * Gives access to the panel's components and answers the roll through IRollSession. Each component
 * is looked up at its first reading and then kept, so no set-up step has to come first, but the
 * Node must hold the component by that time. Several properties only pass on what a component such
 * as Guides, Videos or Filming knows, so that state is changed there and not here.
 */
using Vesk.App.Notation;
using Vesk.App.Start;

namespace Vesk.App.Practice;

// What the panel consists of, and what other screens and scripts read of it here.
public sealed partial class PracticeManager : IRollSession
{
    // Left here for the screens that share a performance.
    public string recordPath = "";
    public UploadState uploadState;
    public string pageUrl = "";
    public string title = "";
    public string msg = "";
    public string imgUrl = "";
    public string imagePath = "";
    public long imageLength;

    /// <summary>The film of the last run; null if it wasn't filmed.</summary>
    public PlayRecordValue? film;

    /// <summary>
    /// Gathered once: a SongPart added below Node after the first reading won't be in the list.
    /// </summary>
    List<SongPart> parts => field ??= Node.GetAllBelow<SongPart>();

    /// <summary>
    /// The backing field is null until the first reading, which fills it; later readings don't
    /// search again. The properties below work the same way, and those with a name look for that
    /// node.
    /// </summary>
    public PracticePanel practicePanel => field ??= Node.Require<PracticePanel>();

    public PlayToggle playToggle => field ??= Node.Require<PlayToggle>("PlayToggle");

    public LoadingImage loadingImage => field ??= Node.Require<LoadingImage>("_LoadingImage");

    public TablatureViewController tablatureVC => field ??= Node.Require<TablatureViewController>("TablatureView");

    public ChordController chordC => field ??= Node.Require<ChordController>("_ChordChart");

    public LyricManager lyricManager => field ??= Node.Require<LyricManager>();

    public Slider performProccessSlider => field ??= Node.Require<Slider>("_PerformProccessSlider");

    public SliderController practiceProccessSliderC => field ??= Node.Require<SliderController>("_PracticeProccessSlider");

    public SongLoader Loader => field ??= Node.Require<SongLoader>();

    public SongPlace Place => field ??= Node.Require<SongPlace>();

    public SongCountDown CountDown => field ??= Node.Require<SongCountDown>();

    public SongGuides Guides => field ??= Node.Require<SongGuides>();

    public SongVideos Videos => field ??= Node.Require<SongVideos>();

    public SongButtons Buttons => field ??= Node.Require<SongButtons>();

    public SongFilming Filming => field ??= Node.Require<SongFilming>();

    public SongSound Sound => field ??= Node.Require<SongSound>();

    public SongLogs Logs => field ??= Node.Require<SongLogs>();

    /// <summary>Where the last run's film lies; empty while it is being made.</summary>
    public string videoUrl => film is { IsMade: true } made ? made.url : "";

    public bool haveGuide => Guides.haveGuide;

    /// <summary>The band waits for each note.</summary>
    public bool IsGuided => Guides.IsGuided;

    public List<Json_LessonGuidesVideo> guidesVideo => Videos.guidesVideo;

    public bool isScreenRecording => Filming.isScreenRecording;

    /// <summary>
    /// True for None as well, so before a mode is chosen the roll is told of a performance, whereas
    /// SetModelType treats None as practice.
    /// </summary>
    bool IRollSession.IsPerformance => ModelType != ModelType.Practice;

    /// <summary>
    /// Playing isn't judged while the guides have the learner only listen.
    /// </summary>
    bool IRollSession.IsJudged => !Guides.OnlyListens;

    /// <summary>
    /// The ratio that AdjustSpeed last gave to the engine, so the roll and the sound go by the same
    /// figure.
    /// </summary>
    float IRollSession.SpeedRatio => vriableSpeed;

    ChordController IRollSession.Diagrams => chordC;

    public void LatencyMeasureFinish() => practicePanel.GetLatencyFinish();

    public void LatencyMeasureNoFinish() => practicePanel.GetLatencyNoFinish();

    /// <summary>
    /// An explicit interface member can't be called by its plain name, so the GameOver below is the
    /// class's own method and not a call of itself.
    /// </summary>
    void IRollSession.GameOver()
    {
        // Set before GameOver runs, so that it can be read there; BeginPass clears it when the
        // next pass starts.
        HasBrokenOff = true;
        GameOver();
    }

    void IRollSession.OnScoreLaidOut(MusicXML score) => practiceProccessSliderC.CreateThumbnail(score);

    /// <summary>
    /// Reports the switch to the analytics and the log server; it doesn't change the marks.
    /// </summary>
    void IRollSession.OnNoteNamesSwitched(bool on)
    {
        TallyoSender.Send_Click($"{SongLogs.ClickContext}-音名标注");
        Logs.SendActionLog(on ? "notation-on" : "notation-off");
    }
}
