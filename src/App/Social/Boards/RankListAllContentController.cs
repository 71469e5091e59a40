using Vesk.App.Worlds;

namespace Vesk.App.Social;

public sealed class RankListAllContentController : SongBookDrag
{
    protected override void ChildAwake() { }
}
