using System.Collections;

namespace Vesk.App.Guidance;

// The button that shows how the note is played.
public sealed partial class GuidanceTip
{
    const float ReminderSeconds = 30;

    // The latest speaker's sound has begun in the microphone by then.
    const double HeardSeconds = 1;

    public AudioClip? videoBtnClip;

    // Null until the server has answered; empty when there is no video.
    string? videoUrl;

    (double Time, double Silence) pulse;

    /// <summary>Seconds since a note was played. The button's own sound, heard by the microphone too, is none.</summary>
    public double Silence
    {
        get
        {
            var silence = PeluAU.Engine.Silence;
            var sincePulse = Clock.RealTime - pulse.Time;
            return silence <= sincePulse && silence > sincePulse - HeardSeconds ? sincePulse + pulse.Silence : silence;
        }
    }

    public bool IsVideoUrlNull() => string.IsNullOrEmpty(videoUrl);

    public void VideoButtonClick()
    {
        GuideFunnel.SongVideo.Send();
        app.audioManager.PlaySFXOnClickFunItem();
        // The address from the beginning works for half an hour, and the song may have waited longer for its learner.
        RequestVideo().Send(reply =>
        {
            if (!IsDestroyed)
                RestartRoutine(PlayVideoAsync(reply.protectedUrl));
        });
    }

    static Http_videoWithProtectedURL RequestVideo() => new()
    {
        navigationVideoMode =
            !GlobalData.IsGuitar ? "UkulelePrimary" : GlobalData.IsIntermediate ? "GuitarIntermediate" : "GuitarPrimary",
    };

    void LoadUrl() => RequestVideo().SendQuietly(address => videoUrl = address);

    // The song is paused meanwhile, or the microphone would take the teacher's notes for the learner's.
    IEnumerator PlayVideoAsync(string url)
    {
        var wasPlaying = practiceManager.playToggle.IsOn;
        practiceManager.playToggle.SetValue(false);
        practiceManager.Videos.SetPeluAU_SetAudioSession();
        app.PlayVideo(url);
        yield return Wait.While(() => FullScreenVideo.Current != null);
        practiceManager.Videos.StopPeluAU_SetAudioSession();
        practiceManager.playToggle.SetValue(wasPlaying);
    }

    void ResetVideoDelay() => RestartRoutine(Delay());

    IEnumerator Delay()
    {
        yield return Wait.Seconds(ReminderSeconds);
        PulseVideoButton();
    }

    void PulseVideoButton()
    {
        if (IsVideoUrlNull())
            return;
        pulse = (Clock.RealTime, Silence);
        app.audioManager.PlaySFX(videoBtnClip);
        videoBtn.Node.TweenScale(0.8f, 0.1).Loop(4, yoyo: true);
    }
}
