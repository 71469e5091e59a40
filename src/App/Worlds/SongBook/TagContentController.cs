namespace Vesk.App.Worlds;

public sealed class TagContentController : SongBookDrag
{
    protected override float LongestStep => float.PositiveInfinity;

    protected override void ChildAwake() { }
}
