/*
 * Fills one bubble in three layouts, which share Open for the text and the right button and then
 * set up the other buttons. The Show methods change only looks and leave the click actions alone,
 * so a caller follows them with SetButtons or SetRightButton.
 */
namespace Vesk.App.Guidance;

/// <summary>The runner's speech bubble: a message with up to three buttons. Each call returns it, for chaining.</summary>
public sealed class GuideHint : Component
{
    static readonly Vector2 LeftSize = new(340, 114);
    static readonly Vector2 UkuleleRightSize = new(290, 114);

    public Button buttonLeft = null!;
    public Button buttonRight = null!;
    public Button buttonDown = null!;
    public Text message = null!;
    public Text giftMessage = null!;

    public GuideHint Show(string messageText, string buttonLeftText, string buttonDownText, string buttonRightText)
    {
        Open(message, messageText, buttonRightText);
        Label(buttonLeft, buttonLeftText);
        Label(buttonDown, buttonDownText);
        return this;
    }

    public GuideHint ShowGiftHint(string messageText, string buttonRightText)
    {
        Open(giftMessage, messageText, buttonRightText);
        buttonLeft.Node.Active = buttonDown.Node.Active = false;
        return this;
    }

    public GuideHint ShowMusicalityHint(string messageText, string buttonLeftText, string buttonRightText)
    {
        Open(message, messageText, buttonRightText);
        Label(buttonLeft, buttonLeftText);
        buttonDown.Node.Active = false;
        buttonLeft.Node.Size = LeftSize;
        if (GlobalData.IsUkulele)
            buttonRight.Node.Size = UkuleleRightSize;
        return this;
    }

    /// <summary>The bubble stays; the actions hide it if they want to.</summary>
    public GuideHint SetButtons(Action? leftAction, Action? downAction, Action? rightAction)
    {
        Bind(buttonLeft, leftAction);
        Bind(buttonDown, downAction);
        Bind(buttonRight, rightAction);
        return this;
    }

    public GuideHint SetRightButton(Action rightActin)
    {
        // Hide runs first, so an action that shows the next message leaves the bubble open.
        Bind(buttonRight, Hide + rightActin);
        return this;
    }

    public void Hide() => Node.Active = false;

    /// <summary>
    /// The button needs a Text below it.
    /// </summary>
    static void Label(Button button, string label) => button.Node.GetBelow<Text>()!.Value = label;

    /// <summary>
    /// Clears first, so a new action replaces the one of the former message; null leaves the button
    /// without one.
    /// </summary>
    static void Bind(Button button, Action? action)
    {
        button.OnClick.Clear();
        if (action != null)
            button.OnClick.Add(action);
    }

    /// <summary>
    /// The text passed as shown must be one of the two fields, since the comparisons turn the other
    /// off. Passing giftMessage makes message inactive, and either way the right button is
    /// labelled.
    /// </summary>
    void Open(Text shown, string messageText, string buttonRightText)
    {
        Node.Active = true;
        message.Node.Active = shown == message;
        giftMessage.Node.Active = shown == giftMessage;
        shown.Value = Sentences.BreakAll(messageText);
        Label(buttonRight, buttonRightText);
    }
}
