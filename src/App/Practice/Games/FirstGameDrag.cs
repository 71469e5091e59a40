namespace Vesk.App.Practice;

/// <summary>The sounding piece of the first game. Once it is far enough to one side it stays there: that is the answer.</summary>
public sealed class FirstGameDrag : Drag
{
    const float AnswerDistance = 305;

    int? answer;

    FirstMiniGamePanel Game => parentRTF.Require<FirstMiniGamePanel>();

    public override void OnDrag(PointerEvent e)
    {
        if (answer is not null)
            return;
        base.OnDrag(e);
        if (Math.Abs(Node.X) <= AnswerDistance)
            return;
        answer = Node.X < 0 ? FirstMiniGamePanel.Major : FirstMiniGamePanel.Minor;
        Game.ShowResult(answer.Value);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        ResetAchoredPosition();
        if (answer is { } given)
            Game.SelectResult(given);
        answer = null;
    }
}
