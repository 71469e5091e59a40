using Vesk.App.Worlds;

namespace Vesk.App.Social;

/// <summary>When the row of boards comes to rest, the first one in view lights up.</summary>
public sealed class RankListAllContentController : SongBookDrag
{
    float lastX;
    bool isMoving;

    protected override void ChildAwake() { }

    protected override void Update()
    {
        base.Update();
        if (Tool_ScrollView.stopCorDrag)
            return;
        var wasMoving = isMoving;
        isMoving = firstContent.X != lastX;
        lastX = firstContent.X;
        if (wasMoving && !isMoving)
            Node.Require<RankListAllManager>().LightUpFirst();
    }
}
