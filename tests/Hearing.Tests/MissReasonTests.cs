/*
 * Checks which common cause the engine names when a learner misses notes. Each test schedules a
 * performance with one known flaw, such as a delay, a shift in pitch, gaps or a loud band, then
 * has Lesson.Judge play the song and ask for the notes as written, and finally reads MissReason.
 * Performance and request use the same time formula, so the flaw is the only difference between
 * them. Many tests expect Various, which guards against naming a cause too eagerly.
 */
namespace Vesk.Hearing.Tests;

public class MissReasonTests
{
    /// <summary>
    /// Repeats some pitches on purpose: a late first 60 can be taken for an early second one, so
    /// timing can't be judged from a single note.
    /// </summary>
    static readonly int[][] Melody = [[60], [60], [67], [67], [69], [69], [67], [65], [65], [64]];
    static readonly int[][] OneNote = [.. Enumerable.Repeat<int[]>([64], 10)];
    static readonly int[][] Chords = [[48, 52, 55, 60, 64], [45, 52, 57, 60, 64], [53, 57, 60, 65], [43, 47, 50, 55, 59, 67]];

    /// <summary>
    /// Notes are 0.6 s apart, so one that is 0.38 s late comes only 0.22 s before the next and must
    /// still count as late. One that is 0.25 s early sounds before Judge has even asked for it. The
    /// same flaw has different names by instrument: a semitone too high is Transposed on the piano
    /// but Various on the guitar, and late singing is SungElsewhere.
    /// </summary>
    [Theory]
    [InlineData(Timbre.Guitar, nameof(Melody), 0.25, 0, MissReason.TooLate)]
    [InlineData(Timbre.Guitar, nameof(Melody), -0.25, 0, MissReason.TooEarly)]
    [InlineData(Timbre.Guitar, nameof(Melody), 0.38, 0, MissReason.TooLate)]
    [InlineData(Timbre.Guitar, nameof(OneNote), 0.25, 0, MissReason.TooLate)]
    [InlineData(Timbre.Guitar, nameof(OneNote), -0.25, 0, MissReason.TooEarly)]
    [InlineData(Timbre.Guitar, nameof(Chords), 0.28, 0, MissReason.TooLate)]
    [InlineData(Timbre.Ukulele, nameof(Melody), 0.3, 0, MissReason.TooLate)]
    [InlineData(Timbre.Piano, nameof(Melody), -0.3, 0, MissReason.TooEarly)]
    [InlineData(Timbre.Piano, nameof(Chords), 0.25, 0, MissReason.TooLate)]
    [InlineData(Timbre.Guitar, nameof(Melody), 0, 1, MissReason.Various)]
    [InlineData(Timbre.Guitar, nameof(Melody), 0.25, 2, MissReason.Various)]
    [InlineData(Timbre.Guitar, nameof(Chords), 0, 3, MissReason.Various)]
    [InlineData(Timbre.Voice, nameof(Melody), 0, -1.5, MissReason.SungTooLow)]
    [InlineData(Timbre.Voice, nameof(Melody), 0, 0.8, MissReason.SungTooHigh)]
    [InlineData(Timbre.Voice, nameof(Melody), 0, -5, MissReason.SungElsewhere)]
    [InlineData(Timbre.Voice, nameof(Melody), 0.35, 0, MissReason.SungElsewhere)]
    [InlineData(Timbre.Piano, nameof(Melody), 0, 1, MissReason.Transposed)]
    [InlineData(Timbre.Piano, nameof(Melody), 0, -2, MissReason.Transposed)]
    [InlineData(Timbre.Piano, nameof(Melody), 0, 12, MissReason.OctaveTooHigh)]
    [InlineData(Timbre.Piano, nameof(Melody), 0, -12, MissReason.OctaveTooLow)]
    [InlineData(Timbre.Piano, nameof(Chords), 0, 12, MissReason.OctaveTooHigh)]
    [InlineData(Timbre.Piano, nameof(Chords), 0, 2, MissReason.Transposed)]
    public void The_reason_is_what_most_missed_notes_have_in_common(
        Timbre timbre, string name, double late, double semitones, MissReason reason)
    {
        // The song comes by name because an attribute can't hold an array of arrays.
        var song = name == nameof(Melody) ? Melody : name == nameof(OneNote) ? OneNote : Chords;
        var lesson = new Lesson();
        for (var i = 0; i < song.Length; i++)
            lesson.Room.Player.Play(timbre, song[i], 0.5, delay: 1 + 0.6 * i + late, cents: 100 * semitones);

        lesson.Judge(
            [.. song.Select((notes, index) => new ScoreNote(1 + 0.6 * index, notes, 0.5))],
            sung: timbre == Timbre.Voice, accompanied: timbre == Timbre.Piano);

        Assert.Equal(reason, lesson.Engine.MissReason);
        Assert.False(lesson.Engine.HearsNothing);
        // The reason must outlast the song, so that it can still be read after closing.
        lesson.Engine.Close();
        Assert.Equal(reason, lesson.Engine.MissReason);
    }

    /// <summary>
    /// One white key is no fixed number of semitones: from 64 to 65 it is one, from 65 to 67 two.
    /// The first two rows move each note by one white key, up and then down. The third stays on a
    /// single key, and the fourth moves only every other note, so neither is a shifted hand.
    /// </summary>
    [Theory]
    [InlineData(new[] { 65, 65, 67, 69, 69, 67, 65, 64, 62, 62 }, MissReason.Transposed)]
    [InlineData(new[] { 62, 62, 64, 65, 65, 64, 62, 60, 59, 59 }, MissReason.Transposed)]
    [InlineData(new[] { 65, 65, 65, 65, 65, 65, 65, 65, 65, 65 }, MissReason.Various)]
    [InlineData(new[] { 65, 64, 67, 67, 69, 65, 65, 62, 62, 60 }, MissReason.Various)]
    public void A_hand_may_lie_one_white_key_aside(int[] played, MissReason reason)
    {
        var notes = new[] { 64, 64, 65, 67, 67, 65, 64, 62, 60, 60 }.Select((midi, index) => new ScoreNote(1 + 0.6 * index, [midi], 0.5));
        var lesson = new Lesson();
        foreach (var (index, midi) in played.Index())
            lesson.Room.Player.Play(Timbre.Piano, [midi], 0.5, delay: 1 + 0.6 * index);

        lesson.Judge([.. notes], accompanied: true);

        Assert.Equal(reason, lesson.Engine.MissReason);
    }

    /// <summary>
    /// Each tone lasts 0.28 s in a grid of 0.6 s, so more than half of the time is silent even for
    /// someone who sings all ten notes. Silence alone therefore can't mean that the singer gave up,
    /// as happens after two notes in the last row.
    /// </summary>
    [Theory]
    [InlineData(10, 0.3, MissReason.SungElsewhere)]
    [InlineData(10, 0.2, MissReason.SungElsewhere)]
    [InlineData(2, 0, MissReason.Various)]
    public void Whoever_sings_late_with_air_between_the_notes_is_told_from_one_who_stops(int sung, double late, MissReason reason)
    {
        var lesson = new Lesson();
        foreach (var (index, pitches) in Melody.Take(sung).Index())
            lesson.Room.Player.Play(Timbre.Voice, pitches, 0.28, delay: 1 + 0.6 * index + late);

        lesson.Judge([.. Melody.Select((pitches, index) => new ScoreNote(1 + 0.6 * index, pitches, 0.5))], sung: true);

        Assert.Equal(reason, lesson.Engine.MissReason);
    }

    /// <summary>
    /// The first two rows differ only in what is sung, the last two only in how loudly the band
    /// leaks into the microphone. The single pitch, 67, is also in the band's chord, so the voice
    /// has to be told from the leak.
    /// </summary>
    [Theory]
    [InlineData(true, 0.3f, MissReason.SungOnOnePitch)]
    [InlineData(false, 0.3f, MissReason.Various)]
    [InlineData(false, 6, MissReason.Drowned)]
    public void A_voice_that_stays_on_one_pitch_is_told_from_one_that_the_band_drowns(bool stays, float leak, MissReason reason)
    {
        var notes = Melody.Select((pitches, index) => new ScoreNote(1 + 0.6 * index, pitches, 0.5)).ToArray();
        var band = notes.Select(note => note with { Pitches = [48, 52, 55, 64, 67] });
        var lesson = new Lesson(new Track(SynthPlayer.Render(Timbre.Guitar, band))) { Room = { Leak = leak } };
        foreach (var note in notes)
            lesson.Room.Player.Play(Timbre.Voice, stays ? [67] : note.Pitches, 0.5, note.Time);

        lesson.Judge(notes, sung: true);

        Assert.Equal(reason, lesson.Engine.MissReason);
    }

    /// <summary>
    /// Each stroke contains the expected 64, so there is one near each note. Notes are 1.05 s
    /// apart, no whole number of strokes: at three a second the distance grows by 0.05 s from note
    /// to note, which is no steady delay.
    /// </summary>
    [Theory]
    [InlineData(3, new[] { 40, 45, 50, 55, 59, 64 })]
    [InlineData(3.5, new[] { 40, 45, 50, 55, 59, 64 })]
    [InlineData(8, new[] { 64 })]
    public void Whoever_strums_or_plucks_away_through_a_song_is_neither_late_nor_early(double strokesPerSecond, int[] strings)
    {
        var notes = Enumerable.Range(0, 12).Select(index => new ScoreNote(1 + 1.05 * index, [64], 0.5)).ToArray();
        var lesson = new Lesson();
        for (var stroke = 0; stroke < 13 * strokesPerSecond; stroke++)
            lesson.Room.Player.Play(Timbre.Guitar, strings, 1 / strokesPerSecond, delay: stroke / strokesPerSecond);

        lesson.Judge(notes);

        Assert.Equal(MissReason.Various, lesson.Engine.MissReason);
    }

    [Fact]
    public void Whoever_leaves_out_the_same_stroke_of_each_bar_is_neither_late_nor_early()
    {
        var notes = Enumerable.Range(0, 16).Select(index => new ScoreNote(1 + 0.4 * index, Chords[0], 0.4)).ToArray();
        var lesson = new Lesson();
        // Drops the third of every four strokes. The same chord sounds 0.4 s before and after each
        // gap, and neither neighbour may be taken for the missing stroke played early or late.
        foreach (var note in notes.Where((_, index) => index % 4 != 2))
            lesson.Room.Player.Play(Timbre.Guitar, note.Pitches, 0.4, note.Time);

        lesson.Judge(notes);

        Assert.Equal(MissReason.Various, lesson.Engine.MissReason);
    }

    /// <summary>
    /// Notes lie at 1, 1.25, 2, 2.25 and so on, and strokes at 1.25, 1.5, 2.25, 2.5. The stroke
    /// meant for 1 hits the note at 1.25 exactly, so half the notes seem to be on time although all
    /// were late.
    /// </summary>
    [Fact]
    public void Whoever_strums_late_is_told_so_though_every_second_stroke_falls_on_the_time_of_another()
    {
        double[] pairs = [1, 2, 3, 4, 5, 6, 7, 8];
        var times = pairs.SelectMany(time => new[] { time, time + 0.25 });
        var notes = times.Select(time => new ScoreNote(time, Chords[0], 0.2)).ToArray();
        var lesson = new Lesson();
        foreach (var note in notes)
            lesson.Room.Player.Play(Timbre.Guitar, note.Pitches, 0.2, note.Time + 0.25);

        lesson.Judge(notes);

        Assert.Equal(MissReason.TooLate, lesson.Engine.MissReason);
    }

    [Theory]
    [InlineData(0.25, MissReason.TooLate)]
    [InlineData(-0.25, MissReason.TooEarly)]
    public void Whoever_is_late_or_early_is_told_so_though_the_microphone_hears_the_band_too(double late, MissReason reason)
    {
        var notes = Melody.Select((pitches, index) => new ScoreNote(2 + 0.6 * index, pitches, 0.5)).ToArray();
        // The band strikes every 0.3 s, with none of the melody's pitches, and so 0.1 s after each
        // expected note. Those attacks are steady too and must not be taken for the learner's
        // timing.
        var band = Enumerable.Range(0, 30).Select(beat => new ScoreNote(0.3 * beat, beat % 2 == 0 ? [43, 50, 71] : [48, 55, 76], 0.3));
        var lesson = new Lesson(new Track(SynthPlayer.Render(Timbre.Guitar, band)));
        foreach (var note in notes)
            lesson.Room.Player.Play(Timbre.Guitar, note.Pitches, 0.5, note.Time + late);
        lesson.Engine.Listening = true;
        lesson.Engine.Play();
        // The engine listens for a second without leak before the band suddenly reaches the
        // microphone. Judge then calls Play on a song that is already running, and the song must
        // simply go on.
        lesson.Run(1);
        lesson.Room.Leak = 1; // The engine doesn't know this room yet.

        lesson.Judge(notes);

        Assert.Equal(reason, lesson.Engine.MissReason);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3f)]
    public void Whoever_leaves_out_notes_is_not_drowned_by_a_soft_band(float leak)
    {
        var notes = Melody.Select((pitches, index) => new ScoreNote(4 + 1.2 * index, pitches, 0.5)).ToArray();
        var band = Enumerable.Range(0, 40).Select(beat => new ScoreNote(0.4 * beat, [48, 52, 55, 64, 67], 0.4));
        var lesson = new Lesson(new Track(SynthPlayer.Render(Timbre.Guitar, band))) { Room = { Leak = leak } };
        // Half of the notes are missing while the band plays on through the gaps. As the sung ones
        // can be heard, the gaps are the learner's and the band is not to blame.
        foreach (var note in notes.Where((_, index) => index % 2 == 0))
            lesson.Room.Player.Play(Timbre.Voice, note.Pitches, 0.5, note.Time);

        lesson.Judge(notes, sung: true);

        Assert.Equal(MissReason.Various, lesson.Engine.MissReason);
    }

    [Fact]
    public void A_silent_microphone_is_told_from_a_learner_who_only_rests()
    {
        var notes = Enumerable.Range(0, 12).Select(index => new ScoreNote(1 + 0.6 * index, [60 + index % 3], 0.5)).ToArray();
        var lesson = new Lesson();
        lesson.Judge(notes);
        Assert.Equal(MissReason.NothingHeard, lesson.Engine.MissReason);
        Assert.True(lesson.Engine.HearsNothing);

        // A single sound, though not a note of the song, proves that the microphone works.
        // HearsNothing stays false from then on, even after a second pass in silence, while
        // MissReason is about the latest pass and says NothingHeard again.
        lesson.Room.Player.Play(Timbre.Guitar, [50], 0.5);
        lesson.Run(1);
        Assert.False(lesson.Engine.HearsNothing);

        lesson.Engine.Seek(0);
        lesson.Judge(notes);
        Assert.Equal(MissReason.NothingHeard, lesson.Engine.MissReason);
        Assert.False(lesson.Engine.HearsNothing);
    }
}
