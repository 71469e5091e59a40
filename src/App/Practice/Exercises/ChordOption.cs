/*
 * Turns a click into a short press: OnCreate ties the button to ButtonOnClick, which sinks the
 * face and its text, waits and lifts them again. SetButtonPressed does the moving, and SetSprite
 * changes the face independently of it.
 */
using System.Collections;

namespace Vesk.App.Practice;

/// <summary>An answer button of an exercise, whose face sinks when it is clicked and shows whether it was right.</summary>
[Scriptable]
public sealed class ChordOption : VeskElement
{
    const float FiveSecond = 1 / 12f;
    const float PressedSeconds = 0.25f;
    const float FaceY = 74.425f;
    const float TextY = 15.9f;
    const float Travel = 15;

    public Sprite[] sprites = [];

    Node backgroundUp => Node["BackgroundUp"];

    Node text => Node["Text"];

    public void SetSprite(int index) => backgroundUp.Require<Image>().Sprite = sprites[index];

    public void SetButtonPressed(bool pressed)
    {
        AppLog.Info($"SetButtonPressed isPressed = {pressed}");
        var sunk = pressed ? Travel : 0;
        // Both tweens start at 0, so the text moves with the face. They end after a twelfth of a
        // second, well within PressedSeconds, so the face reaches the bottom before it rises.
        Node.Sequence()
            .Insert(0, backgroundUp.TweenLocalY(FaceY - sunk, FiveSecond))
            .Insert(0, text.TweenLocalY(TextY - sunk, FiveSecond));
    }

    protected override void OnCreate() => Node.Require<Button>().OnClick.Add(() => RestartRoutine(ButtonOnClick()));

    IEnumerator ButtonOnClick()
    {
        SetButtonPressed(true);
        yield return Wait.Seconds(PressedSeconds);
        SetButtonPressed(false);
    }
}
