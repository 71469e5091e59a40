namespace Vesk.App.Learning;

/// <summary>The progress in a game.</summary>
[Scriptable]
public sealed class GameState : ScoredState
{
    public override void Finish() => isUpdateHighestScore = RaiseHighestScore();
}
