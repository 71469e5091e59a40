using Vesk.Hearing;

namespace Vesk.App.Tuner;

/// <summary>Leads the microphone's readings to the strings, the gauge and the level meter, in automatic or manual mode.</summary>
public sealed partial class TunerManager : VeskElement
{
    const float matchDuration = 0.5f;
    const float DeadTimeAfterSwitch = 1;
    const float KnobTravel = 30;

    // Readings that are skipped after a string is tuned, because the microphone hears the chime.
    const int maxPassTime = 50;

    // The first of these readings: nobody can have plucked the next string yet.
    const int PassTimeBeforePluck = 20;

    // Readings that are skipped after the end of any other sound of the app, since the room still echoes.
    const int PassTimeOfSound = 30;

    const float SecondsToPluck = 10;

    static readonly Color AutomaticColor = Color.Rgb(0xBE3C38);
    static readonly Color ManualColor = Color.Rgb(0x2F4A96);

    readonly LastingTone lastingTone = new();
    readonly bool[] logMatchPitch = new bool[6];
    MatchVC matchView = null!;
    MicStatus micStatus = null!;
    Node hearsNothing = null!;
    Toggle switchToggle = null!;
    Note? manualNote;
    bool isInit;
    float showTime = 0.5f;
    float matchTimer = matchDuration;
    int passTime;
    long pitchStartTime;
    int lastIndex = -1;
    float waited;

    public static TunerManager? instance => Stage.Current.Live<TunerManager>();

    /// <summary>The musicality course has no instrument of its own; its learners tune the one that they had last.</summary>
    public static bool TunesGuitar => GlobalData.StringInstrument == Instrument.Guitar;

    public GuitarHeadVC guitarHead { get; private set; } = null!;

    public Node hintRTF { get; private set; } = null!;

    public Text hintText { get; private set; } = null!;

    /// <summary>The tuner finds out by itself which string is played.</summary>
    public bool IsAutomatic { get; private set; } = true;

    /// <summary>Six strings were tuned in this visit.</summary>
    public bool TunedSixStrings => !logMatchPitch.Contains(false);

    public static TunerManager? GetInstance() => instance;

    public void RecordPermissionCallback(string state)
    {
        if (IsDestroyed)
            return;
        isInit = state == PermissionUtils.SUCCESS;
        waited = 0;
        if (isInit)
            PeluAU.InitTuner(UpdateTuner);
        else
            returnBack();
    }

    public void EndTuner()
    {
        isInit = hearsNothing.Active = false;
        PeluAU.EndTuner();
    }

    public void returnBack() => Node.Require<TunerPanel>().OnBackButtonClick();

    public void OnSwitchToggleValueChange()
    {
        guitarHead.Reset();
        matchView.Reset();
        matchView.isStartTuner = false;
        IsAutomatic = switchToggle.IsOn;
        manualNote = null;
        showTime = DeadTimeAfterSwitch;
        ShowMode();
        if (IsAutomatic)
            LeaveGuidesForAutomatic();
        else
            GuideManualTuning();
        new LogRequest(TunerPanel.DurationLog).set("target", IsAutomatic ? "automatic" : "manual").send();
    }

    public void OnClickNote(Note note)
    {
        if (IsAutomatic)
            return;
        FinishManualGuide();
        manualNote?.ResetNote();
        manualNote = note;
        lastingTone.Ignore();
        guitarHead.LetGo();

        // The walk through all strings goes on by itself, and lets the gauge shine a moment longer.
        if (!haveGuide1)
            matchView.Reset();
        note.Select();
    }

    /// <summary>Times a string from its first reading to the moment it is tuned.</summary>
    public void logEmitor(Note note, bool isMatched)
    {
        if (isMatched)
            passTime = maxPassTime;
        var now = Clock.Now.ToUnixTimeMilliseconds();
        var number = note._string_Num;
        if (pitchStartTime == 0 || number != lastIndex)
        {
            pitchStartTime = now;
            lastIndex = number;
            return;
        }
        if (!isMatched || !note.isMatched)
            return;

        var duration = now - pitchStartTime;
        logMatchPitch[number - 1] = true;
        pitchStartTime = 0;
        MobileLogUtils.Log($"match my Log = {duration};;; index = {number}");
        new LogRequest("tunerSingleDuration").set("index", number).set("duration", duration).set("flag", $"{IsAutomatic}").send();
        TallyoSender.Send_Click($"tunerSingleDuration-{number}-{duration}-{IsAutomatic}");
    }

    protected override void OnCreate()
    {
        var head = Node["InstrumentMt"].ActiveOnly(TunesGuitar ? "GuitarHead" : "UkuleleHead")!;
        head.MoveToBack();
        guitarHead = head.Require<GuitarHeadVC>();
        matchView = Node.Require<MatchVC>("MatchView");
        micStatus = Node.Require<MicStatus>("MicStatus");
        hearsNothing = Node["HearsNothing"];
        switchToggle = Node.Require<Toggle>("Switch");
        hintRTF = Node["HintRTF"];
        hintText = hintRTF.Require<Text>("Background/Text");
        Node.Require<Text>("Title").Value = StrRes.GetText(TunesGuitar ? "990501" : "990502");
        ShowMode();
    }

    protected override void OnStart() =>
        PlatformCommunication.GetInstance().CheckPermission(Node.Name, RecordPermissionCallback, PermissionUtils.Microphone);

    protected override void Update()
    {
        // A film needs no microphone.
        if (!isInit || FullScreenVideo.Current != null)
            return;
        waited += Clock.DeltaTime;
        hearsNothing.Active = waited > SecondsToPluck && PeluAU.Engine.HearsNothing;
        if (PeluAU.Engine.HasMicrophone)
            return;
        EndTuner();
        PermissionUtils.AskPermission(Node.Name, nameof(RecordPermissionCallback), PermissionUtils.Microphone);
    }

    // The timers lose a frame's time for each reading. A video that shows how to tune must not tune the strings.
    void UpdateTuner(TunerReading reading)
    {
        if (!isInit || FullScreenVideo.Current != null)
            return;
        if (showTime > 0)
        {
            showTime -= Clock.DeltaTime;
            return;
        }

        micStatus.SetMicStatus(reading.Volume);
        if (app.audioManager.sfxSource.IsPlaying)
            passTime = Math.Max(passTime, PassTimeOfSound);
        if (passTime == 0)
            Match(lastingTone.Filter(reading));
        else if (--passTime <= maxPassTime - PassTimeBeforePluck)
            lastingTone.Filter(reading); // It notices a pluck behind the chime.
        else if (IsLeftByChime(reading.Midi))
            lastingTone.Ignore(reading);
    }

    // The chime leads the tuner to its own pitch, and from there to any string that still rings and shares an overtone with it.
    bool IsLeftByChime(float midi) => midi > 0 && manualNote != null && Math.Abs(midi - manualNote.midiPitch) > 1;

    void Match(TunerReading reading)
    {
        var note = IsAutomatic
            ? guitarHead.MatchNotes(reading.Midi, reading.Salience)
            : guitarHead.MatchNotes(manualNote, reading.Midi, reading.Salience);
        if (note != null)
        {
            var target = manualNote ?? note;
            if (note == target && GuitarHeadVC.IsLowG(note.getPitch))
                ShowLowG();
            else if (note != target && note.IsNearlyTuned)
                matchView.ShowOther(note, target);
            else
                matchView.EvalMatch(target, note);
            logEmitor(target, false);
            matchTimer = matchDuration;
            return;
        }

        if (matchTimer > 0 && (matchTimer -= Clock.DeltaTime) <= 0)
        {
            if (IsAutomatic)
                guitarHead.Reset();
            matchView.Reset();
        }
        manualNote?.Select();
    }

    void ShowMode()
    {
        var track = switchToggle.Node.Require<Image>("bg_image");
        track.Color = IsAutomatic ? AutomaticColor : ManualColor;
        track.Node[0].X = IsAutomatic ? -KnobTravel : KnobTravel;
        switchToggle.Node.Require<Text>("Label").Value = StrRes.GetText(IsAutomatic ? "301004" : "301005");
        hintText.Value = StrRes.GetText(IsAutomatic ? "301916" : "301917");
    }
}
