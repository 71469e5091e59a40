using System.Globalization;
using Vesk.App.Guidance;

namespace Vesk.App.Tuner;

/// <summary>The gauge: how many cents the pitch lies from a string's target, and how near the string is to being tuned.</summary>
public sealed class MatchVC : Component
{
    /// <summary>Was it that string? Then this advice holds, else the manual mode helps.</summary>
    const string QuestionText = "994055";

    const float maxAngle = 55;
    const float PassAngle = 5;
    const float CentsPerDegree = 3;
    const float ShareOfWay = 0.05f;

    /// <summary>Cents from its target beyond which the string that the automatic mode has found may be another one.</summary>
    const float SureCents = 50;

    /// <summary>Cents within which that doubt ends: a string's pitch wavers, and the question shouldn't do the same.</summary>
    const float SureAgainCents = 40;

    /// <summary>A new string sinks by up to four semitones, half a one being too little to tell. None rises by more.</summary>
    const float MostSlack = 4.5f;

    /// <summary>The pointer follows the readings.</summary>
    public bool isStartTuner;

    TunerManager tunerManager = null!;
    Node matchPointer = null!;
    Image matchPass = null!;
    Text midiDifferenceText = null!;
    Text otherString = null!;
    Node tooHighGo = null!;
    Node tooLowGo = null!;
    Node slack = null!;
    string keyTooHighString = "";
    string keyTooLowString = "";
    string? keyOriginString;
    Note? target;
    bool isDoubtful;
    float angle;
    float targetAngle;

    public void EvalMatch(Note? targetNote, Note currentNote)
    {
        isStartTuner = true;
        if (targetNote == null)
            return;
        target = targetNote;
        var cents = (currentNote.getPitch - targetNote.midiPitch) * 100;
        targetAngle = Math.Clamp(cents / CentsPerDegree, -maxAngle, maxAngle);
        isDoubtful = tunerManager.IsAutomatic && Math.Abs(cents) > (isDoubtful ? SureAgainCents : SureCents);
        ShowReadout(cents.ToString("+0.0;-0.0;0.0", CultureInfo.InvariantCulture), "");
        if (Math.Abs(targetAngle) <= PassAngle)
            ShowProgress(targetNote.GetProgress());
        else
            HideProgress();
    }

    public void Reset()
    {
        matchPointer.Rotation = angle = targetAngle = 0;
        isDoubtful = false;
        ShowReadout("", "");
        HideProgress();
        ShowDirection();
    }

    /// <summary>
    /// Names a string that isn't meant, and gives no advice to turn its peg. Where the meant one may have that pitch, both are
    /// named, for only the learner knows which was plucked.
    /// </summary>
    public void ShowOther(Note note, Note meant)
    {
        EvalMatch(meant, note);
        var semitones = note.getPitch - meant.midiPitch;
        if (Math.Abs(semitones) > MostSlack)
        {
            ShowReadout("", StrRes.Format("994036", note._string_Num, note.Letter));
            return;
        }
        var advice = semitones < 0 ? "994052" : "994054";
        ShowSlack(Sentences.BreakOnce(StrRes.Format(advice, note._string_Num, note.Letter, meant._string_Num)));
    }

    /// <summary>A new string passes this pitch on its way up, but one that is made for it would break.</summary>
    public void ShowLowG()
    {
        Reset();
        ShowSlack(Sentences.BreakAtFullStops(StrRes.GetText("994053")));
    }

    protected override void OnCreate()
    {
        tunerManager = Node.GetAbove<TunerManager>()!;
        keyTooHighString = StrRes.GetText("301009");
        keyTooLowString = StrRes.GetText("301010");
        matchPointer = Node["MatchPointer"];
        tooHighGo = Node["TooHigh"];
        tooLowGo = Node["TooLow"];
        slack = Node["Slack"];
        matchPass = Node.Require<Image>("MatchPass");
        midiDifferenceText = Node.Require<Text>("MidiDifferenceText");
        otherString = Node.Require<Text>("OtherString");
    }

    protected override void Update()
    {
        if (Input.Current.KeyWentDown(Key.W))
            tunerManager.NavigationToGoForward();
        if (isStartTuner)
        {
            angle = float.Lerp(angle, targetAngle, Clock.Share(ShareOfWay));
            matchPointer.Rotation = -angle;
        }
        ShowDirection();
    }

    void ShowReadout(string cents, string other)
    {
        midiDifferenceText.Value = cents;
        otherString.Value = other;
        Node["Cents"].Active = cents != "" || other != "";
        Node["Unit"].Active = other == "";
        otherString.Node.Active = other != "";
        slack.Active = false;
    }

    void ShowSlack(string advice)
    {
        ShowReadout("", "");
        slack.Active = true;
        slack.Require<Text>("Text").Value = advice;
    }

    void ShowProgress(float progress)
    {
        matchPointer[0].SizeDelta = new(progress * matchPointer.Width, 0);
        if (progress <= 0)
            return;
        matchPass.Node.Active = true;
        matchPass.Color = matchPass.Color.WithAlpha(progress switch { >= 1 => 1, >= 0.7f => 0.7f, >= 0.3f => 0.4f, _ => 0.2f });
        if (progress >= 1)
            tunerManager.NavigationToGoForward();
    }

    void HideProgress()
    {
        matchPass.Node.Active = false;
        matchPointer[0].SizeDelta = Vector2.Zero;
    }

    // The advice borrows the hint bar while the pitch is off. Once all pegs have their ticks, only the question does.
    void ShowDirection()
    {
        var isClose = Math.Abs(angle) <= PassAngle || slack.Active || otherString.Node.Active;
        tooHighGo.Active = !isClose && angle > 0;
        tooLowGo.Active = !isClose && angle < 0;
        var hint = tunerManager.hintText;
        if (!isClose && (isDoubtful || !tunerManager.guitarHead.GetTunerResult()))
        {
            keyOriginString ??= hint.Value;
            hint.Value = AskWhetherPlucked(angle > 0 ? keyTooHighString : keyTooLowString);
        }
        else
        {
            hint.Value = keyOriginString ?? hint.Value;
            keyOriginString = null;
        }
    }

    /// <summary>
    /// Far from its pitch a string may be its neighbour, so there the automatic mode asks whether it is the one that was plucked.
    /// </summary>
    string AskWhetherPlucked(string advice) =>
        isDoubtful ? StrRes.Format(QuestionText, target!._string_Num, advice) : advice;
}
