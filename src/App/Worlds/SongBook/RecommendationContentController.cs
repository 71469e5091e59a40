/*
 * Makes the RecommendationManager the strip of the drag, and has the VeskShowManager place its
 * cards after the base class has done its own pool check.
 */
namespace Vesk.App.Worlds;

/// <summary>Moves the shows and what follows them together.</summary>
public sealed class RecommendationContentController : SongBookDrag
{
    VeskShowManager veskShowManager = null!;

    protected override void ChildAwake()
    {
        strip = Node.Require<RecommendationManager>();
        veskShowManager = Node.Require<VeskShowManager>();
    }

    protected override void PoolCheck()
    {
        base.PoolCheck();
        veskShowManager.CheckLimitSetItemRect();
    }
}
