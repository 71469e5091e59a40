/*
 * Holds what the previews share: filling a card's texts, logging entry and exit, and a coroutine
 * that lengthens the first child frame by frame.
 */
using System.Collections;

namespace Vesk.App.Learning;

/// <summary>A panel whose first child is a card that drops open to show what lies ahead on the map.</summary>
public abstract class PreviewPanel : Panel
{
    const float ClosedLength = 391.4f;
    const float panelMaxLength = 818.5f;
    const float DropDelay = 0.3f;
    const float DropSpeed = 1500;

    protected Node bgRect => Node[0];

    public void PullDownWindow()
    {
        bgRect.Active = true;
        bgRect.Height = ClosedLength;
        RestartRoutine(Drop());
    }

    protected static void Fill(Node card, string station, string title, string description)
    {
        card.Require<Text>("StationText").Value = station;
        card.Require<Text>("TitleText").Value = title;
        // An empty description leaves the card's text as it was.
        if (description != "")
            card.Require<Text>("Description").Value = description.Replace('^', '\n');
    }

    protected static void LogDuration(string target, string action) =>
        new LogRequest("SpoilerPanelDuration").set("target", target).set("action", action).send();

    IEnumerator Drop()
    {
        var description = bgRect["Description"];
        // Hidden through the delay and the drop, then shown at full length.
        description.Active = false;
        yield return Wait.Seconds(DropDelay);
        while (bgRect.Height < panelMaxLength)
        {
            // Growth follows frame time, so going from 391.4 to 818.5 takes about 0.28 seconds at
            // any usual frame rate; the minimum stops the last step from overshooting.
            bgRect.Height = Math.Min(panelMaxLength, bgRect.Height + Clock.DeltaTime * DropSpeed);
            yield return null;
        }
        bgRect.Require<BlinkEye>("EyesImage").StartEye();
        description.Active = true;
    }
}
