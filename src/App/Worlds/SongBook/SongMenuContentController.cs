namespace Vesk.App.Worlds;

public sealed class SongMenuContentController : SongBookDrag
{
    /// <summary>Other songs begin at the left.</summary>
    public void CleanContent()
    {
        StopAllRoutines();
        firstContent.X = 0;
    }

    protected override void ChildAwake() => strip = Node.Require<SongMenuItemManager>();
}
