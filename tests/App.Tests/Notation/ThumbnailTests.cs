using Vesk.App.Notation;
using Vesk.Scene;

namespace Vesk.App.Tests.Notation;

public sealed class ThumbnailTests
{
    [Theory]
    [InlineData(8, true)]
    [InlineData(10, false)]
    public void Only_a_block_wide_enough_has_round_corners(int width, bool cornerIsFilled) =>
        Assert.Equal(cornerIsFilled, VeskTools.GetRoundRect(Color.White, width, 36, 15)[0, 0] == Color.White);

    [Fact]
    public void A_note_lies_in_the_row_of_its_string_and_ends_with_the_picture()
    {
        using var stage = new Stage();
        var score = new MusicXML("""
            <score-partwise><part><measure>
              <attributes><divisions>1</divisions><time><beats>4</beats><beat-type>4</beat-type></time></attributes>
              <note><rest/><duration>2</duration><type>half</type></note>
              <note><pitch><step>A</step><octave>4</octave></pitch><duration>4</duration><type>whole</type>
                <notations><technical><string>1</string><fret>0</fret></technical></notations></note>
            </measure></part></score-partwise>
            """, isUkulele: true);

        var picture = VeskTools.CalcTabThumbnail(score);

        Assert.Equal(VeskTools.OpenStringColor.ToArgb(), picture.GetPixel(1799, 190).ToArgb());
        Assert.Equal(0, picture.GetPixel(800, 190).A);
        Assert.Equal(0, picture.GetPixel(1200, 100).A);
    }
}
