using System.Collections;

namespace Vesk.App.Worlds;

/// <summary>On a strip: tells whoever pulls it beyond its end that it begins anew.</summary>
public sealed class SongBookContentEffect : Component
{
    const float SecondsEach = 1;

    public Node? firstContent;
    public Node? lastContent;

    /// <summary>How far the hints stand from the strip's end.</summary>
    public float firstDragHintPosX;

    public float lastDragHintPosX;

    public void ShowLastHint()
    {
        if (firstContent is null || lastContent is null)
            return;
        Place(firstContent, firstDragHintPosX);
        Place(lastContent, lastDragHintPosX);
        RestartRoutine(ShowHints(lastContent, firstContent));
    }

    static IEnumerator ShowHints(params Node[] hints)
    {
        foreach (var hint in hints)
        {
            hint.Active = true;
            yield return Wait.Seconds(SecondsEach);
            hint.Active = false;
        }
    }

    void Place(Node hint, float fromEnd)
    {
        hint.X = Node.Width - fromEnd;
        hint.Active = false;
        hint.MoveToFront();
    }
}
