/*
 * Arranges songs by name from the checked-out project and compares the result with what lessons
 * teach, with the written score and with known error messages. A name becomes a Song through
 * Arrange, and its strokes hold the stops that say which string, fret and finger take a note. Some
 * tests flatten these into short texts with Describe, others pass the song through ScoreWriter and
 * MusicXML to see what the app reads back. The tune reader is also tried alone, on small texts
 * that begin with Head. Expected values depend on the project's content, so a changed tune can
 * fail a test here without any change of code.
 */
using SkiaSharp;
using Vesk.App.Notation;

namespace Vesk.Songs.Tests;

public class ArrangingTests
{
    const string Head = "T:Test\nM:4/4\nL:1/4\nQ:1/4=120\nK:G\n";

    static readonly Workspace Project = Workspace.Locate();

    static Song Arrange(string name) => new SongSources(Project).Arrange(SongName.Parse(name));

    /// <summary>
    /// Writes a stop as string:fret:finger, so 3:2:2 is the third string at the second fret with
    /// the second finger, and 3:0:0 is the open third string. Stops of one stroke are joined by the
    /// same space as separate strokes, so the text doesn't tell a chord from single notes in a row.
    /// Keyboard stops show 0 for string and fret, which leaves the finger as the only telling
    /// number.
    /// </summary>
    static string Describe(IEnumerable<Stroke> strokes) => string.Join(' ',
        strokes.SelectMany(stroke => stroke.Stops).Select(stop => $"{stop.String}:{stop.Fret}:{stop.Finger}"));

    [Fact]
    public void Every_song_of_the_worlds_is_playable_and_reads_back_as_arranged()
    {
        // Songs are arranged in parallel, so nothing in here may write to shared state. Faults are
        // gathered before the assertion, so that one run names the faulty songs together instead
        // of stopping at the first.
        var faults = WantedSongs.In(Project).AsParallel().SelectMany(wanted =>
        {
            var song = Arrange(wanted.Name);
            // The score is written and then read back by the app's own reader. That reader must be
            // told whether it is for a ukulele, and a song without strings counts as not being
            // one.
            var score = new MusicXML(new ScoreWriter(song).Write(), song.Strings?.IsUkulele ?? false);
            // Score faults come first, and only the first fault of a song is kept, as one mistake
            // can bring many others after it. A lyric fault therefore shows only when the score
            // has none.
            return ScoreCheck.Faults(song, score).Concat(ScoreCheck.LyricFaults(song.Tune, LyricWriter.Write(song.Tune)))
                .Take(1).Select(fault => $"{wanted.Name}: {fault}");
        }).ToList();
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Only the beginning is compared, so the rest of a song may change freely. The strum or
    /// picking in a name counts too: pick-a2 begins with the open strings 6, 3, 2 and 1.
    /// </summary>
    [Theory]
    [InlineData("guitar_open-morning_notes", "3:0:0 2:0:0 1:0:0")]
    [InlineData("guitar_hot-buns_notes", "2:0:0 3:2:2 3:0:0")]
    [InlineData("guitar_spider_notes", "6:1:1 6:2:2 6:3:3 6:4:4")]
    [InlineData("ukulele_uke-morning_notes", "4:0:0 3:0:0 2:0:0 1:0:0")]
    [InlineData("guitar_first-snow_pick-a2", "6:0:0 3:0:0 2:0:0 1:0:0")]
    [InlineData("keyboard_keys-morning_notes", "0:0:1 0:0:2 0:0:3")]
    [InlineData("keyboard_broken-bass_notes", "0:0:5 0:0:1 0:0:3 0:0:1")]
    public void Songs_begin_with_the_strings_frets_and_fingers_that_their_lessons_teach(string name, string expected) =>
        Assert.StartsWith(expected, Describe(Arrange(name).Strokes));

    /// <summary>
    /// Here the whole bar must match, so an added or missing note fails as well as another finger.
    /// An ending such as up10 raises the tune by that many semitones, which moves the hand to other
    /// frets.
    /// </summary>
    [Theory]
    [InlineData("guitar_spanish-romance_notes", 8, "5:0:0 1:8:4 2:5:1 3:5:1 1:7:3 2:5:1 3:5:1 1:5:1 2:5:1 3:5:1")]
    [InlineData("guitar_spanish-romance_notes", 11, "6:7:1 1:11:4 2:7:1 3:8:2 1:8:3 2:7:1 3:8:2 1:7:1 2:7:1 3:8:2")]
    [InlineData("guitar_gymnopedie_notes", 4, "6:3:2 2:3:3 1:2:1 1:5:4")]
    [InlineData("guitar_gymnopedie_notes", 8, "6:3:1 4:4:3 3:4:4 2:3:2")]
    [InlineData("ukulele_lullaby_notes_up10", 15, "1:8:4 1:5:1 2:6:2")]
    [InlineData("ukulele_farewell_notes_up7", 18, "1:0:0 2:2:1 1:0:0 1:5:4 1:4:3")]
    [InlineData("ukulele_brother-john_notes_up5", 8, "3:0:0 2:3:3 3:0:0")]
    [InlineData("ukulele_little-star_melchord_up5", 6, "3:0:0 2:3:3 2:3:3 2:1:1 2:1:1")]
    [InlineData("guitar_minuet-g_notes", 21, "2:8:4 1:0:0 1:2:2 1:3:3 2:3:3")]
    [InlineData("guitar_slide-road_notes", 2, "3:2:2 3:4:2 2:3:1 3:2:2 3:4:2 3:0:0")]
    [InlineData("guitar_slide-road_notes", 4, "2:3:3 2:5:3 1:3:1 2:5:3 2:3:3 2:0:0")]
    [InlineData("guitar_chord-walk_notes", 3, "5:0:0 3:2:3 2:1:1 1:0:0")]
    [InlineData("guitar_spider_notes", 10, "3:4:4 3:3:3 3:2:2 3:1:1")]
    public void Bars_are_held_as_their_lessons_teach(string name, int bar, string expected)
    {
        var song = Arrange(name);
        // The division drops the remainder and bars count from 1. In 4/4 a bar has 960 ticks, so a
        // stroke at 1920 is in bar 3. A note held over from the bar before isn't listed, since
        // only its start counts.
        Assert.Equal(expected, Describe(song.Strokes.Where(stroke => stroke.Start / song.Tune.Bar + 1 == bar)));
    }

    [Theory]
    [InlineData("little-ducks_notes_up5", 2, "1234 55 5555 4")]
    [InlineData("brother-john_notes_up5", 4, "234 234")]
    [InlineData("jasmine_notes_up5_speed85", 2, "1123553")]
    [InlineData("canon_notes_up12_speed90", 14, "13531252")]
    [InlineData("eight-keys_notes", 4, "1231 2345")]
    [InlineData("new-year_notes_speed80", 9, "1323 121")]
    [InlineData("minuet-g_notes_up12_speed80", 8, "23213 23453")]
    [InlineData("minuet-g_notes_up12_speed80", 33, "3512 3")]
    [InlineData("black-keys_notes_speed90", 8, "32343 4")]
    [InlineData("farewell_notes_up5_speed90", 14, "31254")]
    [InlineData("going-home_notes_up5", 18, "355")]
    [InlineData("deck-halls_notes_up5", 13, "321 5432")]
    public void A_hand_keeps_its_finger_on_a_key_and_moves_at_long_notes_or_over_the_thumb(
        string name, int firstBar, string expected)
    {
        var song = Arrange($"keyboard_{name}");
        // Strokes are grouped by bar, and as many groups are taken as the expected text has words.
        // A bar in which no stroke starts forms no group and so isn't counted. Of a chord only the
        // first stop gives its finger, so "1231 2345" stands for eight strokes in two bars.
        var bars = song.Strokes.GroupBy(stroke => stroke.Start / song.Tune.Bar + 1, stroke => stroke.Stops[0].Finger)
            .SkipWhile(bar => bar.Key < firstBar).Take(expected.Split(' ').Length);
        Assert.Equal(expected, string.Join(' ', bars.Select(bar => string.Concat(bar))));
    }

    [Fact]
    public void No_hand_changes_its_finger_on_a_key_that_it_strikes_again_soon()
    {
        var faults = WantedSongs.In(Project).Select(wanted => SongName.Parse(wanted.Name))
            .Where(name => name.Instrument == "keyboard")
            .SelectMany(name => new[] { true, false }.SelectMany(isLeft =>
            {
                // Each hand is looked at by itself, as otherwise a stroke of the other hand could
                // come between two strokes on the same key.
                var strokes = new SongSources(Project).Arrange(name).StrokesOf(isLeft);
                return from pair in strokes.Zip(strokes.Skip(1))
                       where pair.Second.Start - pair.First.Start < Ticks.Half && pair.First.Stops.Any(stop =>
                           pair.Second.Stops.Any(next => next.Pitch == stop.Pitch && next != stop))
                       select $"{name.Text} at {pair.Second.Start}";
            }));
        Assert.Empty(faults);
    }

    [Theory]
    [InlineData("keyboard_two-hands_notes")]
    [InlineData("keyboard_diudiu-tong_notes")]
    public void No_note_is_cut_off_at_the_edge_of_its_staff(string name)
    {
        foreach (var staff in KeyboardFiles.Of(Arrange(name)).Where(file => file.Name.StartsWith("staff-")))
        {
            using var picture = SKBitmap.Decode(staff.Content);
            // A pixel that isn't fully transparent in the top or bottom row means that something
            // drawn reaches the edge of the picture. The two alphas are added, so one sum covers
            // both rows of a column.
            Assert.DoesNotContain(Enumerable.Range(0, picture.Width), x =>
                picture.GetPixel(x, 0).Alpha + picture.GetPixel(x, picture.Height - 1).Alpha > 0);
        }
    }

    /// <summary>
    /// The last stroke has five stops, and the order matters: the first two belong to the left hand
    /// and the other three to the right.
    /// </summary>
    [Fact]
    public void A_chord_that_spans_a_tenth_is_shared_between_the_hands() => Assert.Equal([true, true, false, false, false],
        Arrange("keyboard_blues-shuffle_notes_up12").Strokes[^1].Stops.Select(stop => stop.IsLeftHand));

    /// <summary>
    /// Counts the strings in the first stroke that has the shape of F. Without the ending barre it
    /// is the small shape on four strings, with it all six are struck.
    /// </summary>
    [Theory]
    [InlineData("guitar_to-the-sea_strum-s4", 4)]
    [InlineData("guitar_to-the-sea_strum-s4_barre", 6)]
    public void F_is_a_full_barre_only_on_request(string name, int strings) =>
        Assert.Equal(strings, Arrange(name).Strokes.First(stroke => stroke.Shape?.Chord.Name == "F").Stops.Length);

    [Fact]
    public void Tunes_know_keys_accidentals_triplets_and_ties()
    {
        // In G major the first F is sharp (66). The natural sign makes it 65 and still holds for
        // the next F, but ends with the bar, so the F of bar 2 is 66 again.
        var tune = AbcReader.Read(Head + "F =F F (3C/D/E/ | F2 z G- | G4 |]", "tune.abc");
        Assert.Equal([66, 65, 65, 60, 62, 64, 66, 67], tune.Notes.Select(note => note.Top));
        // A quarter has 240 ticks. The triplet's eighths shrink from 120 to 80, and the tied G
        // becomes one note of 240 + 960 = 1200. The rest gives no note.
        Assert.Equal([240, 240, 240, 80, 80, 80, 480, 1200], tune.Notes.Select(note => note.Length));
    }

    [Theory]
    [InlineData(Head + "G4 |\nG A B |]", "tune.abc:7: bar 2 has 3 beats, not 4")]
    [InlineData(Head + "\"Hm\"G4 |]", "tune.abc:6: unknown chord \"Hm\"")]
    [InlineData(Head + "G2 A2 |]\nw: 一", "tune.abc:7: 1 words for 2 notes")]
    [InlineData(Head + "G2- A2 |]", "tune.abc:6: a tie must lead to the same note")]
    [InlineData("T:Test\nM:4/4\nL:1/4\nK:G\nG4 |]", "tune.abc:5: Q: is missing before the first bar")]
    public void A_wrong_tune_fails_with_file_and_line(string abc, string message) =>
        Assert.Equal(message, Assert.Throws<ContentException>(() => AbcReader.Read(abc, "tune.abc")).Message);

    [Theory]
    [InlineData("guitar_nothing_notes", "content/songs/nothing/tune.abc is missing")]
    [InlineData("guitar_jasmine_strum-zz", "unknown arrangement")]
    [InlineData("ukulele_thumb-steps_notes", "bar 2: the ukulele cannot play")]
    public void A_song_that_cannot_be_made_says_why(string name, string reason) =>
        Assert.Contains(reason, Assert.Throws<ContentException>(() => Arrange(name)).Message);

    [Fact]
    public void The_check_notices_a_score_that_differs_from_the_arrangement()
    {
        var song = Arrange("guitar_hot-buns_notes");
        // The fret is changed in the written text only, while the pitch beside it stays. The check
        // has to see that string and fret now lead to another note.
        var score = new MusicXML(new ScoreWriter(song).Write().Replace("<fret>2</fret>", "<fret>3</fret>"), isUkulele: false);
        Assert.Contains("bar 2: string and fret do not give the pitch", ScoreCheck.Faults(song, score));
    }

    /// <summary>
    /// A name ending in up5 raises the tune by five semitones, so the scale of G has to be named C.
    /// An empty scale means that the notes carry no scale name.
    /// </summary>
    [Theory]
    [InlineData("guitar_woodpecker_notes", true, "")]
    [InlineData("ukulele_woodpecker_notes_up5", false, "")]
    [InlineData("guitar_eight-steps_notes", false, "G")]
    [InlineData("guitar_eight-steps_notes_up5", false, "C")]
    public void A_score_asks_for_a_plectrum_and_names_its_scale(string name, bool hasPlectrum, string scale)
    {
        var score = new MusicXML(new ScoreWriter(Arrange(name)).Write(), name.StartsWith("ukulele", StringComparison.Ordinal));
        Assert.Equal(hasPlectrum, score.hasPlectrum);
        Assert.All(score.notes.Where(note => note._string > 0), note => Assert.Equal(scale, note.modeName));
    }

    [Fact]
    public void The_chord_library_is_keyed_as_the_app_keys_a_scores_diagrams()
    {
        var rules = Json.Text(new ChordTables(new SongSources(Project).Chords(StringInstrument.Guitar)).Rules);
        var score = new MusicXML(new ScoreWriter(Arrange("guitar_summer-seventeen_strum-s4")).Write(), isUkulele: false);
        // The key that the app computes from a diagram in the score must occur literally in the
        // library's text, otherwise the app couldn't look the chord up.
        Assert.All(score.harmonyList, chord => Assert.Contains(chord.GetChordStringFret(6), rules));
        // This is the C chord, written as string_fret. The sixth string has -1 because it isn't
        // played, and the pairs after it leave out open and unplayed strings.
        Assert.Contains("\"1_0,2_1,3_0,4_2,5_3,6_-1\",\"chordFingerPair\":\"2-1,4-2,5-3\"", rules);
    }
}
