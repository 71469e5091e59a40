/*
 * Checks video scripts on their way from text to finished files. Most tests turn a short script
 * into a film through Read, then look at its cues and touches, at pixels that an easel draws for
 * one moment, or at samples that the soundtrack renders. The moments follow from the scripts, in
 * which a beat lasts 0.75 seconds. Only the test of the finished files builds anything, in a
 * workspace of its own below a temporary folder.
 */
using System.Text.Json.Nodes;
using SkiaSharp;

namespace Vesk.Songs.Tests;

public sealed class VideoTests : IDisposable
{
    static readonly Workspace Checkout = Workspace.Locate();
    static readonly Synth Synth = new();

    /// <summary>
    /// xUnit makes a new instance for each test, so no two tests share this folder, and Dispose
    /// removes it with all that was built in it.
    /// </summary>
    readonly DirectoryInfo root = Directory.CreateTempSubdirectory("vesk-videos");

    public void Dispose() => root.Delete(recursive: true);

    /// <summary>
    /// The name given to the script is the one that messages about mistakes begin with, as in
    /// "test.video:2:".
    /// </summary>
    static Film Read(string script, string instrument = "guitar") =>
        FilmReader.Read(ScriptLine.Read(script, "test.video"), instrument, new SongSources(Checkout));

    [Fact]
    public void Every_video_that_a_world_names_can_be_drawn_and_leaves_time_to_read()
    {
        var builder = new VideoBuilder(Checkout, Synth);
        using var easel = new Easel(Checkout);
        Assert.All(WantedVideos.In(Checkout), video =>
        {
            var film = builder.Read(video);
            film.Shots.ForEach(shot => film.Draw(easel, shot.End - 0.7));
            // A show only has to be drawable; the rules below on length, guides and reading time
            // hold for the other videos.
            if (video.Show != null)
                return;
            Assert.InRange(film.Seconds, 20, 60);
            Assert.Single(film.Guides, guide => guide.Name == "");
            // Both comparisons are strict, so a caption that merely ends where a guide begins
            // doesn't count as the guide's own.
            Assert.All(film.Guides, guide => Assert.Single(film.Cues,
                cue => cue.Place == null && cue.To > guide.From && cue.From < guide.To));
            // Four characters a second, but at least two seconds: 12 characters need 3 seconds, 8
            // or fewer need 2. The 0.01 leaves room for rounding.
            Assert.All(film.Cues.Where(cue => cue.Place == null),
                cue => Assert.True(cue.To - cue.From > Math.Max(2, cue.Simplified.Length / 4.0) - 0.01, cue.Simplified));
        });
    }

    [Fact]
    public void The_words_of_a_show_follow_the_singing_in_both_scripts()
    {
        var show = WantedVideos.In(Checkout).First(video => video.Clip == "show-farewell");
        var film = new VideoBuilder(Checkout, Synth).Read(show);
        var (start, song) = film.Song!.Value;
        // Just after the second entry of the first line begins, so that the cue starting there is
        // already the one shown.
        var second = start + song.Tune.SecondsAt(song.Tune.Lyrics[0][1].Start) + 0.01;

        var shown = Assert.Single(film.Cues, cue => cue.From <= second && second < cue.To);
        // The closing tag right behind the second character shows that the colour has reached the
        // syllable being sung, but not the next.
        Assert.Contains("长亭</color>外", shown.Simplified);
        Assert.Contains("長亭</color>外", shown.Traditional);
        Assert.Equal("<color=#FFFFFF>送別</color>", film.Cues[0].Traditional);
    }

    [Fact]
    public void A_caption_keeps_the_blanks_around_its_digits()
    {
        // The slash parts the simplified wording from the traditional one, and only=guitar is an
        // option that must not end up in the caption.
        var caption = Assert.Single(Read("scene\nsay 这是 1 弦。/這是 1 弦。 only=guitar").Cues);
        Assert.Equal("这是 1 弦。", caption.Simplified);
        Assert.Equal("這是 1 弦。", caption.Traditional);
    }

    [Fact]
    public void A_clip_teaches_only_what_it_plays()
    {
        var played = Read("scene\nplay [Am] D U\nplay [] 3/2 3+2").Shots[0].Touches;
        // What comes back is the part of the list that the clip doesn't play. The notes 3+2 sound
        // two strings at once, which covers together2 but not together3; fret 2 of string 3 is
        // played, fret 4 is not.
        Assert.Equal(["sm", "3/4", "together3"], Syllabus.Of("Guitar").NotPlayed(
            ["chord Am", "s8", "sm", "3/2", "3/4", "together2", "together3", "length0.5"], played));
    }

    /// <summary>
    /// Pitches are MIDI numbers. The open third string is 55, so fret 2 gives 57, and a full bend
    /// at fret 7 gives 55 + 7 + 2 = 64. The open fifth string is 45, and 40 cents less make 44.6.
    /// The C chord stops the second string at fret 1: 59 + 1 = 60.
    /// </summary>
    [Theory]
    [InlineData("play 3/2:4", 57)]
    [InlineData("play 3/7,fullbend:4 position=5", 64)]
    [InlineData("play 3/2:.5 3/4,slide:4", 59)]
    [InlineData("play 5:4 cents=-40", 44.6)]
    [InlineData("play [C] 2:4", 60)]
    public void An_example_sounds_at_the_pitch_that_the_hand_shows(string example, double pitch)
    {
        var heard = new Soundtrack(Checkout, Synth).Render(Read($"scene\n{example}")).Channel(0);

        Assert.InRange(Ear.PitchAt(heard, 1.5, pitch), pitch - 0.1, pitch + 0.1);
    }

    [Fact]
    public void The_left_hand_stays_while_each_finger_has_its_own_fret_and_then_moves_as_a_whole()
    {
        var film = Read("scene\ninstrument view=neck\nroll\nplay 2/1:2 2/2 2/3 2/4 2/1 2/5.1");
        using var easel = new Easel(Checkout);
        // Notes of two beats last 1.5 seconds, and each is looked at in its middle: at 0.75, 2.25
        // and so on to 8.25.
        var wrists = Enumerable.Range(0, 6).Select(note => WristAt(1.5 * note + 0.75)).ToList();

        Assert.All(wrists[..5], wrist => Assert.Equal(wrists[0], wrist));
        Assert.NotEqual(wrists[0], wrists[5]);

        byte[] WristAt(double time)
        {
            film.Draw(easel, time);
            using var wrist = new SKBitmap();
            Assert.True(easel.Frame.ExtractSubset(wrist, SKRectI.Create(480, 700, 260, 80)));
            // A subset shares the frame's memory and its row length. The copy packs the rows, so
            // that no pixels from beside the area get into the comparison.
            using var copy = wrist.Copy();
            return copy.GetPixelSpan().ToArray();
        }
    }

    [Fact]
    public void What_stands_below_the_strings_comes_up_with_them_and_never_covers_one()
    {
        var film = Read("scene\ninstrument\nwait 2\nscene\ninstrument view=neck\nroll\nwait 2");
        using var easel = new Easel(Checkout);

        // The second scene begins at 2 seconds. At 2.05 the roll has not yet come up to this
        // pixel; by 2.6 it has.
        Assert.Equal([false, false, true, true], new[] { 1.9, 2.05, 2.6, 3.9 }.Select(HasRollBelowTheFirstString));

        bool HasRollBelowTheFirstString(double time)
        {
            film.Draw(easel, time);
            return easel.Frame.GetPixel(960, 675) == Palette.Ink;
        }
    }

    [Fact]
    public void A_group_of_beats_begins_with_a_louder_click()
    {
        var heard = new Soundtrack(Checkout, Synth).Render(Read("scene\nplay r:6 click=3\nplay C4:8", "keyboard")).Channel(0);
        // Looks at the first quarter second of each beat. The last window ends at 4 seconds,
        // before C4 enters at 4.5, so the peaks are those of the clicks alone.
        var peaks = Enumerable.Range(0, 6)
            .Select(beat => heard.Skip((int)(0.75 * beat * Synth.Rate)).Take(Synth.Rate / 4).Max(Math.Abs)).ToList();

        // Beat 1, an unaccented one, is the measure: beats 0 and 3 must be over 1.4 times as loud,
        // the others must not.
        Assert.All(peaks, (peak, beat) => Assert.Equal(beat % 3 == 0, peak > 1.4 * peaks[1]));
    }

    [Fact]
    public void A_finger_that_lay_on_one_string_goes_to_the_other_that_needs_it()
    {
        using var easel = new Easel(Checkout);

        // The first note lasts 0.75 seconds, so at 1.3 both scripts have reached the same pair of
        // notes. The whole frames must match, wherever the finger lay before.
        Assert.Equal(HandAtTheEnd("3:1 2/3+1/1"), HandAtTheEnd("2/1:1 2/3+1/1"));

        byte[] HandAtTheEnd(string example)
        {
            Read($"scene\ninstrument view=neck\nplay {example}").Draw(easel, 1.3);
            return easel.Frame.GetPixelSpan().ToArray();
        }
    }

    /// <summary>
    /// Fingers whose skin ran together would give fewer, wider runs; the least width of 50 pixels
    /// leaves out slivers.
    /// </summary>
    [Fact]
    public void The_fingers_of_a_chord_lie_side_by_side() =>
        Assert.Equal(4, SkinAlong(568, "[D] D:4").Count(width => width >= 50));

    [Fact]
    public void A_finger_that_two_chords_share_stands_still_while_they_change()
    {
        var film = Read("scene\ninstrument view=neck\nplay [C] D:4 [Am] D:4");
        using var easel = new Easel(Checkout);

        // Each chord lasts 3 seconds, so these are the middles of the two. If the finger's colour
        // is missing from the row, First throws and the test fails.
        Assert.Equal(MiddleFingerAt(1.5), MiddleFingerAt(4.5));

        int MiddleFingerAt(double time)
        {
            film.Draw(easel, time);
            return Enumerable.Range(0, Film.Width).First(x => easel.Frame.GetPixel(x, 360) == Palette.Finger(2));
        }
    }

    /// <summary>
    /// The open string sounds for 3 seconds and the frame is from the first, so the finger for the
    /// coming 1/1 must still keep off this row.
    /// </summary>
    [Fact]
    public void Beside_an_open_string_no_finger_touches_it() => Assert.Empty(SkinAlong(604, "1:4 1/1"));

    /// <summary>The widths of what is seen of a hand on a ukulele's neck, in a row of pixels.</summary>
    static IEnumerable<int> SkinAlong(int row, string example)
    {
        using var easel = new Easel(Checkout);
        Read($"scene\ninstrument\nplay {example}", "ukulele").Draw(easel, 1);
        // A row such as "xx  xxx" gives 2 and 3. The pixels are read into the string before the
        // easel is disposed; only the lengths are worked out later.
        return string.Concat(Enumerable.Range(0, 1000).Select(x => easel.Frame.GetPixel(x, row) == Hand.Skin ? 'x' : ' '))
            .Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(run => run.Length);
    }

    /// <summary>
    /// The first note names only its stroke and so takes the plectrum from the line; the second
    /// names buzz, which wins.
    /// </summary>
    [Fact]
    public void What_a_note_says_itself_holds_over_its_line() => Assert.Equal([Manner.Plectrum, Manner.Buzz],
        Read("scene\nplay 2,down 3,up,buzz with=plectrum").Shots[0].Touches.Select(touch => touch.Manner));

    [Theory]
    [InlineData("say 你好", "guitar", "test.video:1: a script begins")]
    [InlineData("scene\ndance", "guitar", "test.video:2: unknown step")]
    [InlineData("scene\nplay 5", "ukulele", "test.video:2: string 5 cannot")]
    [InlineData("scene\nplay [C] 6", "guitar", "test.video:2: string 6 cannot")]
    [InlineData("scene\nplay D", "guitar", "test.video:2: a strum needs a chord")]
    [InlineData("scene\nplay [C]", "keyboard", "test.video:2: the keyboard has neither")]
    [InlineData("scene\nguide\nplay C4", "keyboard", "test.video:2: \"guide\" stands right before a sentence")]
    public void A_mistake_is_reported_with_its_line(string script, string instrument, string message) =>
        Assert.StartsWith(message, Assert.Throws<ContentException>(() => Read(script, instrument)).Message);

    [Fact]
    public void A_video_comes_with_captions_and_marked_sentences_and_is_made_again_only_when_its_script_changes()
    {
        Assert.Superset(new HashSet<string> { "picture/StaffActor", "sound/Synth" },
            typeof(VideoBuilder).Assembly.GetManifestResourceNames().ToHashSet());
        // The cache lies below the temporary folder too, so the count of its directories shows
        // only what this test has built.
        var workspace = new Workspace(root.FullName, new BuildCache(Path.Combine(root.FullName, "cache")));
        var script = Path.Combine(root.CreateSubdirectory("content/videos").FullName, "test.video");
        var builder = new VideoBuilder(workspace, Synth);

        Build("scene night\nwait 0.45\nguide\nsay 弹/彈\nplay C4\nguide again\nsay 再弹/再彈\nsay 好");
        // A comment line alone must lead to the same cache entry, hence the single directory
        // expected next.
        Build("# The same.\nscene night\nwait 0.45\nguide\nsay 弹/彈\nplay C4\nguide again\nsay 再弹/再彈\nsay 好");
        Assert.Single(Directory.GetDirectories(Path.Combine(root.FullName, "cache/videos")));
        Assert.Equal((0.5, "彈"), FirstCaption("test-keyboard"));
        // Each guide becomes a clip of its own, whose captions count from its own start: 0.5 in
        // the whole video is 0.0 here. With the whole video that makes three films.
        Assert.Equal((0.0, "彈"), FirstCaption("test-guide-keyboard"));
        Assert.Equal((0.0, "再彈"), FirstCaption("test-guide-again-keyboard"));
        Assert.Equal(3, Directory.GetFiles(Path.Combine(workspace.Media, "videos"), "*.mp4").Length);

        // New words under the same name must replace the captions of the earlier build.
        Build("scene night\nsay 听/聽");
        Assert.Equal((0.0, "聽"), FirstCaption("test-keyboard"));

        void Build(string text)
        {
            File.WriteAllText(script, text);
            builder.Build(new WantedVideo("test", "keyboard", 0));
        }

        (double, string) FirstCaption(string name)
        {
            var caption = JsonNode.Parse(workspace.Read($"build/media/videos/{name}.json"))!["captions"]![0]!;
            return ((double)caption["from"]!, (string)caption["traditional"]!);
        }
    }
}
