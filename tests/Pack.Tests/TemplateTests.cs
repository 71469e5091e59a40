/*
 * Packs small XML templates, instantiates them and checks what comes out: places, field values,
 * events, texts, reused parts and error messages. Template text goes through bench, and the
 * resulting page is read by child name or by component. What bench.Instantiate was given can
 * afterwards be loaded as base/page, which lets a test make a second instance through ResLoader.
 * Many templates carry a Probe, whose Calls list records the creation hook and the operations in
 * the order they ran.
 */
using System.Numerics;

namespace Vesk.Pack.Tests;

public sealed class TemplateTests : IDisposable
{
    readonly Bench bench = new();

    public void Dispose() => bench.Dispose();

    // The board's upper left corner is (100, 200) of the canvas; its size is 400 × 300.
    [Theory]
    [InlineData("", 100, 200, 400, 300)]
    [InlineData("box='10,20,30,40'", 110, 220, 30, 40)]
    [InlineData("abs='10,20,30,40' anchor='bottom-right'", 10, 20, 30, 40)]
    [InlineData("box='10,20,30,40' stretch='all' pivot='top-left'", 110, 220, 30, 40)]
    [InlineData("at='10,20' size='60'", 280, 300, 60, 60)]
    [InlineData("anchor='top' stretch='x' height='50' inset='10'", 110, 200, 380, 50)]
    [InlineData("inset='1,2,3,4'", 101, 202, 396, 294)]
    [InlineData("image='card' anchor='top-left'", 100, 200, 40, 20)]
    [InlineData("image='card' anchor='top-left' width='100'", 100, 200, 100, 50)]
    public void An_object_and_its_children_stand_where_they_were_drawn(string place, int x, int y, int width, int height)
    {
        // B is a child of A, but abs counts from the canvas corner, so B's expected place is the
        // same in all cases, wherever A ends up.
        var page = bench.Instantiate(
            $"<node><node box='100,200,400,300'><node name='A' {place}><node name='B' abs='7,8,9,10'/></node></node></node>");

        // Templates measure from the upper left corner with y downward, the world from the middle
        // of a 1920 × 1080 canvas with y upward. Only at counts upward: with at='10,20' size='60'
        // the board's middle (300, 350) leads to the object's middle (310, 330), and taking off
        // half of 60 gives the corner (280, 300). Four insets run left, top, right, bottom: 400 -
        // 1 - 3 = 396 and 300 - 2 - 4 = 294.
        Assert.Equal(new Rect(x - 960, 540 - y - height, width, height), page["A"].WorldRect);
        Assert.Equal(new Rect(7 - 960, 540 - 18, 9, 10), page["B"].WorldRect);
    }

    /// <summary>
    /// The hook's own record proves the order: it can name the count and the picture only if both
    /// were set before it ran. The template makes this hard on purpose, as List and Face come after
    /// the Probe that refers to them, and Face lies under an object that is switched off.
    /// </summary>
    [Fact]
    public void Fields_are_set_with_their_types_before_the_creation_hook()
    {
        bench.Write("base/Row.xml", "<node size='10'/>");
        var page = bench.Instantiate("""
            <node>
              <Probe count="3" colors="ink/0, key.face" points="1,2; 3" picture="#Face"
                     children="#List/*" sprite="card" row="Row">
                <Line align="upper-left" target="#List/b"/>
              </Probe>
              <node name="List"><repeat each="a b"><node name="$item"/></repeat></node>
              <node off=""><node name="Face" image="card"/></node>
            </node>
            """);

        var probe = page.Require<Probe>();
        Assert.Equal("Page", page.Name);
        Assert.Equal(["created with 3 and Face"], probe.Calls);
        // The number after the slash is the opacity, so ink/0 is the ink colour fully transparent.
        Assert.Equal([Color.Rgb(0x1E2452, 0), Color.Rgb(0xF3C641)], probe.colors);
        // Semicolons part the points, and a single number stands for both coordinates: "3" becomes
        // (3, 3).
        Assert.Equal([new Vector2(1, 2), new Vector2(3)], probe.points);
        Assert.Equal(page["List"].Children, probe.children);
        Assert.Equal(TextAnchor.UpperLeft, probe.Lines.Single().align);
        Assert.Equal(page["b"], probe.Lines[0].target);
        Assert.Equal(new Vector2(40, 20), probe.sprite!.Size);
        Assert.Equal(new Insets(4, 5, 6, 7), probe.sprite.Border);
        // A template field holds something that can be instantiated later, not an object that
        // already stands in the page.
        Assert.Equal("Row", probe.row!.Instantiate(page).Name);
    }

    [Fact]
    public void Instances_share_neither_lists_nor_objects()
    {
        var first = bench.Instantiate("<node><Probe children='#A' points='1'/><node name='A'/></node>");
        var second = ResLoader.LoadAndInstantiate("base/page", null);

        // A reference must lead into its own instance. If it were resolved once for the template,
        // the second Probe would point at the first page's A.
        Assert.Same(second["A"], second.Require<Probe>().children.Single());
        // The lists hold equal values but must be separate, or a change to one instance's points
        // would show up in the other.
        Assert.NotSame(first.Require<Probe>().points, second.Require<Probe>().points);
    }

    [Fact]
    public void Events_call_the_nearest_operation()
    {
        // The operations belong to the Probe on the root, while the button and the toggle are
        // children without one, so the search has to go upward. One attribute may name several
        // operations, which run in the order written.
        var page = bench.Instantiate("""
            <node with="Probe">
              <node name="Ok" button="Close, Select(2)"/>
              <node name="Switch" Toggle.onValueChanged="Switched"/>
            </node>
            """);

        page.Require<Button>("Ok").Click();
        page.Require<Toggle>("Switch").IsOn = true;

        // The first call is the creation hook's. Switched has no argument in the template and
        // receives the toggle's new value.
        Assert.Equal(["closed", "selected 2", "switched True"], page.Require<Probe>().Calls.Skip(1));
    }

    [Fact]
    public void Text_ids_follow_the_region()
    {
        // A bare id is looked up in the text table; a leading = keeps the digits as plain text.
        var page = bench.Instantiate("<node><node text='000010'/><node text='=000010'/></node>");
        // The text is chosen when a page is instantiated: the first page keeps its words after the
        // region changes, and the second gets those of the new region.
        AppConst.Region = VeskRegion.TW;
        var later = ResLoader.LoadAndInstantiate("base/page", null);

        Assert.Equal(["乐感", "000010", "樂感", "000010"], page.Children.Concat(later.Children)
            .Select(node => node.Require<Text>().Value));
    }

    [Fact]
    public void Parts_take_parameters_and_overrides()
    {
        // These parameter values are defaults. An empty badge drops the Badge object, and so does
        // the 0 that the first row passes.
        bench.Write("parts/row.xml", """
            <node size="100">
              <param title="none" badge=""/>
              <Probe count="1" sprite="card"/>
              <node name="Title" text="$title"/>
              <node name="Badge" if="$badge"/>
            </node>
            """);
        // With i running from 1 to 2, the rows stand at 1 * 15 = 15 and 2 * 15 = 30, and their
        // badges are 0 and 1. So Row1 has the title alone, and Row2 has two children.
        var page = bench.Instantiate("""
            <node>
              <repeat count="2" from="1">
                <use template="row" name="Row$i" at="${i * (10 + 5)},0" title="No. $i" badge="${i - 1}">
                  <Probe count="$i"/>
                  <set path="Title" fontSize="50"/>
                </use>
              </repeat>
            </node>
            """);

        Assert.Equal([("Row1", 15f, 1), ("Row2", 30f, 2)], page.Children.Select(row => (row.Name, row.X, row.ChildCount)));
        Assert.Equal("No. 2", page.Require<Text>("Row2/Title").Value);
        Assert.Equal(50, page.Require<Text>("Row2/Title").FontSize);
        Assert.Equal(2, page.Require<Probe>("Row2").count);
        // A Probe written inside use changes the part's own Probe instead of adding another: count
        // is replaced, and the sprite that wasn't mentioned stays.
        Assert.Equal("card", page.Require<Probe>("Row2").sprite?.Name);
    }

    [Theory]
    [InlineData("<Prob/>", "unknown component 'Prob'; did you mean 'Probe'?")]
    [InlineData("<Probe cont='1'/>", "unknown field of Probe 'cont'; did you mean 'count'?")]
    [InlineData("<Probe count='many'/>", "count=\"many\" is no Int32")]
    [InlineData("<Probe picture='#Titel'/>", "unknown child 'Titel'; did you mean 'Title'?")]
    [InlineData("<Probe picture='#Title'/>", "picture needs a Image, and 'Title' has none")]
    [InlineData("<node image='cart'/>", "unknown picture 'cart'; did you mean 'card'?")]
    [InlineData("<node text='000011'/>", "unknown text id '000011'; did you mean '000010'?")]
    [InlineData("<node fill='inc'/>", "unknown colour 'inc'; did you mean 'ink'?")]
    [InlineData("<node sise='1'/>", "unknown attribute 'sise'; did you mean 'size'?")]
    [InlineData("<node with='Probe' button='Clos'/>", "unknown operation 'Clos'; did you mean 'Close'?")]
    [InlineData("<node with='Probe' button='Select'/>", "'Select' doesn't fit")]
    [InlineData("<Animator><Clip><Track path='Titel'/></Clip></Animator>", "unknown child 'Titel'")]
    [InlineData("<Animator><Clip><Track keys='1: 0; 0: 1'/></Clip></Animator>", "in the order of their times")]
    [InlineData("<use template='Page'/>", "'Page' uses itself")]
    [InlineData("<node name='$x'/>", "unknown parameter 'x'")]
    [InlineData("<node name=x/>", "unexpected token")]
    public void A_mistake_is_reported_with_file_and_line(string line, string message)
    {
        var errors = bench.Write("base/Page.xml", $"<node>\n<node name='Title'/>\n{line}\n</node>").Pack().Errors;

        Assert.Contains("base/Page.xml:3: error: ", Assert.Single(errors));
        Assert.Contains(message, errors[0]);
    }

    [Fact]
    public void A_template_of_another_version_keeps_what_still_fits()
    {
        var stage = bench.Start();
        // The unknown field comes first, so the test also shows that reading goes on to count
        // after it.
        FieldData[] fields = [new("gone", new FieldValue.Literal("1")), new("count", new FieldValue.Literal("2"))];
        ComponentData[] components = [new("Vesk.Gone, Vesk.App", []), new(typeof(Probe).AssemblyQualifiedName!, fields)];

        var node = new Template("Old", [new NodeData("Old", "", true, -1, default, components)], ResLoader.Library)
            .Instantiate(stage.Root);

        Assert.Equal(2, node.Require<Probe>().count);
        // One warning is for the component whose type can't be found, the other for the field that
        // Probe lacks.
        Assert.Equal(2, bench.Warnings.Count(warning => warning.Contains("template Old")));
    }
}
