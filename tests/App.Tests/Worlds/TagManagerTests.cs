using System.Numerics;
using Vesk.App.Tests.Framework;
using Vesk.App.Worlds;

namespace Vesk.App.Tests.Worlds;

public sealed class TagManagerTests : BareRun
{
    [Fact]
    public void Each_tag_hangs_on_the_cord_that_is_shorter_so_far()
    {
        var strip = Stage.Root.AddChild("Strip");
        var tags = strip.Add<TagManager>(tags =>
        {
            tags.selfContent = strip;
            tags.spacing = 10;
            tags.startPosY = [-1, -2];
        });
        foreach (var width in new[] { 100, 40, 40, 40 })
        {
            tags.cloneList.Add(strip.AddChild("Tag"));
            tags.cloneList[^1].Width = width;
        }

        tags.SetLayout();

        Vector2[] places = [new(0, -1), new(0, -2), new(50, -2), new(100, -2)];
        Assert.Equal(places, tags.cloneList.Select(tag => tag.AnchoredPosition));
        Assert.Equal(150, strip.Width);
    }
}
