namespace Vesk.App.Worlds;

public sealed class SingleTeachContentController : SongBookDrag
{
    protected override void ChildAwake() => strip = Node.Require<SingleTeachManager>();
}
