namespace Vesk.App.Worlds;

/// <summary>Moves the shows and what follows them together.</summary>
public sealed class RecommendationContentController : SongBookDrag
{
    VeskShowManager veskShowManager = null!;

    protected override void ChildAwake() =>
        (strip, veskShowManager) = (Node.Require<RecommendationManager>(), Node.Require<VeskShowManager>());

    protected override void PoolCheck()
    {
        base.PoolCheck();
        veskShowManager.CheckLimitSetItemRect();
    }
}
