/*
 * Pins down how forgiving JsonTree is: a value of one kind can be read as another, and missing or
 * broken input gives empty defaults instead of exceptions. The tests cover reading single values,
 * building and writing trees, and the mapping to and from records.
 */
using Vesk.App.Api;

namespace Vesk.App.Tests.Api;

public class JsonTreeTests
{
    /// <summary>
    /// Fractions are cut, not rounded, so "7.9" gives 7; text that is no JSON reads like a missing
    /// value.
    /// </summary>
    [Theory]
    [InlineData("12", "12", 12, false)]
    [InlineData("\"12\"", "12", 12, false)]
    [InlineData("\"7.9\"", "7.9", 7, false)]
    [InlineData("\"True\"", "True", 0, true)]
    [InlineData("true", "true", 0, true)]
    [InlineData("null", "", 0, false)]
    [InlineData("\"NaN\"", "NaN", 0, false)]
    [InlineData("{\"a\":1}", "", 0, false)]
    [InlineData("<html>", "", 0, false)]
    public void Any_value_reads_as_any_kind(string json, string text, int number, bool flag)
    {
        var value = JsonTree.Parse(json);
        Assert.Equal(text, value.Text);
        Assert.Equal(number, value.AsInt);
        Assert.Equal(flag, value.AsBool);
        Assert.False(value["nothing"][3]["here"].Exists);
    }

    [Fact]
    public void Trees_are_written_compactly_in_the_order_built()
    {
        // Of the two members named "twice" the last one counts.
        var source = JsonTree.Parse("""{"list":[1,"二"],"twice":1,"twice":2}""");
        var built = new JsonTree { ["z"] = 0.1f, ["list"] = source["list"], ["twice"] = source["twice"], ["on"] = true };
        built["list"].Add(3);

        Assert.Equal("""{"z":0.1,"list":[1,"二",3],"twice":2,"on":true}""", built.ToString());
        // Adding 3 to the built tree must leave the source list at its two items.
        Assert.Equal(2, source["list"].Count);
        Assert.Equal("[{}]", JsonTree.NewArray(new JsonTree()).ToString());
    }

    [Fact]
    public void Records_take_what_fits_and_keep_their_defaults_for_the_rest()
    {
        // The null frame keeps its default "0", the null tag is left out, and "Plays" doesn't
        // overwrite plays, as case matters.
        var song = JsonTree.Parse("""{"title":5,"plays":"12","frame":null,"tags":["a",null,3],"parts":[{"plays":2}],"Plays":9}""")
            .To<Song>();

        Assert.Equal("5", song.title);
        Assert.Equal(12, song.plays);
        Assert.Equal("0", song.frame);
        Assert.Equal(["a", "3"], song.tags);
        Assert.Equal(2, Assert.Single(song.parts).plays);
        Assert.Equal("""{"title":"","plays":2,"frame":"0","tags":[],"parts":[]}""", JsonTree.From(song.parts[0]).ToString());
    }

    public sealed class Song
    {
        public string title = "";
        public int plays;
        public string frame = "0";
        public string[] tags = [];
        public List<Song> parts = [];
    }
}
