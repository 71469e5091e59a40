using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Tuner;

/// <summary>The overlay of the guided tuning: the bird, its hint, the number of the step and a button for the video.</summary>
public sealed partial class TunerGuideHint : VeskElement
{
    const float ReminderDelay = 120;

    public Node hintBgRect = null!;
    public Text hintText = null!;
    public Node demonstrationRect = null!;
    public Node bodyRect = null!;
    public Node capRect = null!;
    public Node numberRect = null!;

    /// <summary>The sounds with which the body, the cap and the hint come in.</summary>
    public AudioClip?[] showBodyClip = [];

    public AudioClip? hideBodyClip;
    public AudioClip? videoBtnClip;

    // Null until the server has answered; empty when there is no video.
    string? demonstrationVideoUrl;

    int step;

    StepBadge Badge => numberRect.Require<StepBadge>();

    public bool IsVideoUrlNull() => string.IsNullOrEmpty(demonstrationVideoUrl);

    public void Init()
    {
        var figure = TunerManager.TunesGuitar ? "Guitar" : "Ukulele";
        bodyRect.ActiveOnly(figure);
        capRect.ActiveOnly(figure);
        foreach (var star in Badge.Stars)
            star.Active = ScreenUtils.GetScreenRatio() is not (> 1.4f and < 1.7f);
    }

    /// <summary>Brings the overlay in, for the first step.</summary>
    public void ShowEffect()
    {
        Node.Active = true;
        StopRoutine(nameof(Leave));
        RestartRoutine(Enter());
        ShowTeacher();
    }

    /// <summary>Goes on to a later step, counted from 1.</summary>
    public void Show(int index)
    {
        Node.Active = numberRect.Active = true;
        SetNumber(index);
        ResetTeacher(false);
        ShowTeacher();
        ResetDelay();
    }

    public void SetNumber(int index)
    {
        step = index;
        Badge.SetNumber(index);
        Badge.ShowNumber();
    }

    public void HideEffect()
    {
        StopAllRoutines();
        StartRoutine(Leave());
    }

    public void Hide() => Node.Active = false;

    public void SetGuideText(string hint) => hintText.Value = hint;

    /// <summary>The bubble has room for three alignments; others change nothing.</summary>
    public void SetGuideTextStyle(TextAnchor textAnchor)
    {
        var text = hintText.Node;
        if (textAnchor is TextAnchor.UpperLeft or TextAnchor.MiddleLeft)
        {
            text.AnchoredPosition = new(28, 0);
            text.SizeDelta = new(407, 232);
            hintText.Align = TextAnchor.MiddleLeft;
        }
        else if (textAnchor == TextAnchor.MiddleCenter)
        {
            text.AnchoredPosition = Vector2.Zero;
            text.SizeDelta = new(480, 232);
            hintText.Align = textAnchor;
        }
    }

    /// <summary>Begins anew to wait for the moment to remind of the video.</summary>
    public void ResetDelay()
    {
        if (!IsVideoUrlNull())
            RestartRoutine(Remind());
    }

    public void StopDelay() => StopRoutine(nameof(Remind));

    public void OnPlayDemonstration()
    {
        GuideFunnel.TunerVideo.Send();
        // The address from the beginning works for half an hour, and tuning may take longer.
        RequestVideo(TunerVideo.Play);
    }

    protected override void OnStart() => RequestVideo(address => demonstrationVideoUrl = address);

    void RequestVideo(Action<string> onAddress) =>
        TunerVideo.Request(this, TunerManager.TunesGuitar ? "GuitarTunerVideo02" : "UkuleleTunerVideo02", onAddress);

    void ResetChildRTF()
    {
        Node.KillTweens(deep: true);
        step = 1;
        ResetTeacher(true);
        SetGuideTextStyle(TextAnchor.UpperLeft);
        bodyRect.AnchoredPosition = new(375.59f, 310);
        capRect.AnchoredPosition = new(371.73f, 158.2f);
        capRect.Active = hintText.Node.Active = numberRect.Active = false;
        hintText.Color = hintText.Color.WithAlpha(1);
        hintBgRect.Scale = demonstrationRect.Scale = Vector2.Zero;
    }

    IEnumerator Enter()
    {
        ResetChildRTF();
        yield return Wait.Until(() => demonstrationVideoUrl != null);
        PlayEntrySound(0);
        bodyRect.TweenY(-42.81f, 0.4);
        yield return Wait.Seconds(0.25);
        PlayEntrySound(1);
        capRect.Active = true;
        capRect.TweenY(43.13f, 0.15);
        yield return Wait.Seconds(0.4);
        PlayEntrySound(2);
        hintBgRect.TweenScale(1, 0.25);
        hintText.Node.Active = true;
        yield return Wait.Seconds(0.25);

        // A string that is already in tune ends its step before the overlay is fully in, so this may be the second number.
        numberRect.Active = true;
        Badge.SetNumber(step);
        yield return Badge.Enter();
        if (IsVideoUrlNull())
            demonstrationRect.TweenScale(1, 0.2);
        else
            RestartRoutine(Pulse());
    }

    IEnumerator Leave()
    {
        hintText.TweenAlpha(0, 0.1);
        hintBgRect.TweenScale(0, 0.25);
        numberRect.Active = false;
        app.audioManager.PlaySFX(hideBodyClip);
        yield return Wait.Seconds(0.25);
        demonstrationRect.TweenScale(0, 0.25);
        yield return Wait.Seconds(0.55);
        bodyRect.TweenY(-269.42f, 0.3);
        yield return capRect.TweenY(-207.1f, 0.65);
        Hide();
    }

    IEnumerator Remind()
    {
        yield return Wait.Seconds(ReminderDelay);
        RestartRoutine(Pulse());
    }

    IEnumerator Pulse()
    {
        app.audioManager.PlaySFX(videoBtnClip);
        yield return demonstrationRect.TweenScale(0.8f, 0.2);
        yield return demonstrationRect.TweenScale(1, 0.15);
        demonstrationRect.TweenScale(0.8f, 0.1).Loop(2, yoyo: true);
    }

    void PlayEntrySound(int index) => app.audioManager.PlaySFX(showBodyClip.ElementAtOrDefault(index));
}
