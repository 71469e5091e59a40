using System.Numerics;
using Vesk.App.Framework;
using Vesk.Scene;

namespace Vesk.App.Tests.Framework;

public sealed class UiTextTests : BareRun
{
    [Theory]
    [InlineData("ab\ncd", null, "0 1 0 0 1")]
    [InlineData("a<b>x</b>y", null, "0 0 0 0 1 0 0 0 0 2")]
    [InlineData("<b>xy", null, "0 0 0 1 2")]
    [InlineData("abcd", TextAnchor.MiddleCenter, "-1.5 -0.5 0.5 1.5")]
    [InlineData("ab\ncde", TextAnchor.UpperCenter, "-0.5 0.5 0 -1 0 1")]
    [InlineData("abcd", TextAnchor.LowerRight, "-3 -2 -1 0")]
    public void Letters_are_spaced(string value, TextAnchor? keptAlignment, string expected)
    {
        var text = Label(300);
        text.Value = value;
        text.Align = keptAlignment ?? TextAnchor.MiddleLeft;
        ITextModifier spacing = keptAlignment is null ? text.Node.Add<TextSpacing>() : text.Node.Add<TextConterSpacing>();
        var offsets = new Vector2[value.Length];
        spacing.Shift(text, offsets);
        Assert.Equal(expected, string.Join(' ', offsets.Select(offset => offset.X)));
    }

    // A Chinese character is 28 wide here, the dots about 17.
    [Theory]
    [InlineData("小星星", 100, "小星星")]
    [InlineData("一闪一闪亮晶晶", 110, "一闪一...")]
    [InlineData("一闪<size=28>一闪</size>", 80, "一闪<size=28>...")]
    [InlineData("一闪", 5, "...")]
    public void A_line_is_cut_once_it_has_a_width(string value, float width, string expected)
    {
        var text = Label(0);
        text.Node.Add<TextLengthControl>().SetTextWithEllipsis(value);
        Stage.Run(0.1);
        text.Node.Width = width;
        Stage.Run(0.1);
        Assert.Equal(expected, text.Value);
    }

    [Fact]
    public void Rows_are_cut_by_the_rectangle()
    {
        var text = Label(140);
        text.Node.Add<TextLengthControl>().SetMultiRowTextWithEllipsis("一二三四五六七八九十百千万", 2);
        Assert.Equal("一二三四五六七...", text.Value);
    }

    [Theory]
    [InlineData(typeof(TextSizeByContent), 10, 349, 280)]
    [InlineData(typeof(TextSizeByContentBestFit), 60, 1214.6, 1445)]
    [InlineData(typeof(TextSizeByContentSub), 5, 440, 140)]
    public void A_background_follows_its_text(Type kind, int characters, float backgroundWidth, float textWidth)
    {
        var background = Stage.Root.AddChild("background");
        var text = Label(0);
        background.Size = new Vector2(300, 60);
        text.Node.Add<ContentFitter>().Horizontal = true;
        var fitter = (TextWithBackground)Activator.CreateInstance(kind)!;
        fitter.textBgRTF = background;
        text.Node.Add(fitter).SetOriginSize(-1, 56);
        fitter.SetText(new string('弦', characters));
        Stage.Run(0.1);
        Assert.Equal(backgroundWidth, background.Width, 0.1);
        Assert.Equal(textWidth, text.Node.Width, 0.1);
        Assert.Equal(56, background.Height);
    }

    [Theory]
    [InlineData("12.50", "12.5")]
    [InlineData("10.00", "10")]
    [InlineData("1200", "1200")]
    [InlineData(".50", ".50")]
    public void Prices_lose_their_zeros(string price, string expected) => Assert.Equal(expected, ParseHelper.RemoveTrim(price));

    [Theory]
    [InlineData('a', 19, 19)]
    [InlineData('a', 20, 19)]
    [InlineData('满', 10, 10)]
    [InlineData('满', 11, 10)]
    public void Names_are_cut_by_weight(char letter, int length, int kept) =>
        Assert.Equal(new string(letter, kept) + (kept < length ? "..." : ""),
            ParseHelper.ToLimitedString(new string(letter, length), 19));

    [Fact]
    public void A_snapshot_restores_children_by_name_to_its_depth()
    {
        var board = Stage.Root.AddChild("board").Add<SnapShotMgr>();
        var button = board.Node.AddChild("button");
        var text = Label(300);
        var deep = button.AddChild("deep");
        text.Node.SetParent(board.Node);
        var recorded = board.TakeSnapShotForSelf(1);
        board._snapShots =
        [
            new() { snapShotName = "plain", snapShotData = recorded.ToString() },
            new() { snapShotName = "half", snapShotData = """{"anchoredPosition.x": 9}""" },
        ];

        button.X = 50;
        button.Active = false;
        deep.X = 7;
        text.FontSize = 60;
        button.MoveToFront();
        board.Apply("plain");
        board.Apply("half");
        Assert.Equal(0, button.X);
        Assert.True(button.Active);
        Assert.Equal(7, deep.X);
        Assert.Equal(28, text.FontSize);
        Assert.Equal(0, board.Node.X);
    }

    Text Label(float width)
    {
        var node = Stage.Root.AddChild("label");
        node.Size = new Vector2(width, 80);
        return node.Add<Text>();
    }
}
