using System.Collections;

namespace Vesk.App.Framework;

/// <summary>The view of the message box: a text and one or two buttons, each of which closes it. Its setters chain.</summary>
[Scriptable]
public sealed class MessageBoxPanel : VeskElement, IDrawScope
{
    const float animDuration = 0.35f;

    static readonly Color Ink = Color.FromBytes(30, 36, 82);
    static readonly Color Gold = Color.FromBytes(243, 198, 65);

    // Each has a colour for either style.
    static readonly Color[] messageColors = [Ink, Color.FromBytes(229, 229, 229)];
    static readonly Color[] bgFrontColors = [Gold, Ink];
    static readonly Color[] bgBackColors = [Color.White, Gold];
    static readonly Color[] buttonColors = [Color.FromBytes(223, 80, 77), Gold];

    public AudioClip? openClip;

    Node mainRect = null!;
    Text message = null!;
    Node left = null!;
    Node right = null!;
    Action? leftButtonAction;
    Action? rightButtonAction;
    Routine? closing;

    public enum Style { Yellow = 0, Blue = 1 }

    // The box also reports failures of start-up, when there is no audio manager yet.
    AudioManager? Audio => Stage.Live<AudioManager>();

    /// <summary>Forgets the actions of an earlier caller, whose question is no longer the one that is asked.</summary>
    public MessageBoxPanel Show(bool doAnim)
    {
        leftButtonAction = rightButtonAction = null;
        closing?.Stop();
        Node.MoveToFront();
        Audio?.PlaySFX(openClip);
        if (doAnim)
        {
            mainRect.SetScale(0);
            mainRect.TweenScale(1, animDuration);
        }
        return this;
    }

    public MessageBoxPanel Set(string message, string rightButtonText, Style style) =>
        Fill(message, null, rightButtonText, style);

    public MessageBoxPanel Set(string message, string leftButtonText, string rightButtonText, Style style) =>
        Fill(message, leftButtonText, rightButtonText, style);

    public MessageBoxPanel SetById(string msgId, string rBtnTxtId, Style style) =>
        Set(StrRes.GetText(msgId), StrRes.GetText(rBtnTxtId), style);

    public MessageBoxPanel SetErrorCode(string? errorCode)
    {
        if (errorCode != null)
            message.Value += $"\nCode：{errorCode}";
        return this;
    }

    public MessageBoxPanel SetLeftButtonAction(Action? action)
    {
        leftButtonAction = action;
        return this;
    }

    public MessageBoxPanel SetRightButtonAction(Action? action)
    {
        rightButtonAction = action;
        return this;
    }

    /// <summary>Closes the box once the trouble that it tells of is over, unless another caller has taken it over.</summary>
    public void CloseAfter(Routine trouble)
    {
        closing = StartRoutine(Close());

        IEnumerator Close()
        {
            yield return trouble;
            MessageBox.Instance.Hide();
        }
    }

    /// <summary>Before something is given up: Enter keeps it, and the other answer waits until the hand has rested.</summary>
    public MessageBoxPanel PreferLeft()
    {
        right.Require<Deliberate>().Enabled = true;
        SetPreferred(left, right);
        return this;
    }

    protected override void OnCreate()
    {
        mainRect = Node["_MainRect"];
        message = mainRect.Require<Text>("_Message");
        (left, right) = (mainRect["_Button0"], mainRect["_Button1"]);
        left.Require<Button>().OnClick.Add(() => Answer(leftButtonAction));
        right.Require<Button>().OnClick.Add(() => Answer(rightButtonAction));
        if (GlobalData.IsKeyboard && Node.Get<Image>() is { } backdrop)
        {
            backdrop.Sprite = null;
            backdrop.Color = LoadingSplash.KeyboardShade;
        }
    }

    MessageBoxPanel Fill(string text, string? leftText, string rightText, Style style)
    {
        message.Value = text;
        message.Color = messageColors[(int)style];
        mainRect.Require<Image>("_Bg/_FrontImage").Color = bgFrontColors[(int)style];
        mainRect.Require<Image>("_Bg/_BackImage").Color = bgBackColors[(int)style];
        foreach (var (button, label) in new[] { (left, leftText), (right, rightText) })
        {
            button.Active = label != null;
            button.GetBelow<Text>()!.Value = label ?? "";
            button.Require<Image>("_FrontImage").Color = buttonColors[(int)style];
        }
        right.X = left.Active ? -left.X : 0;
        right.Require<Deliberate>().Enabled = false;
        SetPreferred(right, left);
        return this;
    }

    static void SetPreferred(Node preferred, Node other)
    {
        preferred.Require<Shortcut>().Keys = [Key.Enter, Key.Escape];
        other.Require<Shortcut>().Keys = [Key.Escape];
        preferred.Require<Shortcut>().Ring = preferred["Ring"];
        other.Require<Shortcut>().Ring = null;
        other["Ring"].Active = false;
    }

    // The box counts as closed before the action runs, so that the action can show a new one.
    void Answer(Action? action)
    {
        Audio?.PlaySFXOnClickFunItem();
        MessageBox.Instance.Panel = null;
        try
        {
            action?.Invoke();
        }
        finally
        {
            Node.Destroy();
        }
    }
}
