/*
 * Checks where layout groups put their children, how fitted sizes follow the content, and that a
 * layout at rest leaves its nodes alone. A test builds nodes with Box, adds groups and fitters,
 * and then lets the stage run so that the layout takes place. One case calls Layout.Rebuild
 * instead, which needs no frame. The results are read from the nodes themselves.
 */
using System.Numerics;

namespace Vesk.Scene.Tests.Controls;

public class LayoutTests : Bench
{
    // The group is 400 x 200 with padding 10; its children are 100 x 50, 60 x 30 and a hidden one.
    [Theory]
    [InlineData("row", "10,10,100,50 130,10,60,30")]
    [InlineData("centred row", "110,75,100,50 230,85,60,30")]
    [InlineData("expanded row", "10,10,200,180 230,10,160,180")]
    [InlineData("flexible row", "10,10,100,50 130,10,260,30")]
    [InlineData("column at the lower right", "290,90,100,50 330,160,60,30")]
    [InlineData("grid", "10,10,180,40 210,10,180,40")]
    [InlineData("grid of one column", "10,10,180,40 10,70,180,40")]
    [InlineData("grid of two rows", "10,10,180,40 10,70,180,40")]
    public void Groups_place_their_shown_children(string kind, string expected)
    {
        // Inside the padding 380 x 180 remain. The two placed children and their gap take 100 + 20
        // + 60 = 180 of the width, which leaves 200: centring starts at 10 + 200 / 2 = 110,
        // expanding gives 100 more to both, and the flexible factor gives the second all of it, 60
        // + 200 = 260.
        var node = Box("group", 400, 200);
        Node[] children = [Box("a", 100, 50, node), Box("b", 60, 30, node)];
        Box("hidden", parent: node).Active = false;
        Box("ignored", parent: node).Add<LayoutElement>().Ignore = true;
        children[1].Add<LayoutElement>().Flexible = 1;
        // With neither columns nor rows given, the width decides: 180 + 20 + 180 = 380 just holds
        // two cells. With one column, or two rows for two children, the second cell goes below, at
        // 10 + 40 + 20 = 70.
        LayoutGroup group = kind switch
        {
            "row" => new HorizontalLayoutGroup { Spacing = 20 },
            "centred row" => new HorizontalLayoutGroup { Spacing = 20, ChildAlignment = TextAnchor.MiddleCenter },
            "expanded row" => new HorizontalLayoutGroup { Spacing = 20, ExpandChildWidth = true, ExpandChildHeight = true },
            "flexible row" => new HorizontalLayoutGroup { Spacing = 20, ControlChildWidth = true },
            "column at the lower right" => new VerticalLayoutGroup { Spacing = 20, ChildAlignment = TextAnchor.LowerRight },
            _ => new GridLayoutGroup
            {
                CellSize = new Vector2(180, 40),
                Spacing = new Vector2(20),
                Columns = kind.Contains("column") ? 1 : 0,
                Rows = kind.Contains("rows") ? 2 : 0,
            },
        };
        node.Add(group).Padding = new Insets(10);

        Stage.Run(0.1);
        // World coordinates start in the middle of the group and go up, the expected ones start at
        // its upper left corner and go down; hence half its width and half its height.
        var places = children.Select(child => child.WorldRect)
            .Select(box => $"{box.Left + 200},{100 - box.Top},{box.Width},{box.Height}");
        Assert.Equal(expected, string.Join(" ", places));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_fitted_column_grows_with_its_wrapped_text_in_one_pass(bool onDemand)
    {
        var column = Box("column", 300, 10);
        column.Active = !onDemand;
        column.Add<ContentFitter>().Vertical = true;
        column.Add<VerticalLayoutGroup>(group =>
        {
            group.ExpandChildWidth = true;
            group.ControlChildHeight = true;
        });
        var text = column.AddChild("text").Add<Text>(text => text.Value = new string('吉', 25));
        var row = Box("row", parent: column).Add<HorizontalLayoutGroup>();
        Box("icon", 40, 40, row.Node);

        // One frame or one call must settle the whole chain: the width decides the line breaks,
        // these the height of the text, and that the height of the column. The nested row adds the
        // 40 of its icon. On demand this has to work while the column is hidden.
        if (onDemand)
            Layout.Rebuild(column);
        else
            Frame();
        Assert.Equal(3, text.LineCount);
        Assert.Equal(text.PreferredHeight + 40, column.Height);
    }

    [Fact]
    public void A_child_moved_by_code_stays_until_the_group_changes()
    {
        var row = Box("row", 400, 200).Add<HorizontalLayoutGroup>();
        var child = Box("a", 100, 50, row.Node);
        Frame();
        child.X = 999;
        Frame();
        Assert.Equal(999, child.X);
        // As the first child it takes 0 to 100, and the moved one gets 100 to 200 with its middle
        // at 150. The new child makes the group place both again.
        Box("b", 100, 50, row.Node).MoveToBack();
        Frame();
        Assert.Equal(150, child.X);
    }

    [Fact]
    public void Resting_layouts_and_controls_allocate_nothing()
    {
        var view = Box("view").Add<ScrollView>();
        view.Content = Box("content", parent: view.Node).Add<VerticalLayoutGroup>().Node;
        view.Content.Add<ContentFitter>().Vertical = true;
        for (var i = 0; i < 5; i++)
            Box("row", parent: view.Content).Add<Button>();
        // The first second lets one-time allocations happen before the counting starts.
        Move(0, 0);
        Stage.Run(1);

        var before = GC.GetAllocatedBytesForCurrentThread();
        Stage.Run(1);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
