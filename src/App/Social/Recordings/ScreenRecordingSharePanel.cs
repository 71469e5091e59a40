/*
 * Plays one film and shares it as a link. The film comes with PlayRecordMessage after the panel
 * has opened; StartToPlayVideo waits until its file is written, then prepares the player and frees
 * the share button. Sharing stores a still and either reuses an earlier upload or sends the file,
 * whose end reaches EndSending; both ways lead to OfferFilm. Update draws the controls from the
 * player's state, and shownSince decides how long they stay in view.
 */
using System.Collections;
using Vesk.App.Practice;
using Vesk.Protocol;

namespace Vesk.App.Social;

/// <summary>Plays a filmed performance, and shares it as a link to its file.</summary>
public sealed class ScreenRecordingSharePanel : SharingPanel
{
    const string Splash = "default";
    const float ShowSeconds = 5;
    const float DoubleTapSeconds = 1.5f;
    const float CurtainSeconds = 0.5f;

    public VideoPlayer video = null!;
    public Slider videoSlider = null!;
    public Node parent = null!;
    public Node playButton = null!;
    public Node stopButton = null!;

    /// <summary>
    /// An empty film until the message arrives, so that the methods needn't ask for null.
    /// </summary>
    PlayRecordValue film = new();
    double shownSince;
    /// <summary>
    /// Negative infinity means that no first tap is waiting: the distance to it is larger than any
    /// limit.
    /// </summary>
    double tappedAt = double.NegativeInfinity;

    public static string GetVideoPlayTime(double seconds) => PracticeManager.CountTime((float)seconds);

    public override void OnOpen()
    {
        base.OnOpen();
        AudioManager.Instance.StopMusic();
        // Stays off until StartToPlayVideo has found a finished file.
        shareButton.Interactable = false;
        shownSince = Clock.Time;
    }

    public override void OnClose()
    {
        base.OnClose();
        app.canvasManager.SetLoadingSplash(false, Splash);
        AudioManager.Instance.PlayMusic();
    }

    public override void OnBoxOpened() => video.Pause();

    public void OnClickPlayBtn() => video.Play();

    public void OnClickStopBtn() => video.Pause();

    /// <summary>One tap shows the controls, two hold the film or let it go on.</summary>
    public void OnTapVideo()
    {
        shownSince = Clock.Time;
        var isSecond = Clock.Time - tappedAt <= DoubleTapSeconds;
        // Taps at 10 and 11 seconds make a pair, which toggles the film and forgets both, so a
        // third tap at 11.5 counts as a first one again.
        tappedAt = isSecond ? double.NegativeInfinity : Clock.Time;
        if (!isSecond)
            return;
        if (video.IsPlaying)
            video.Pause();
        else
            video.Play();
    }

    public void OnSliderValueChange(float value)
    {
        shownSince = Clock.Time;
        // The slider gives a share of the length: 0.25 of an 80 second film seeks to second 20.
        video.Time = value * video.Duration;
    }

    public void OnClickShareBtn()
    {
        video.Pause();
        // The still is the frame at which the film is held, hence the pause before it.
        AtomicFile.TryWrite(film.StillPath, video.Texture.ToJPG(90));
        var kept = film.Kept;
        // The same user has uploaded this film before, so its stored path is offered again. A film
        // shared under another account is sent anew.
        if (kept.sharedBy == ServerInterface.getUserId())
        {
            OfferFilm(kept.sharedPath);
            return;
        }
        shareButton.Interactable = false;
        app.canvasManager.SetLoadingSplash(true, Splash);
        // Declared on its own so that the success callback can capture it; the callback reads the
        // value at the time it runs.
        var link = "";
        link = Mp4UploadSignUtils.UploadFile(
            film.FilmPath, UploadSignUtils.LengthOf(film.FilmPath), ".mp4", _ => { },
            () => EndSending(link), () => EndSending(null));
    }

    /// <summary>The song below begins again with the recorder armed.</summary>
    public void OnClickRerecordingBtn()
    {
        // Stored rather than passed on, as this panel and the score panel both close before the
        // song begins again.
        StoredSettings.SetString(SongFilming.RecordAgainKey, "true");
        PopMe();
        app.canvasManager.PopPanel(VeskPanel.ScorePanel);
    }

    protected override void OnCreate()
    {
        Listen<PlayRecordMessage>(OnPlayRecordMessage);
        // The length is known only once the player has prepared the film.
        video.Prepared.Add(() => Set("VideoCountTimeText", GetVideoPlayTime(video.Duration)));
        // The film waits while its place is sought.
        var touch = videoSlider.Node.Require<MySlider>();
        touch.downEvent = video.Pause;
        touch.upEvent = PlayUnlessAtEnd;
        video.Failed.Add(reason =>
        {
            AppLog.Warn($"The film can't be played: {reason}");
            Set("ProgressText", StrRes.GetText("994722"));
            Node["ProgressDone"].Active = shareButton.Interactable = false;
        });
    }

    protected override void Update()
    {
        parent.Active = Clock.Time - shownSince < ShowSeconds;
        playButton.Active = !video.IsPlaying;
        stopButton.Active = video.IsPlaying;
        Set("VideoPlayTimeText", GetVideoPlayTime(video.Time));
        // The length is 0 until the film is prepared, which would divide by zero. The slider is
        // set silently, because OnSliderValueChange would seek and keep the controls in view.
        if (video.Duration > 0)
            videoSlider.SetSilently((float)(video.Time / video.Duration));
    }

    protected override void OnShared(PlatformType platform) => new Http_createOneShareActivity
    {
        userId = ServerInterface.getUserId(), lessonId = Fields.NullText, targetDestination = "film",
    }.Send();

    // Play would begin anew there.
    void PlayUnlessAtEnd()
    {
        if (video.Time < video.Duration)
            video.Play();
    }

    void OnPlayRecordMessage(PlayRecordMessage message)
    {
        film = message.film;
        Node["RerecordingButton"].Active = message.isScreenRecording;
        Set("SongName", film.songName);
        Set("NickName", film.author);
        Set("Score", $"{ScoreRules.Hundredths(film.score)}");
        // No tip if nobody is behind.
        Set("Tip", film.beyond == 0 ? "" : StrRes.Format(
            "301305", GlobalData.NameOf(film.instrument), ScoreRules.PercentBehind(film.beyond)));
        ShowRing("Hit", film.hit);
        ShowRing("Rhythm", film.rhythm);
        StartRoutine(StartToPlayVideo());
    }

    IEnumerator StartToPlayVideo()
    {
        Set("ProgressText", StrRes.GetText("995641"));
        Node["ProgressDone"].Active = false;
        var progress = Node["Progress"];
        // The writer is there as long as the file is being made; the bar takes its share of the
        // parent's width, 150 of 600 at a progress of 0.25.
        while (film.Writer is { } writer)
        {
            progress.Width = progress.Parent!.Width * writer.Progress;
            yield return null;
        }
        // The writing has ended without a film. The share button stays off and the player gets no
        // file.
        if (!film.IsMade)
        {
            Set("ProgressText", StrRes.GetText(ScreenRecorder.FailedText));
            yield break;
        }
        progress.Active = false;
        Set("ProgressText", StrRes.GetText("995642"));
        Node["ProgressDone"].Active = true;
        shareButton.Interactable = true;
        video.Url = film.FilmPath;
        video.Prepare();
        // Under an open message box the film is prepared but doesn't start.
        if (!MessageBox.Instance.IsShow)
            video.Play();
        shownSince = Clock.Time;
        // The curtains move by their own width, relative to where they hang: with a width of 400,
        // the left one by -400 and the right one by 400.
        foreach (var (curtain, side) in new[] { (Node["LeftCurtain"], -1), (Node["RightCurtain"], 1) })
            curtain.TweenLocalPosition(new(side * curtain.Width, 0), CurtainSeconds).Relative().Ease(Ease.OutQuad);
    }

    /// <summary>
    /// A null link stands for a failed upload.
    /// </summary>
    void EndSending(string? link)
    {
        if (IsDestroyed)
            return;
        app.canvasManager.SetLoadingSplash(false, Splash);
        shareButton.Interactable = true;
        if (link is null)
        {
            // The failure is put down to a full disk if there is no room for a file of the film's
            // size; otherwise a general text appears.
            Toast.Show(StrRes.GetText(
                Disk.HasNoRoomFor(UploadSignUtils.LengthOf(film.FilmPath)) ? StrRes.GetUniformId(ErrorCodes.DiskFull) : "990055"));
            return;
        }
        film.sharedBy = ServerInterface.getUserId();
        // Just the path is kept, and OfferFilm builds the full link from it. With the user's id
        // beside it, the next share needs no upload.
        film.sharedPath = new Uri(link).AbsolutePath;
        film.Keep();
        OfferFilm(film.sharedPath);
    }

    void OfferFilm(string path)
    {
        var text = StrRes.Format("995644", Names.AsSubject(film.author), film.songName);
        Offer(new ShareContent(IOTools.AddressOf(film.StillPath), UploadSignUtils.LinkTo(path), text));
    }

    void ShowRing(string name, float share)
    {
        // The share runs from 0 to 1 and feeds both the ring and the number in it.
        Node[name].Require<Image>("Ring").FillAmount = share;
        Node[name].Require<Text>("Value").Value = $"{ScoreRules.Hundredths(share)}";
    }

    void Set(string name, string value) => Node.Require<Text>(name).Value = value;
}
