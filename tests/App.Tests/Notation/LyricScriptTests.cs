using Vesk.App.Notation;

namespace Vesk.App.Tests;

public class LyricScriptTests
{
    [Theory]
    [InlineData("ab c", "a|b| |c")]
    [InlineData("a 0", "a| |0")]
    [InlineData("it''s", "i|t|'|s")]
    [InlineData("你[don''t]好", "你|don't|好")]
    public void A_line_is_cut_into_words(string lyric, string words)
    {
        var line = new KSC().Parse($"karaoke.add('00:01.00', '01:02.345', '{lyric}', '100,250');", Assert.Fail).Add[0];
        Assert.Equal(words, string.Join('|', line.PerLineLyrics));
        Assert.Equal((1f, 62.345f), (line.PerLineLyricStartTimer, line.PerLintLyricEndTimer));
        Assert.Equal([100f, 250], line.PerLinePerLyricTime);
    }

    [Fact]
    public void A_new_script_replaces_the_lines_and_keeps_what_it_does_not_set()
    {
        var warnings = new List<string>();
        var ksc = new KSC().Parse("karaoke.wordcount := 4;\r\nkaraoke.add('00:01.00', '00:02.00', 'a', '1');", warnings.Add);
        ksc.Parse("karaoke.wordcount := 0;\rkaraoke.tag('a', 'b');\n// note\nmcolor :=rgb(255, 0, 51);\nwhat", warnings.Add);
        Assert.Empty(ksc.Add);
        Assert.Equal(4, ksc.WordCount);
        Assert.Equal("a： b", ksc.listTags[0]);
        Assert.Equal(0.2f, ksc.Mcolor.B);
        Assert.Equal(["歌词含有不能解析的部分 ===> what"], warnings);
    }

    [Theory]
    [InlineData("karaoke.add('00:05.5', '00:06.5', 'a', '1');")]
    [InlineData("karaoke.add('00:05.50', '00:06.50', 'ab', '1,,2');")]
    [InlineData("karaoke.wordcount := ;")]
    [InlineData("wcolor :=rgb(1, 2);")]
    public void A_malformed_line_fails(string line) => Assert.Throws<FormatException>(() => new KSC().Parse(line, Assert.Fail));

    [Fact]
    public void Names_without_the_part_asked_for_give_the_scripts_their_fallback()
    {
        Assert.Equal("song", MusicNameTools.GetFileNameNoExtendName("a.b/song.v2.mp3"));
        Assert.Equal("12", MusicNameTools.GetMusicIndex("drum_12"));
        Assert.Equal("miss", MusicNameTools.GetMusicNoteType("drum_12"));
        Assert.Equal("", MusicNameTools.GetRhythmUIType("clap-"));
        Assert.Equal("tavo", MusicNameTools.GetRhythmUIType("clap"));
    }
}
