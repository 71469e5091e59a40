/*
 * Leads a run of chords from the server's list to a score. OnOpen loads the shapes and the run,
 * OnStart builds two pages that take turns, and startTimer opens the first chord after a short
 * delay. Microphone readings reach UpdateChord, which passes counts to the current page; when that
 * page is done it calls FinishOne, which slides in the next chord or ends in CalcScore.
 * _twoContents[0] is the page in play, and _refreshEnabled is off during the first delay, the
 * slides and the microphone question.
 */
using System.Collections;
using ChordReading = Vesk.Hearing.ChordReading;

namespace Vesk.App.Practice;

/// <summary>One chord after another is to be strummed, with all its strings sounding, against the clock.</summary>
public sealed partial class ChordTrainerPanel : GamePanel
{
    const string EmotionArchive = "base/chordtrainerpanel/emotions";
    const float DefaultTimeLimit = 3;
    const float NarrowestPage = 1920;
    const float ProgressMargin = 195;
    const float FirstChordDelay = 1.5f;
    const float SlideSeconds = 0.3f;

    readonly string exampleBundlePath = $"{GlobalData.CurrentInstrument}/chordtrainerpanel/example";

    Archive? emotionBundle;
    Archive? bundle;
    JsonTree ChordsData = new();
    JsonTree BaseMidi = new();
    List<JsonTree> chordsFromServer = [];
    float TIME_LIMIT;

    /// <summary>The page in view, and the one that waits to its right.</summary>
    Content[] _twoContents = [];
    Text hint = null!;
    Node hearsNothing = null!;
    int _currIdx;
    int _allScore;
    int _skipCount;
    bool _refreshEnabled;
    bool isInit;
    bool hasScoreResult;

    public static ChordTrainerPanel? tranierPanelInstance => Stage.Current.Live<ChordTrainerPanel>();

    public Content CurrentPage => _twoContents[0];

    /// <summary>Whether a strum would count now.</summary>
    public bool IsListening => _refreshEnabled && CurrentPage.IsListening && !MessageBox.Instance.IsShow;

    float intervalX => Math.Max(NarrowestPage, Node.Width);

    public override void OnOpen()
    {
        emotionBundle = ResLoader.LoadABWithDependencies(EmotionArchive);
        bundle = ResLoader.LoadABWithDependencies(exampleBundlePath);
        var shapes = JsonTree.Parse(bundle?.Load<TextAsset>("ChordsTemp")?.Text ?? "");
        ChordsData = shapes["Chords"];
        BaseMidi = shapes["BaseMidi"];

        var run = (app.canvasManager.getParam() ?? new JsonTree())["payload"]["payload"];
        // HasShape looks in ChordsData and BaseMidi, so both must be set first. The dropped
        // entries count nowhere: progress, skip penalty and score use the shortened list.
        chordsFromServer = [.. run["chords"].Where(HasShape)];
        var seconds = run["timer"].AsFloat;
        TIME_LIMIT = seconds > 0 ? seconds : DefaultTimeLimit;
    }

    public override void OnClose()
    {
        if (!hasScoreResult)
            ScoreFunnel.Abandon();
        MobileBridgeUtils.EndChord();
        ResLoader.UnloadBundle(EmotionArchive);
        ResLoader.UnloadBundle(exampleBundlePath);
    }

    /// <summary>The row of picks, and the count beside it.</summary>
    public override void RefreshView()
    {
        Node.Require<Text>("_progress/_indexTxt").Value = $"{_currIdx + 1}/{chordsFromServer.Count}";
        for (var chord = 0; chord < chordsFromServer.Count; chord++)
            Node[$"_progress/{chord}/fg"].Active = chord <= _currIdx;
    }

    public override void Again()
    {
        // The page must hold the first chord before its pitches are sent. In the first run
        // onPermission sends them instead.
        InitFirstChord();
        ListenForCurrentChord();
    }

    protected override void OnStart()
    {
        base.OnStart();
        hint = Node["Hint"].GetBelow<Text>()!;
        hearsNothing = Node["HearsNothing"];
        // Without chords no pages are made. _refreshEnabled stays false, so IsListening in Update
        // returns before it reads the empty _twoContents.
        if (chordsFromServer.Count == 0)
        {
            backBtn_Click();
            return;
        }
        Node["GuitarStrings"].Active = GlobalData.IsGuitar;
        Node["UkuleleStrings"].Active = GlobalData.IsUkulele;
        MakePages();
        // RefreshView, called by InitFirstChord, looks up a pick for each chord by name, so the
        // row must be complete by then.
        MakeProgressRow();
        InitFirstChord();
        PlatformCommunication.GetInstance().CheckPermission(Node.Name, onPermission, PermissionUtils.Microphone);
    }

    // Whoever pulls the microphone out, or has muted it, would strum in vain.
    protected override void Update()
    {
        var isOverdue = IsListening && CurrentPage.IsOverdue;
        hint.Value = StrRes.GetText(isOverdue ? "993604" : "993603");
        hearsNothing.Active = isOverdue && PeluAU.Engine.HearsNothing;
        if (!isInit || !IsListening || PeluAU.Engine.HasMicrophone)
            return;
        // Makes IsListening false, so the next frame does not ask again; GoOn turns it on once a
        // microphone is found.
        _refreshEnabled = false;
        SystemQuestion.AwaitMicrophone(found: GoOn, givenUp: backBtn_Click);
    }

    bool HasShape(JsonTree entry)
    {
        var isKnown = getChordTemp(entry["chord"].Text) is not null;
        if (!isKnown)
            AppLog.Warn($"The chord trainer has no shape for \"{entry["chord"].Text}\".");
        return isKnown;
    }

    TrainerShape? getChordTemp(string name) =>
        ChordsData.FirstOrDefault(shape => shape["name"].Text == name) is { } found ? TrainerShape.Read(found, BaseMidi) : null;

    void MakePages()
    {
        var first = Node["_content"];
        var second = first.Clone(Node);
        second.SiblingIndex = first.SiblingIndex;
        second.Active = false;
        _twoContents = [first.Require<Content>(), second.Require<Content>()];
    }

    void MakeProgressRow()
    {
        var row = Node["_progress"];
        for (var chord = 1; chord < chordsFromServer.Count; chord++)
        {
            var pick = row["0"].Clone(row);
            pick.Name = $"{chord}";
            pick.SiblingIndex = chord;
        }
        Layout.Rebuild(row);
        Node["_progressBk"].Width = Layout.PreferredWidth(row) + ProgressMargin;
    }

    void onPermission(string state)
    {
        // The answer can arrive after the panel is gone.
        if (IsDestroyed)
            return;
        if (state != PermissionUtils.SUCCESS)
        {
            backBtn_Click();
            return;
        }
        MobileBridgeUtils.InitChord(UpdateChord);
        ListenForCurrentChord();
        isInit = true;
    }

    void GoOn()
    {
        // The new pitches go out before the flag is set, so that no strum is counted against the
        // chord before.
        ListenForCurrentChord();
        _refreshEnabled = true;
    }

    void ListenForCurrentChord() => MobileBridgeUtils.SetChordPithes(CurrentPage.currChordMidi);

    void UpdateChord(ChordReading reading)
    {
        // The calculator is fed even while the page does not listen; its counts are then dropped.
        if (MobileBridgeUtils.GetCaculator()?.ProcessChord(reading) is { } counts && IsListening)
            CurrentPage.refreshProgress(counts);
    }

    void InitFirstChord()
    {
        _refreshEnabled = false;
        _allScore = 0;
        _skipCount = 0;
        setCurrIdx(0);
        CurrentPage.Init(0);
        RestartRoutine(startTimer());
    }

    IEnumerator startTimer()
    {
        yield return Wait.Seconds(FirstChordDelay);
        _refreshEnabled = true;
        CurrentPage.StartTimer();
    }

    void setCurrIdx(int chord)
    {
        _currIdx = chord;
        RefreshView();
    }

    void AddScore(int points) => _allScore += points;

    /// <summary>
    /// In a run of 10 chords the first two skips cost 80 each, the third 40 and each later one 10.
    /// In a run of 3, even the first costs 10, since 10 is above 9.
    /// </summary>
    void CountSkip() => AddScore(-TrainerRules.SkipPenalty(++_skipCount, chordsFromServer.Count));

    void FinishOne()
    {
        _refreshEnabled = false;
        if (_currIdx >= chordsFromServer.Count - 1)
        {
            CalcScore();
            return;
        }
        setCurrIdx(_currIdx + 1);
        var leaving = _twoContents[0];
        var coming = _twoContents[1];
        coming.Node.X = intervalX;
        coming.Node.Active = true;
        coming.Init(_currIdx);
        leaving.LeaveNeck();
        leaving.Node.TweenX(-intervalX, SlideSeconds);
        // The pages swap places once the slide is over. GoOn must come after the swap, because it
        // sends the pitches of CurrentPage; until it sets _refreshEnabled, the new timer adds no
        // time.
        coming.Node.TweenX(0, SlideSeconds).OnComplete(() =>
        {
            _twoContents = [coming, leaving];
            leaving.Node.Active = false;
            coming.StartTimer();
            GoOn();
        });
    }

    void CalcScore()
    {
        // The average per chord, cut to a whole number within 0 to 100: nine perfect chords and
        // one skip in a run of ten give (900 - 80) / 10 = 82.
        score = TrainerRules.Score(_allScore, chordsFromServer.Count);
        Playground.SendGameScoreToServer((int)score);
        OpenScorePanel();
        // OnClose reads this to tell a finished run from an abandoned one.
        hasScoreResult = true;
    }
}
