using System.Collections;
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.App.Notation;

/// <summary>Reading a song's sheet while its track plays, without being judged.</summary>
public sealed partial class TablaturePanel : Panel
{
    internal const string LogTag = "tabView";
    const string PageName = "歌曲读谱模式";

    public Text songName = null!;
    public Node playImage = null!;
    public Node menuBgGameGo = null!;
    public Toggle toggle = null!;

    TabView tabView = null!;
    CountDownDial countDownBG = null!;
    float seekToTime;
    bool isPlaying;
    bool isEnd;

    VeskPractice? practice => app.playgroundManager.GetLessonData() as VeskPractice;

    public override void OnOpen()
    {
        SongReports.SendPageBegin(PageName);
        SlideSettings(0);
        ShowFavorite();
        InitTab();
        Node.Add<PlayedTime>().Count(practice?.id, "Tablature", IsPlaying);
    }

    public override void OnBoxOpened() => toggle.IsOn = false;

    public override void OnClose()
    {
        SongReports.SendPageEnd(PageName);
        ShowSplash(false);
        PeluAU.EndExercise();
    }

    public bool IsPlaying() => isPlaying;

    public float GetPlayTime() => PeluAU.GetElapsedFrames();

    /// <summary>The next play starts there.</summary>
    public void SeekTime(float time) => seekToTime = time;

    public void AdjustSpeed(float speedValue) => PeluAU.SetRatio(speedValue);

    public void Play()
    {
        if (!mp3ClipReady)
            return;
        if (seekToTime == 0)
            tabView.ResetContent();
        PeluAU.SeekPlay(seekToTime);
        Logger.Log(LogTag, $"当前播放时间：{seekToTime}");
        isEnd = false;
        isPlaying = true;
    }

    public void Pause()
    {
        StopRoutine(nameof(CountDownCor));
        countDownBG.Cancel();
        if (!isPlaying)
            return;
        Stop();
        seekToTime = isEnd ? 0 : GetPlayTime();
    }

    public void Stop()
    {
        PeluAU.Stop();
        isPlaying = false;
    }

    public void ToggleValueChange(bool isOn)
    {
        Logger.Log(LogTag, $"当前Toggle的状态：{isOn}");
        if (!isOn)
            Pause();
        else if (seekToTime != 0 && Switch(CountDownSwitch).IsOn)
            StartRoutine(CountDownCor());
        else
            Play();
        menuBgGameGo.Active = playImage.Active = !isOn;
        SlideSettings(isOn ? SettingsAwayY : 0);
    }

    public void OnClickAgain()
    {
        seekToTime = 0;
        toggle.IsOn = true;
    }

    public void OnClickPerform() => app.canvasManager.SwitchPanel(VeskPanel.PracticePanel);

    public void OnClickTuner()
    {
        TallyoSender.Send_Entry(TallyoEventID.Tuner, "歌曲页面进入");
        SongPlace.SheetTime = seekToTime;
        app.canvasManager.SwitchPanel(VeskPanel.TunerPanel);
    }

    public void ReturnBack() => app.playgroundManager.LeaveLesson();

    public void SelectFavorite() => SongReports.ToggleFavorite(practice, ShowFavorite);

    protected override void OnCreate()
    {
        base.OnCreate();
        ShowSplash(true);
        tabView = Node.Require<TabView>();
        countDownBG = Node.Require<CountDownDial>("countDownBG");
        if (SongPlace.IsPractising)
            Node["Menu/Perform"].GetBelow<Text>()!.Value = StrRes.GetText("301208");
        Node.Require<Image>("ChangeColor").Color = PracticePalette.Current.practiceModelBgColor;
    }

    protected override void Update()
    {
        if (!isPlaying || !(isEnd || GetPlayTime() + Clock.FixedStep > songLengthInSeconds))
            return;
        isEnd = true;
        toggle.IsOn = false;
    }

    protected override void OnPause(bool paused)
    {
        if (paused)
            Pause();
        else if (toggle.IsOn)
            Play();
    }

    IEnumerator CountDownCor()
    {
        yield return countDownBG.Run();
        Play();
    }

    void ShowSplash(bool isShown) => app.canvasManager.SetLoadingSplash(isShown, "default");

    void ShowFavorite() => Node["favoriteTrueImg"].Active = practice is { isFavorited: true };
}
