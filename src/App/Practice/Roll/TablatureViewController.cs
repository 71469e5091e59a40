using System.Collections;
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>
/// The note roll: lays a score out as a strip with a lane for each string, and moves it past the time line in step with the song.
/// Positions called "roll" are measured along that strip.
/// </summary>
public sealed partial class TablatureViewController : VeskElement
{
    /// <summary>Real seconds that a note may be early or late.</summary>
    public const float precision = 0.2f;

    const float beatMinWidth = 204;
    const float UnloadedQuarterWidth = 150;

    // The roll keeps a smooth clock of its own. Each frame it makes up a share of its drift, and beyond the threshold it jumps.
    const double threshold = 0.1;
    const float CatchUpShare = 0.2f;

    readonly List<Measure> measure_bgsArray = [];
    Node measures_bgsRTF = null!;
    Node brokenChordBgRTF = null!;
    Node trailLayer = null!;
    Node timeLineRTF = null!;
    NoteBall noteBall = null!;
    Capo capo = null!;
    PracticeModelScore practiceModelScore = null!;
    float audioTime;

    public IRollSession Session { get; private set; } = null!;

    public PracticeParts Parts { get; } = new();

    public Node measures_rollsRTF { get; private set; } = null!;

    public MusicXML musicData { get; private set; } = null!;

    public float songLengthInSeconds { get; private set; }

    public float timeLinePosX { get; private set; }

    public float quarterNoteWidth { get; private set; } = UnloadedQuarterWidth;

    public float beatWidth { get; private set; }

    public float measureWidth { get; private set; }

    public float musicWidth { get; private set; }

    public float measureValueInMusicWidth => musicWidth > 0 ? measureWidth / musicWidth : 0;

    public float beatValueInMusicWidth => musicWidth > 0 ? beatWidth / musicWidth : 0;

    /// <summary>Units a song second; 0 until the song's length is known.</summary>
    public float speed { get; private set; }

    /// <summary>The second of the song that the picture shows.</summary>
    public float playedTime { get; private set; }

    /// <summary>Half the width of the detection window; while it is 0 nothing is judged.</summary>
    public float precisionWidth { get; private set; }

    public bool isShowNoteName { get; private set; }

    public float leftScreenToRollPosX => speed * playedTime;

    public float timeLineToRollPosX => timeLinePosX + leftScreenToRollPosX;

    public float startDetectPosX => timeLineToRollPosX + precisionWidth;

    public float endDetectPosX => timeLineToRollPosX - precisionWidth;

    /// <exception cref="ScoreFormatException">The text is no score.</exception>
    public void LoadSongXml(string xmlContent)
    {
        var score = new MusicXML(xmlContent);
        Clear();
        musicData = score;
        Scores = NoteScoreStore.For(score.noteTotalCount, GlobalData.CurrentInstrument, GlobalData.IsIntermediate);
        SetPracticeBGImageByLossScore(false);
        if (score.capo != 0)
            capo.SetCapo(score.capo);
        AppLog.Info($"当前歌曲的最大division的值为：{score.maxDivisions}");
        quarterNoteWidth = Node.Width / 7 * 60 / score.per_minute;
        InitMeasures();
        AppLog.Info($"*******************-------音符总数   =   {score.noteTotalCount}");
        LocateNotes();
        PrepareLabels();
        Session.OnScoreLaidOut(score);
    }

    /// <summary>Stretches the strip to the real length of the backing track.</summary>
    public void OnAudioReady(float timeLength)
    {
        songLengthInSeconds = timeLength;
        speed = musicWidth / timeLength;
        isShowNoteName = SongSettings.NoteNames.IsOn;
    }

    /// <param name="refPlaybackTime">The engine's position.</param>
    /// <param name="isStartTime">The run begins anew there.</param>
    public void MoveScore(float refPlaybackTime, bool isStartTime)
    {
        if (speed <= 0)
            return;
        var glided = playedTime + Clock.DeltaTime * Session.SpeedRatio;
        var drift = refPlaybackTime - glided;
        var jumps = isStartTime || !Session.IsPlaying() || refPlaybackTime < audioTime || Math.Abs(drift) > threshold;
        playedTime = jumps ? refPlaybackTime : glided + drift * CatchUpShare;
        audioTime = refPlaybackTime;
        if (isStartTime)
        {
            ClearNotes();
            SetPracticeBGImageByLossScore(false);
        }
        else if (jumps)
        {
            RenewOpenRequests();
        }
        SetBgsPos(-leftScreenToRollPosX);
        UpdateView();
    }

    public void CalculatePrecisionWidth(float vriableSpeed) => precisionWidth = speed * precision * vriableSpeed;

    public void SetIsShowNoteName()
    {
        SongSettings.NoteNames.IsOn = isShowNoteName = !isShowNoteName;
        Session.OnNoteNamesSwitched(isShowNoteName);
    }

    /// <summary>The second of the song at which a point of the strip is under the time line.</summary>
    public float TimeAt(float rollX) => (rollX - timeLinePosX) / speed;

    public Node CracteObject(Node parent, string name) => Parts.Create(parent, name);

    public Node GetNoteBall() => noteBall.Node;

    public Node GetTimeLine() => timeLineRTF;

    public void Clear()
    {
        quarterNoteWidth = UnloadedQuarterWidth;
        speed = 0;
        playedTime = 0;
        audioTime = 0;
        Scores = new(0);
        ClearNotes();
        measures_bgsRTF.DestroyChildren();
        measure_bgsArray.Clear();
        SetBgsPos(0);
    }

    protected override void OnCreate()
    {
        Session = Node.GetAbove<IRollSession>() ?? throw new InvalidOperationException("The roll has no session above it.");
        measures_bgsRTF = Node["_Measures_bgs"];
        brokenChordBgRTF = Node["_BrokenChordBgs"];
        measures_rollsRTF = Node["_Measures_rolls"];
        trailLayer = Node["Trail"];
        timeLineRTF = Node["_TimeLine"];
        timeLinePosX = timeLineRTF.X;
        noteBall = Node.Require<NoteBall>("_NoteBall");
        capo = Node.Require<Capo>("_CAPO");
        practiceModelScore = Node.Require<PracticeModelScore>("_Practice_Score");
        bgMaskImage = Node.Require<Image>("_BgMask");
        Node["GuitarNut"].Active = GlobalData.IsGuitar;
        Node["UkuleleNut"].Active = GlobalData.IsUkulele;
        StartRoutine(Preload());
    }

    IEnumerator Preload()
    {
        Parts.Stock(measures_rollsRTF, Roll.Template, 100);
        foreach (var sprite in (Sprite?[])[miss, ok, good, perfect, .. bgSprites])
            sprite?.Texture.DecodeAhead();
        yield return null;
        Parts.Stock(trailLayer, LocusBall.Template, 400);
        Parts.Stock(measures_rollsRTF, RollPoint.Template, RollPoint.Stock);
        Parts.Stock(brokenChordBgRTF, BrokenChord.Template, 10);
    }

    void InitMeasures()
    {
        var beatMaxWidth = Node.Width / 6;
        var written = quarterNoteWidth * 4 / musicData.beatType;
        beatWidth = written > beatMaxWidth ? beatMaxWidth : Math.Max(written, beatMinWidth);
        if (beatWidth != written)
            AppLog.Info(written > beatMaxWidth ? "*********************超过最大宽度" : "*********************低于最小宽度");
        AppLog.Info($"*********************当前通过一屏的时间：{Node.Width / beatWidth * musicData.BeatSeconds}");
        measureWidth = musicData.beats * beatWidth;
        musicWidth = musicData.GetMeasureCount() * measureWidth;
        PlaceMeasures(0);
    }

    /// <summary>The frames leapfrog; there are as many as the window needs, also after it was made wider.</summary>
    void PlaceMeasures(int measure_index)
    {
        while ((measure_bgsArray.Count - 2) * measureWidth <= Node.Width - timeLinePosX)
        {
            var frame = CracteObject(measures_bgsRTF, "Measure_bg").Require<Measure>();
            frame.Node.Name += measure_bgsArray.Count;
            frame.Init(this);
            measure_bgsArray.Add(frame);
        }
        for (var i = 0; i < measure_bgsArray.Count; i++)
            measure_bgsArray[i].SetLocalPosition(i - 1 + measure_index);
    }

    void SetBgsPos(float posX) => measures_bgsRTF.X = brokenChordBgRTF.X = trailLayer.X = measures_rollsRTF.X = posX;

    void UpdateView()
    {
        var measure_index = (int)(leftScreenToRollPosX / measureWidth);
        capo.Node.Active = measure_index <= 0 && musicData.capo != 0;
        PlaceMeasures(measure_index);
        UpdateWindow();
        UpdateNoteBallPosAndShowHarmony();
    }

    /// <summary>Shapes every label of the song now: doing it as a block scrolls in could cost that frame its turn.</summary>
    void PrepareLabels()
    {
        foreach (var note in musicData.allNotes)
            Roll.PrepareLabels(note);
        foreach (var harmony in musicData.harmonyList)
            ChordLook.Of(harmony);
    }
}
