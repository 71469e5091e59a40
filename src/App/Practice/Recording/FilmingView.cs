using System.Collections;

namespace Vesk.App.Practice;

/// <summary>The button that films a performance, and what takes the place of the panel's buttons meanwhile.</summary>
public sealed class FilmingView : SongPart
{
    const float moveTime = 0.2f;
    const float SlideDistance = 1178;
    const float BlinkSeconds = 0.5f;

    Node screenRecordingBtn = null!;
    Node stopScreenRecordingBtn = null!;
    Node rerecordingBtn = null!;
    Node musicCountParent = null!;
    Image redPoint = null!;
    Text screenRecordingTime = null!;
    (Node View, float Home, float Away)[] slidingViews = [];
    Tween? slide;
    int shownSecond = -1;
    bool isPastFirstNote;

    public void OnControlScreenRecordingButton(bool isShow) => screenRecordingBtn.Active = isShow;

    /// <summary>A film begins at the top of the song, so its button leaves while a performance is under way.</summary>
    public void Offer()
    {
        var isUnderWay = isPastFirstNote && Song.playToggle.IsOn;
        Node["ScreenRecordingBtnParent"].Active = Song.ModelType == ModelType.Performance && !isUnderWay && !Song.IsGuided;
        Song.Buttons.AdaptiveRightRectChild();
    }

    public void SetPastFirstNote(bool isPast)
    {
        if (isPast == isPastFirstNote)
            return;
        isPastFirstNote = isPast;
        Offer();
    }

    public void HideSomeObject(bool isShow)
    {
        slide?.Kill();
        var steps = Node.Sequence();
        foreach (var (view, home, away) in slidingViews)
            steps.Insert(0, view.TweenX(isShow ? home : away, moveTime).Linear());
        slide = steps;
        rerecordingBtn.Active = false;
        if (isShow)
            ShowRecordingControls(false);
        else
            steps.OnComplete(() => ShowRecordingControls(true));
    }

    /// <summary>From the first play on, the film can be begun anew.</summary>
    public void OfferAgain() => rerecordingBtn.Active = true;

    public void FlickRedPoint() => RestartRoutine(FlickRedPointCor());

    public void StopRedPoint()
    {
        StopRoutine(nameof(FlickRedPointCor));
        redPoint.Enabled = false;
    }

    public override void OnModeSwitched(bool isPerformance) => Offer();

    protected override void OnCreate()
    {
        screenRecordingBtn = Node["ScreenRecordingButton"];
        stopScreenRecordingBtn = Node["StopScreenRecordingButton"];
        rerecordingBtn = Node["RerecordingButton"];
        musicCountParent = Node["MusicCount"];
        redPoint = musicCountParent.Require<Image>("redPoint");
        screenRecordingTime = musicCountParent.Require<Text>("ScreenRecordingTime");
        slidingViews = [Sliding("Left", -SlideDistance), Sliding("_BackBtn", -SlideDistance), Sliding("Right", SlideDistance)];
        Listen<RollHitMessage>(_ => SetPastFirstNote(true));
        Listen<ToggleValueChangeMessage>(OnToggled);

        (Node, float, float) Sliding(string name, float by) => (Node[name], Node[name].X, Node[name].X + by);
    }

    protected override void Update()
    {
        var second = (int)Song.GetReferenceTime();
        if (musicCountParent.Active && second != shownSecond)
            screenRecordingTime.Value = PracticeManager.CountTime(shownSecond = second);
    }

    void OnToggled(ToggleValueChangeMessage message)
    {
        Offer();
        if (!message.isValue)
            StopRedPoint();
    }

    void ShowRecordingControls(bool isRecording)
    {
        OnControlScreenRecordingButton(!isRecording);
        stopScreenRecordingBtn.Active = musicCountParent.Active = isRecording;
        musicCountParent.Require<Text>("MusicCountTime").Value = PracticeManager.CountTime(Song.songLengthInSeconds);
        if (Song.ModelType == ModelType.Performance)
            Song.playToggle.HideMenuGo(!isRecording && !Song.playToggle.IsOn);
    }

    IEnumerator FlickRedPointCor()
    {
        for (redPoint.Enabled = true; ; redPoint.Enabled = !redPoint.Enabled)
            yield return Wait.Seconds(BlinkSeconds);
    }
}
