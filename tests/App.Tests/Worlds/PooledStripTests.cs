using System.Numerics;
using Vesk.App.Tests.Framework;
using Vesk.App.Worlds;
using Vesk.Scene;

namespace Vesk.App.Tests.Worlds;

public sealed class PooledStripTests : BareRun
{
    const int ViewWidth = 1000;
    const int CardWidth = 180;
    const int Pitch = 200;

    [Theory]
    [InlineData(3, 1, 1)]
    [InlineData(25, 1, 1)]
    [InlineData(25, 2, 1)]
    [InlineData(7, 1, 3)]
    public void Whatever_comes_into_view_has_its_card(int records, int lines, int rounds)
    {
        var strip = Make(lines);
        strip.Show([.. Enumerable.Range(0, records)]);
        for (var round = 1; round < rounds; round++)
            strip.ExtensionContentSize();
        var places = records * rounds;
        var length = strip.selfContent.Width;
        Assert.Equal(40 + Pitch * ((places + lines - 1) / lines), length);

        // To the end and back, in steps of any size.
        var steps = Enumerable.Range(0, 40).Select(step => length * MathF.Abs(MathF.Sin(step * 0.7f)));
        foreach (var x in steps.Append(length - ViewWidth).Append(0))
        {
            strip.selfContent.Parent!.X = -x;
            strip.CheckLimitSetItemRect();
            var shown = strip.Shown.ToDictionary(card => card.Node.AnchoredPosition, card => card.Record);
            for (var place = 0; place < places; place++)
            {
                var left = 40 + Pitch * (place / lines);
                if (left + CardWidth > x && left < x + ViewWidth)
                    Assert.Equal(place % records, shown[new Vector2(left, -100 * (place % lines))]);
            }
        }
        Assert.InRange(strip.Shown.Count, 1, 6 * lines);
    }

    Strip Make(int lines)
    {
        var section = Stage.Root.AddChild("Section");
        section.Size = new(ViewWidth, 400);
        var row = section.AddChild("Row");
        var content = row.AddChild("Content");
        var item = content.AddChild("Item");
        foreach (var node in new[] { row, content, item })
        {
            node.SetAnchor(new(0, 1));
            node.Pivot = new(0, 1);
            node.AnchoredPosition = Vector2.Zero;
        }
        item.Width = CardWidth;
        item.Active = false;
        item.Add<Card>();
        return section.Add<Strip>(strip =>
        {
            strip.selfContent = content;
            strip.selfItem = item;
            strip.startPositionX = 40;
            strip.spacing = Pitch - CardWidth;
            strip.lineHeights = [.. Enumerable.Range(0, lines).Select(line => -100f * line)];
        });
    }

    sealed class Card : Component
    {
        public int Record;
    }

    sealed class Strip : PooledStrip<Card, int>
    {
        public IReadOnlyList<Card> Shown => Cards;

        protected override void Fill(Card card, int record) => card.Record = record;

        protected override IEnumerable<string> PicturesOf(int record) => [];
    }
}
