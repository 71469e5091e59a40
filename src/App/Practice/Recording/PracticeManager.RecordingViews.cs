using System.Collections;

namespace Vesk.App.Practice;

// What the panel shows while it is filmed.
public sealed partial class PracticeManager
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

    void FindRecordingViews()
    {
        screenRecordingBtn = Node["ScreenRecordingButton"];
        stopScreenRecordingBtn = Node["StopScreenRecordingButton"];
        rerecordingBtn = Node["RerecordingButton"];
        musicCountParent = Node["MusicCount"];
        redPoint = musicCountParent.Require<Image>("redPoint");
        screenRecordingTime = musicCountParent.Require<Text>("ScreenRecordingTime");
        slidingViews = [Sliding("Left", -SlideDistance), Sliding("_BackBtn", -SlideDistance), Sliding("Right", SlideDistance)];

        (Node, float, float) Sliding(string name, float by) => (Node[name], Node[name].X, Node[name].X + by);
    }

    /// <summary>A film begins at the top of the song, so its key leaves while a performance is under way.</summary>
    void OfferRecording()
    {
        var isUnderWay = isPastFirstNote && playToggle.IsOn;
        Node["ScreenRecordingBtnParent"].Active = ModelType == ModelType.Performance && !isUnderWay && !IsGuided;
        AdaptiveRightRectChild();
    }

    void SetPastFirstNote(bool isPast)
    {
        if (isPast == isPastFirstNote)
            return;
        isPastFirstNote = isPast;
        OfferRecording();
    }

    void HideSomeObject(bool isShow)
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

    void ShowRecordingControls(bool isRecording)
    {
        OnControlScreenRecordingButton(!isRecording);
        stopScreenRecordingBtn.Active = musicCountParent.Active = isRecording;
        musicCountParent.Require<Text>("MusicCountTime").Value = CountTime(songLengthInSeconds);
        if (ModelType == ModelType.Performance)
            playToggle.HideMenuGo(!isRecording && !playToggle.IsOn);
    }

    void ShowRecordingTime(float seconds)
    {
        if ((int)seconds != shownSecond)
            screenRecordingTime.Value = CountTime(shownSecond = (int)seconds);
    }

    IEnumerator FlickRedPoint()
    {
        for (redPoint.Enabled = true; ; redPoint.Enabled = !redPoint.Enabled)
            yield return Wait.Seconds(BlinkSeconds);
    }

    void StopRedPoint()
    {
        StopRoutine(nameof(FlickRedPoint));
        redPoint.Enabled = false;
    }
}
