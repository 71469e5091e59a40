/*
 * Lets a learner type a short message about a run, holds it to a length limit and posts it.
 * SetPassStatus has to come before a post, because the flag it stores picks the colours and the
 * hint and also goes out as the message's type. The box then moves from BeforeSend through Sending
 * to AfterSend, with one of three nodes active for each state. A failed request or a refused
 * message leads back to BeforeSend.
 */
using System.Collections;
using System.Globalization;
using System.Text;

namespace Vesk.App.Practice;

/// <summary>The box in which a learner leaves a few words about the run just played.</summary>
public sealed class MessageBoard_ScorePanel : VeskElement
{
    const int WideCharacters = 10;
    const int NarrowCharacters = 20;
    const int RefusalSeconds = 3;
    const string PassedHint = "301217";
    const string FailedHint = "301214";
    const string RefusedText = "301218";
    const string WideCharacterText = "301219";
    const string NotSentText = "990055";

    /// <summary>
    /// Ten characters of three UTF-8 bytes each give 30. WordsLimit divides by bytesLimit /
    /// WideCharacters, so a sample shorter than ten bytes would make that divisor zero.
    /// </summary>
    static readonly int bytesLimit = Encoding.UTF8.GetByteCount("这是十个汉字长度限制");

    public Node beforeSendGo = null!;
    public Node sendingGo = null!;
    public Node afterSendGo = null!;
    public Image leftImage = null!;
    public Image rightImage = null!;
    public Text inputShowText = null!;
    public Text inputPlaceholderText = null!;
    public InputField inputField = null!;
    public Button summitButton = null!;
    public Text WordCountText = null!;
    public Text afterText = null!;
    public Sprite? passSprite;
    public Sprite? unpassSprite;
    public Sprite? fakeWriteSprite;
    public Sprite? fakeSendSprite;
    public Color passColor = Color.Rgb(0xF3C641);
    public Color unpassColor = Color.White;

    Image summitImage = null!;
    /// <summary>
    /// The wording afterText has at creation, kept because the countdown after a refusal overwrites
    /// it.
    /// </summary>
    string thanks = "";
    bool isPass;

    public void SetStatus(bool isPass, LastWordSendStatus status)
    {
        SetPassStatus(isPass);
        SetSendStatus(status);
    }

    public void SetPassStatus(bool isPass)
    {
        this.isPass = isPass;
        Graphic[] parts = [leftImage, rightImage, inputShowText, inputPlaceholderText, WordCountText, afterText];
        foreach (var part in parts)
            part.Color = isPass ? passColor : unpassColor;
        leftImage.Sprite = isPass ? passSprite : unpassSprite;
        inputPlaceholderText.Value = StrRes.GetText(isPass ? PassedHint : FailedHint);
    }

    public void SetSendStatus(LastWordSendStatus status)
    {
        // Replies and routines may end after the box is destroyed, so the check sits here once for
        // the callers. An undefined status would otherwise switch off all three nodes.
        if (!Enum.IsDefined(status) || IsDestroyed)
            return;
        beforeSendGo.Active = status == LastWordSendStatus.BeforeSend;
        sendingGo.Active = status == LastWordSendStatus.Sending;
        afterSendGo.Active = status == LastWordSendStatus.AfterSend;
    }

    public void PostLastWord()
    {
        if (inputField.Text.Length == 0)
            return;
        SetSendStatus(LastWordSendStatus.Sending);
        // Without a lesson state the progress is sent as 0; the invariant culture below keeps the
        // decimal point whatever the device's language.
        var progress = app.playgroundManager.GetLessonState()?.progress ?? 0;
        var request = new Http_createOneLastWord
        {
            userId = app.userManager.me?.id ?? "",
            practiceId = app.playgroundManager.GetLessonData()?.id ?? "",
            practiceProgress = progress.ToString("G7", CultureInfo.InvariantCulture),
            lastWordType = isPass ? "success" : "fail",
            payload = inputField.Text,
            ErrorHandleAndShowErrorMsgBox = true,
        };
        request.SetHttpErrorHandle(_ => SetSendStatus(LastWordSendStatus.BeforeSend));
        request.SetOnNetError(() =>
        {
            SetSendStatus(LastWordSendStatus.BeforeSend);
            AndroidAgent.ShowToast(StrRes.GetText(NotSentText));
        });
        request.Send(OnPostLastWord);
    }

    public void OnValueChanged(string text)
    {
        WordsLimit(text);
        summitImage.Sprite = text.Length == 0 ? fakeWriteSprite : fakeSendSprite;
    }

    public void OnEndEdit(string text) => WordsLimit(text);

    protected override void OnCreate()
    {
        summitImage = summitButton.Node.Get<Image>()!;
        thanks = afterText.Value;
        summitButton.OnClick.Add(PostLastWord);
        inputField.OnSubmit.Add(_ => PostLastWord());
        inputField.OnValueChanged.Add(OnValueChanged);
        inputField.OnEndEdit.Add(OnEndEdit);
        beforeSendGo.Active = afterSendGo.Active = false;
    }

    /// <summary>A wide character costs its bytes, any other a twentieth of the limit.</summary>
    static int Cost(string text)
    {
        // With a three-byte sample, each wide character has two bytes more than its length, so
        // half the surplus counts them. "ab" plus two such characters has 8 bytes and length 4: (8
        // - 4) / 2 = 2 are wide, and the cost is ceil(30 * 2 / 20) + 3 * 2 = 9. A one-byte sample
        // would divide by zero, so nothing counts as wide then.
        var wideBytes = Encoding.UTF8.GetByteCount(StrRes.GetText(WideCharacterText));
        var wide = wideBytes > 1 ? (Encoding.UTF8.GetByteCount(text) - text.Length) / (wideBytes - 1) : 0;
        return (int)Math.Ceiling(bytesLimit * (text.Length - wide) / (double)NarrowCharacters) + wideBytes * wide;
    }

    void WordsLimit(string text)
    {
        // Cuts from the end, taking both halves of a surrogate pair so that no broken character
        // stays. An empty text costs 0, which ends the loop before text[^1] could fail.
        while (Cost(text) > bytesLimit)
            text = text[..^(char.IsLowSurrogate(text[^1]) ? 2 : 1)];
        inputField.Text = text;
        // The cost is turned back into wide characters, rounded down: a cost of 9 shows as 9 / 3 =
        // 3 of 10.
        WordCountText.Value = $"{Cost(text) / (bytesLimit / WideCharacters)}/{WideCharacters}";
    }

    void OnPostLastWord(Json_createOneLastWord reply)
    {
        if (IsDestroyed)
            return;
        // An earlier refusal may have left its countdown text here.
        afterText.Value = thanks;
        if (reply.approved != "true")
            StartRoutine(NotPassApprovalDuration());
        SetSendStatus(LastWordSendStatus.AfterSend);
    }

    IEnumerator NotPassApprovalDuration()
    {
        // Shows 3, 2 and 1 for a second each, then reopens the input. The typed words aren't
        // cleared, so the learner can change them and send again.
        for (var left = RefusalSeconds; left > 0; left--)
        {
            afterText.Value = $"{StrRes.GetText(RefusedText)}（{left}）";
            yield return Wait.Seconds(1);
        }
        SetSendStatus(LastWordSendStatus.BeforeSend);
    }
}
