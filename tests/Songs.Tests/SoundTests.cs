/*
 * Tests sound from the text of a score to the finished samples. Read turns a text into parts with
 * hits, and Render does so for a named file of the project and lets the shared synthesizer play
 * it. The first tests look only at hits and messages; the later ones measure the rendered sound or
 * play it to the listening engine.
 */
using Vesk.Hearing;

namespace Vesk.Songs.Tests;

public sealed class SoundTests
{
    static readonly Workspace Checkout = Workspace.Locate();
    static readonly Synth Synth = new();

    static SoundScore Read(string text, StringInstrument? strings = null) =>
        SoundReader.Read(text, "test.sound", new SongSources(Checkout), strings);

    static Sound Render(string name) => new SoundRenderer(Synth).Render(Read(Checkout.Read(Soundtrack.FileOf(name))));

    [Fact]
    public void A_pattern_follows_the_chords_until_the_loop_ends()
    {
        var score = Read("loop C Am beats=2\nHarp from=G3 1:.5@60 2\n| 3 4@90");

        // The four steps last an eighth each, which fills the two beats of C, and then start over
        // for Am. Step 1 is the chord's root from G3 upwards: 60 for C and 57 for Am. The length
        // .5 carries on to the steps without one.
        Assert.Equal([60, 64, 67, 72, 57, 60, 64, 69], score.Parts[0].Hits.Select(hit => hit.Key));
        Assert.Equal(new Hit(7 * Ticks.Eighth, Ticks.Eighth, 69, 90), score.Parts[0].Hits[^1]);
    }

    [Fact]
    public void A_chord_for_the_learners_strings_has_the_shape_of_their_instrument()
    {
        Assert.Equal([48, 52, 55, 60, 64], Keys(StringInstrument.Guitar));
        // The notes come in the order of the strings, from the fourth to the first, so the
        // ukulele's high G (67) stands before its C (60).
        Assert.Equal([67, 60, 64, 72], Keys(StringInstrument.Ukulele));

        static IEnumerable<int> Keys(StringInstrument strings) =>
            Read("Strings [C]", strings).Parts[0].Hits.Select(hit => hit.Key);
    }

    /// <summary>
    /// The number after the file is the line at fault, and it is missing where the text as a whole
    /// is wrong. In the fourth case a note of three beats starts with a loop of one, so it ends two
    /// beats late.
    /// </summary>
    [Theory]
    [InlineData("tempo 90\nKazoo C4", "test.sound:2: \"Kazoo\" is none of")]
    [InlineData("Harp H4", "test.sound:1: \"H4\" is not a note")]
    [InlineData("Harp 1", "test.sound:1: this needs the chords")]
    [InlineData("loop C\nHarp C4:3", "test.sound:2: the notes end 2 beats after the loop")]
    [InlineData("loop C\nHarp C4:0", "test.sound:2: \"C4:0\" has no length")]
    [InlineData("tempo 90", "test.sound: no instrument plays")]
    public void A_mistake_is_reported_with_its_line(string text, string message) =>
        Assert.StartsWith(message, Assert.Throws<ContentException>(() => Read(text)).Message);

    [Fact]
    public void Music_keeps_its_length_and_has_no_gap_or_click_at_the_seam_after_decoding()
    {
        var samples = SoundFile.Read(SoundFile.ToMp3(Render("music-win"))).Channel(0);

        Assert.Equal(Mixer.Frames(32 * 0.6), samples.Length);
        var steepest = samples.Zip(samples.Skip(1), (from, to) => Math.Abs(to - from)).Max();
        // When the music loops, the last sample is followed by the first. That step may be at most
        // half as big as the steepest one within the music, so it can't stand out as a click.
        Assert.InRange(Math.Abs(samples[0] - samples[^1]), 0, steepest / 2);
        // The last half second must still sound, as silence there would be heard as a gap.
        Assert.InRange(Loudness.Of(samples[^(Synth.Rate / 2)..]), -42, -24);
    }

    [Theory]
    [InlineData("guitar")]
    [InlineData("ukulele")]
    public void The_tuners_strings_are_in_tune_and_fade_to_nothing(string name)
    {
        foreach (var (index, pitch) in StringInstrument.All.Single(each => each.Name == name).Open.Index())
        {
            // The files count strings from 1, the index from 0.
            var samples = Render($"{name}-string-{index + 1}").Channel(0);

            // The tolerance is in semitones, so 0.04 is four cents.
            Assert.InRange(Ear.PitchAt(samples, 0.4, pitch), pitch - 0.04, pitch + 0.04);
            Assert.InRange(samples[^48..].Max(Math.Abs), 0, 1e-4);
        }
    }

    [Theory]
    [InlineData("teacher-in")]
    [InlineData("teacher-out")]
    public void The_teacher_comes_and_goes_without_playing_a_string_that_the_band_waits_for(string name)
    {
        var sound = Render(name);
        Assert.All(StringInstrument.All.SelectMany(each => each.Open), pitch =>
        {
            // Each open string gets a new room, so that a judgement for one can't count for the
            // next.
            var room = new SteppedRoom();
            var isPlayed = false;
            room.Engine.Open(Track.Silent(1));
            room.Engine.Judged += _ => isPlayed = true;
            room.Engine.Listening = true;
            room.Engine.Hold();
            room.Engine.Expect(new NoteRequest(0, [pitch]) { Time = 0 });
            room.Advance(0.2);
            room.Play(sound);
            // The time goes on a little after the sound, so that a note recognized late is still
            // noticed. Dispatch then comes before the flag is read, for the same reason.
            room.Advance(sound.Duration + 0.3);
            room.Engine.Dispatch();

            Assert.False(isPlayed);
        });
    }
}
