/*
 * Checks how played notes are judged against the notes a score asks for, with synthesised sound in
 * place of a player. Some tests hand the score and a rendered recording to Offline.Judge and read
 * the verdicts it returns. Others need the engine itself, to hold, seek, change speed or read its
 * Mistuning: they build a Lesson, queue sound in its Room, let time pass with Judge or Run, and
 * then read lesson.Verdicts. Times are in seconds and pitches are MIDI numbers, while OnsetMs
 * tells in milliseconds how late a note came, negative when it was early.
 */
namespace Vesk.Hearing.Tests;

public class JudgingTests
{
    /// <summary>
    /// Chords are written string by string from the highest to the lowest, and 0 stands for a
    /// string that is not played, so CMajor has five notes. Am and A differ in one note only (60 or
    /// 61), as do Em and E (55 or 56).
    /// </summary>
    static readonly int[] CMajor = [64, 60, 55, 52, 48, 0];
    static readonly int[] GMajor = [67, 59, 55, 50, 47, 43];
    static readonly int[] Am = [64, 60, 57, 52, 45, 0];
    static readonly int[] A = [64, 61, 57, 52, 45, 0];
    static readonly int[] Em = [64, 59, 55, 52, 47, 40];
    static readonly int[] E = [64, 59, 56, 52, 47, 40];

    /// <summary>
    /// Each row holds the timbre, the pitches asked, the pitches played, the lateness in seconds
    /// and whether that counts. A note 0.17 early or late counts, one 0.25 late does not, and
    /// neither does the octave below (52 for 64). A chord of four may lack one note, as [50, 57,
    /// 62] for [50, 57, 62, 66], but not two.
    /// </summary>
    public static TheoryData<Timbre, int[], int[], double, bool> Cases => new()
    {
        { Timbre.Guitar, [0, 0, 0, 0, 0, 40], [40], 0, true },
        { Timbre.Guitar, [0, 0, 0, 0, 0, 40], [41], 0, false },
        { Timbre.Guitar, [64], [64], 0.17, true },
        { Timbre.Guitar, [64], [64], -0.17, true },
        { Timbre.Guitar, [64], [64], 0.25, false },
        { Timbre.Guitar, [64], [63], 0, false },
        { Timbre.Guitar, [64], [52], 0, false },
        { Timbre.Guitar, [64], [], 0, false },
        { Timbre.Guitar, [0, 0, 0, 0, 0, 0], [64], 0, false },
        { Timbre.Guitar, CMajor, CMajor, 0.05, true },
        { Timbre.Guitar, CMajor, [45, 52, 57, 60, 64], 0, false },
        { Timbre.Guitar, [40, 47, 52, 56, 59, 64], [40, 47, 52, 55, 59, 64], 0, false },
        { Timbre.Guitar, [45, 52, 57, 61, 64], [45, 52, 57, 61, 65], 0, false },
        { Timbre.Guitar, [40, 47, 52, 55, 59, 64], [41, 47, 52, 55, 59, 64], 0, false },
        { Timbre.Guitar, [43, 47, 50, 55, 59, 67], [50, 55, 59, 67], 0, true },
        { Timbre.Guitar, [50, 57, 62, 66], [50, 57, 62], 0, true },
        { Timbre.Guitar, [50, 57, 62, 66], [50, 62], 0, false },
        { Timbre.Ukulele, [67, 60, 64, 72], [67, 60, 64, 72], 0, true },
        { Timbre.Ukulele, [67, 60, 64, 72], [67, 60, 72], 0, true },
        { Timbre.Ukulele, [67, 60, 64, 72], [67, 60, 65, 72], 0, false },
        { Timbre.Ukulele, [81], [81], -0.04, true },
        { Timbre.Piano, [48, 64, 67], [48, 64, 67], 0.02, true },
    };

    [Theory]
    [MemberData(nameof(Cases))]
    public void Hears_whether_and_when_a_note_was_played(Timbre timbre, int[] asked, int[] played, double late, bool matched)
    {
        // The score asks for the note at second 1, so a lateness of -0.17 puts the sound at 0.83
        // and must be reported as -170 ms.
        var recording = SynthPlayer.Render(timbre, [new ScoreNote(1 + late, played, 0.5)]);
        var lesson = new Lesson();
        lesson.Room.Play(recording);

        lesson.Judge([new ScoreNote(1, asked, 0.5)]);

        var verdict = Assert.Single(lesson.Verdicts);
        Assert.Equal(matched, verdict.Matched);
        // A miss reports an onset of 0. The last argument is a tolerance in milliseconds and has
        // to stay a double, because xunit takes an int there for a number of decimal places.
        Assert.Equal(matched ? 1000 * late : 0, verdict.OnsetMs, 5.0);
    }

    [Theory]
    [InlineData(Timbre.Guitar, 1, 0)]
    [InlineData(Timbre.Ukulele, 0.5, 0.7f)]
    [InlineData(Timbre.Piano, 0.8, 0.7f)]
    [InlineData(Timbre.Voice, 1, 0.5f)]
    public void A_song_played_along_is_right_throughout_and_its_band_alone_never(Timbre timbre, double speed, float leak)
    {
        int[] melody = [60, 62, 64, 64, 64, 67, 65, 64, 62, 62, 60, 72];
        var notes = melody.Select((midi, index) => new ScoreNote(1 + 0.4 * index, [midi], 0.38)).ToArray();
        // The band plays the very melody that is asked for, after a chord at 0.1. What leaks from
        // it into the microphone therefore has the right pitches at the right times, and must
        // still not count as the player's.
        var band = new Track(SynthPlayer.Render(Timbre.Piano, [new ScoreNote(0.1, [48, 55], 0.8), .. notes]));

        // The first pass has a player and expects only hits; the second has the band alone and
        // expects only misses, so an engine that accepts or refuses everything fails one of them.
        foreach (var plays in new[] { true, false })
        {
            var lesson = new Lesson(band) { Room = { Leak = leak, RoundTrip = 0.04 } };
            lesson.Engine.Speed = speed;
            // Matches the RoundTrip of the room above. If the two differed, the onsets would be
            // off by the difference, and 40 ms is far beyond the 3 allowed below.
            lesson.Engine.RoundTrip = 0.04;
            lesson.Room.PlayAlong(timbre, plays ? notes : []);
            lesson.Judge(notes, sung: timbre == Timbre.Voice);

            Assert.Equal(notes.Select(_ => plays), lesson.Verdicts.Select(verdict => verdict.Matched));
            // Takes the median, the seventh smallest of the 12 onsets, so that a few stray ones do
            // not decide. In the pass without a player these are the onsets of misses.
            var usualOnset = lesson.Verdicts.Select(verdict => verdict.OnsetMs).Order().ElementAt(notes.Length / 2);
            Assert.Equal(0, usualOnset, timbre == Timbre.Voice ? 30.0 : 3);
        }
    }

    [Fact]
    public void Devices_that_work_in_blocks_disturb_neither_clock_nor_echo_removal()
    {
        // Ten notes, half a second apart from second 2. The player gets the first five and the
        // band the last five, so of the eight that are judged, numbers six to eight sound from the
        // band alone and must be misses.
        var notes = Enumerable.Range(0, 10).Select(index => new ScoreNote(2 + 0.5 * index, [55 + index % 3], 0.4)).ToArray();
        var band = new Track(SynthPlayer.Render(Timbre.Piano, [new ScoreNote(0.1, [48, 55], 2.5), .. notes[5..]]));
        var lesson = new Lesson(band) { Room = { Leak = 0.7f, DeviceBlock = 1024 } };
        lesson.Room.PlayAlong(Timbre.Guitar, notes[..5]);

        lesson.Judge(notes[..8]);

        Assert.Equal([true, true, true, true, true, false, false, false], lesson.Verdicts.Select(verdict => verdict.Matched));
        lesson.Engine.Seek(1);
        lesson.Run(0.2);
        // Though the devices take 1024 frames at a time, the position has to advance evenly: by
        // one Lesson.Frame in each of 30 steps, to within a millisecond, and not in jumps of a
        // block.
        for (var frame = 0; frame < 30; frame++)
        {
            var before = lesson.Engine.Position;
            lesson.Run(Lesson.Frame);
            Assert.Equal(Lesson.Frame, lesson.Engine.Position - before, 0.001);
        }
    }

    [Fact]
    public void What_was_heard_before_the_microphone_closed_is_forgotten()
    {
        var lesson = new Lesson { Engine = { Listening = true } };
        lesson.Engine.Play();
        // Struck at 0.9, a tenth of a second before the microphone closes, so the last thing heard
        // is a fresh attack on the very pitch that is asked for two seconds later.
        lesson.Room.Player.Play(Timbre.Guitar, [52], 0.3, delay: 0.9);
        lesson.Run(1);
        lesson.Engine.Listening = false;
        lesson.Run(2);

        lesson.Engine.Expect(new NoteRequest(0, [52]) { Time = lesson.Engine.Position });
        lesson.Run(0.6);

        Assert.False(Assert.Single(lesson.Verdicts).Matched);
    }

    [Fact]
    public void One_attack_serves_one_of_quickly_repeated_notes()
    {
        // The slots lie 0.16 apart, so the notes at 1.16 and 1.48 are near enough to count for the
        // slot between them at 1.32, whose own note is left out below. Each attack must be used up
        // by its own slot for that one to be a miss.
        var notes = Enumerable.Range(0, 6).Select(index => new ScoreNote(1 + 0.16 * index, [55], 0.13)).ToArray();

        var verdicts = Offline.Judge(notes, SynthPlayer.Render(Timbre.Guitar, notes.Where((_, index) => index != 2)));

        Assert.Equal([true, true, false, true, true, true], verdicts.Select(verdict => verdict.Matched));
    }

    /// <summary>
    /// The slots are at 1 and 1.328, so the middle is at 1.164. A note at 1.158 is 0.158 from the
    /// first and 0.170 from the second and goes to the first; one at 1.17 has these distances the
    /// other way round and goes to the second.
    /// </summary>
    [Theory]
    [InlineData(0.158, true)]
    [InlineData(0.17, false)]
    public void A_note_between_two_slots_goes_to_the_nearer(double late, bool isFirst)
    {
        ScoreNote[] notes = [new(1, [55], 0.3), new(1.328, [55], 0.3)];

        var verdicts = Offline.Judge(notes, SynthPlayer.Render(Timbre.Guitar, [notes[0] with { Time = 1 + late }]));

        Assert.Equal([isFirst, !isFirst], verdicts.Select(verdict => verdict.Matched));
    }

    [Fact]
    public void Whoever_is_always_late_may_be_nearer_to_the_next_slot()
    {
        // Each note is played 0.16 late with slots 0.3 apart, which leaves it only 0.14 before the
        // next slot. The first eight have pitches of their own, 55 to 62, which show whose they
        // are; the last eight are all 64, so only the lateness seen so far can tell.
        var notes = Enumerable.Range(0, 16).Select(index => new ScoreNote(1 + 0.3 * index, [index < 8 ? 55 + index : 64], 0.25));

        var verdicts = Offline.Judge([.. notes],
            SynthPlayer.Render(Timbre.Guitar, notes.Select(note => note with { Time = note.Time + 0.16 })));

        // Had a note gone to the slot it is nearer to, its onset would read -140 instead of 160.
        Assert.All(verdicts, verdict => Assert.Equal(160, verdict.OnsetMs, 5.0));
    }

    [Theory]
    [InlineData(58)]
    [InlineData(65)]
    public void A_string_that_is_stopped_in_a_room_is_not_played(int midi)
    {
        // The sample at second 1.5, exactly where the second note is asked for. The string is cut
        // dead there, and that sudden change must not pass for an attack.
        const int Stop = Sound.DeviceRate * 3 / 2;
        ScoreNote[] notes = [new(1, [midi], 0.3), new(1.5, [midi], 0.3)];
        var dry = SynthPlayer.Render(Timbre.Guitar, [notes[0] with { Duration = 1 }]).Samples;
        dry.AsSpan(Stop).Clear();
        // Adds three echoes, 700, 1900 and 3100 samples late. They read the dry sound after it was
        // cut, so the room goes on sounding for up to 3100 samples into the second slot.
        var room = dry.Select((sample, i) => sample + EchoAt(i - 700, 0.1f) + EchoAt(i - 1900, -0.08f) + EchoAt(i - 3100, 0.06f));

        var verdicts = Offline.Judge(notes, new Sound([.. room], 1, Sound.DeviceRate));

        Assert.Equal([true, false], verdicts.Select(verdict => verdict.Matched));

        // Before an echo has begun its index is negative and it adds nothing. The index cannot
        // pass the end of dry, since each echo only looks back.
        float EchoAt(int i, float gain) => i < 0 ? 0 : gain * dry[i];
    }

    /// <summary>
    /// Each case contains the 64 that is asked for, and the last column tells whether it may count.
    /// Six open guitar strings or five neighbouring piano keys are a hand laid over everything; two
    /// strings, or five keys spread over almost two octaves, are not.
    /// </summary>
    [Theory]
    [InlineData(Timbre.Guitar, new[] { 40, 45, 50, 55, 59, 64 }, 0.006, false)]
    [InlineData(Timbre.Guitar, new[] { 40, 45, 50, 55, 59, 64 }, 0.05, false)]
    [InlineData(Timbre.Ukulele, new[] { 67, 60, 64, 69 }, 0.006, false)]
    [InlineData(Timbre.Ukulele, new[] { 67, 60, 64, 69 }, 0.04, false)]
    [InlineData(Timbre.Guitar, new[] { 59, 64 }, 0.006, true)]
    [InlineData(Timbre.Piano, new[] { 60, 62, 64, 65, 67 }, 0, false)]
    [InlineData(Timbre.Piano, new[] { 60, 62, 64, 65, 67 }, 0.015, false)]
    [InlineData(Timbre.Piano, new[] { 43, 48, 52, 55, 64 }, 0, true)]
    public void A_hand_over_all_strings_or_keys_is_no_answer_to_one_note(Timbre timbre, int[] notes, double gap, bool matched)
    {
        var lesson = new Lesson { Engine = { Listening = true } };
        foreach (var (i, midi) in notes.Index())
            lesson.Room.Player.Play(timbre, [midi], 1, delay: 1 + gap * i);
        lesson.Engine.Play();

        // Asks for 1.1 although the first string sounds at 1, which keeps slow sweeps within
        // reach: with a gap of 0.05 the 64 comes as the sixth string at 1.25, 0.15 after the time
        // asked.
        lesson.Engine.Expect(new NoteRequest(0, [64]) { Time = 1.1, Accompanied = timbre == Timbre.Piano });
        lesson.Run(1.7);

        Assert.Equal(matched, Assert.Single(lesson.Verdicts).Matched);
    }

    [Theory]
    [InlineData(0.12, false)]
    [InlineData(1, true)]
    public void A_string_that_is_struck_beside_a_louder_one_counts_if_it_rings_on(double seconds, bool matched)
    {
        var sound = SynthPlayer.Render(Timbre.Guitar, [new(1, [55], 1)]);
        // Mixes the 64 in at a fifth of its strength. The index runs over the quieter sound, so
        // that one must not be longer than the louder one; keep seconds at 1 or less.
        foreach (var (i, sample) in SynthPlayer.Render(Timbre.Guitar, [new(1, [64], seconds)]).Samples.Index())
            sound.Samples[i] += 0.2f * sample;

        Assert.Equal(matched, Assert.Single(Offline.Judge([new(1, [64], 0.3)], sound)).Matched);
    }

    [Theory]
    [InlineData(69, true)]
    [InlineData(68, false)]
    public void A_strum_is_judged_by_its_last_string_too_though_the_first_has_its_note(int last, bool matched)
    {
        // The strings follow each other by 12 ms, so the last comes 36 ms after the first. By then
        // 69, 60 and 65 have all sounded, and only that last string, 69 or a wrong 68, decides.
        var strings = new[] { 69, 60, 65, last }.Select((midi, i) => new ScoreNote(1 + 0.012 * i, [midi], 1));

        var verdicts = Offline.Judge([new(1, [69, 60, 65], 1)], SynthPlayer.Render(Timbre.Ukulele, strings));

        Assert.Equal(matched, Assert.Single(verdicts).Matched);
    }

    /// <summary>
    /// The open strings are 67, 60, 64 and 69. Where the chord leaves a string out (0), an open 67
    /// beside it is forgiven. An open 64 where 66 is asked, or 67 where 69 is asked, is a lifted
    /// finger and fails. The last row just lacks the 64, which is forgiven too.
    /// </summary>
    [Theory]
    [InlineData(new[] { 69, 65, 60, 0 }, new[] { 67, 60, 65, 69 }, true)]
    [InlineData(new[] { 69, 66, 62, 0 }, new[] { 67, 62, 66, 69 }, true)]
    [InlineData(new[] { 69, 66, 62, 0 }, new[] { 67, 62, 64, 69 }, false)]
    [InlineData(new[] { 69, 64, 60, 69 }, new[] { 67, 60, 64, 69 }, false)]
    [InlineData(new[] { 67, 64, 60, 67 }, new[] { 67, 60, 67 }, true)]
    public void A_chord_forgives_open_strings_beside_it_and_a_silent_one_but_no_lifted_finger(int[] asked, int[] played, bool matched)
    {
        var strings = played.Select((midi, i) => new ScoreNote(1 + 0.01 * i, [midi], 1));

        var verdicts = Offline.Judge(
            [new(1, asked, 1) { OpenStrings = OpenStrings.Ukulele }], SynthPlayer.Render(Timbre.Ukulele, strings));

        Assert.Equal(matched, Assert.Single(verdicts).Matched);
    }

    // Each is told by a rule of its own, and would count as the chord without it.
    public static TheoryData<Timbre, int[], int[], double> StrumsWithOneWrongString => new()
    {
        { Timbre.Guitar, Em, [41, 47, 52, 55, 59, 64], 0.012 },
        { Timbre.Guitar, Em, [64, 59, 55, 53, 47, 40], 0.006 },
        { Timbre.Guitar, Em, [64, 58, 55, 52, 47, 40], 0.012 },
        { Timbre.Guitar, CMajor, [64, 60, 54, 52, 48], 0.014 },
        { Timbre.Guitar, GMajor, [67, 59, 55, 50, 46, 43], 0.014 },
        { Timbre.Guitar, GMajor, [64, 59, 55, 50, 47, 43], 0.006 },
        { Timbre.Guitar, GMajor, [43, 47, 50, 55, 59, 64], 0.012 },
        { Timbre.Ukulele, [69, 66, 62, 69], [69, 62, 66, 68], 0.014 },
    };

    [Theory]
    [MemberData(nameof(StrumsWithOneWrongString))]
    public void A_strum_with_one_wrong_string_is_not_the_chord(Timbre timbre, int[] asked, int[] played, double gap)
    {
        var strings = played.Select((midi, i) => new ScoreNote(1 + gap * i, [midi], 1));
        // Telling which strings are open makes the test stricter, because such notes may be
        // forgiven beside a chord: a 64 in place of GMajor's 67 is an open guitar string and must
        // still fail.
        var open = timbre == Timbre.Guitar ? OpenStrings.Guitar : OpenStrings.Ukulele;

        var verdicts = Offline.Judge([new(1, asked, 1) { OpenStrings = open }], SynthPlayer.Render(timbre, strings));

        Assert.False(Assert.Single(verdicts).Matched);
    }

    /// <summary>
    /// Asks for 43 at the bottom. The other strings include 55 and 67, its octaves, which must not
    /// stand in for it when 41 or 40 is played instead.
    /// </summary>
    [Theory]
    [InlineData(43, true)]
    [InlineData(41, false)]
    [InlineData(40, false)]
    public void A_chord_of_all_strings_needs_the_lowest_one_s_own_note_though_that_is_dull(int lowest, bool matched)
    {
        int[] others = [47, 50, 55, 59, 67];
        var sound = SynthPlayer.Render(Timbre.Guitar, [new(1, [lowest], 1)]);
        var dull = 0f;
        // A low-pass filter, written back in place: dull moves 1.5 % of the way towards each
        // sample, which takes away the high overtones, and the result is halved. It has to run
        // before the other strings are mixed in, or they would be dulled as well.
        foreach (ref var sample in sound.Samples.AsSpan())
            sample = 0.5f * (dull += 0.015f * (sample - dull));
        foreach (var (place, midi) in others.Index())
        {
            var other = SynthPlayer.Render(Timbre.Guitar, [new(1.006 + 0.006 * place, [midi], 1)]);
            // A string that starts later may give a longer recording, so the sum stops at the
            // shorter of the two. The five strings start from 1.006 to 1.030, after the lowest at
            // 1.
            for (var i = 0; i < Math.Min(sound.Samples.Length, other.Samples.Length); i++)
                sound.Samples[i] += other.Samples[i];
        }

        Assert.Equal(matched, Assert.Single(Offline.Judge([new(1, [43, .. others], 1)], sound)).Matched);
    }

    [Theory]
    [InlineData(0.012, 72, true)]
    [InlineData(0.05, 72, true)]
    [InlineData(0.15, 72, true)]
    [InlineData(0.3, 72, false)]
    [InlineData(0.05, 69, false)]
    [InlineData(0.15, 69, false)]
    public void A_rolled_chord_counts_by_its_first_string_once_its_last_has_been_heard(double gap, int last, bool matched)
    {
        // The first string sounds at 1.05 and the last three gaps later: at 1.5 for a gap of 0.15,
        // which still counts, and at 1.95 for 0.3, which is too slow.
        var strings = new[] { 67, 60, 64, last }.Select((midi, i) => new ScoreNote(1.05 + gap * i, [midi], 1));
        var answeredAt = 0.0;

        var verdicts = Offline.Judge([new(1, [72, 64, 60, 67], 1) { Rolled = true }], SynthPlayer.Render(Timbre.Ukulele, strings),
            answered: (_, time) => answeredAt = time);

        Assert.Equal(matched, Assert.Single(verdicts).Matched);
        // The onset is that of the first string, 50 ms late, however long the roll goes on.
        Assert.Equal(matched ? 50 : 0, verdicts[0].OnsetMs, 5.0);
        // Holds for misses too: no answer may come before the last string has sounded, as that one
        // can still be wrong.
        Assert.True(answeredAt > 1.05 + 3 * gap);
    }

    [Fact]
    public void A_strum_delays_only_the_first_single_note_after_it()
    {
        ScoreNote[] notes = [new(1, [59], 0.3), new(2, [59], 0.3), new(3, [62], 0.3)];
        // Where the first note is asked for, a strum over all six strings sounds, and this is a
        // miss although it contains the 59. The other two notes are played as written.
        var recording = SynthPlayer.Render(Timbre.Guitar, [new(1, [40, 45, 50, 55, 59, 64], 0.5), .. notes[1..]]);
        var times = new List<double>();

        var verdicts = Offline.Judge(notes, recording, answered: (_, time) => times.Add(time));

        Assert.Equal([false, true, true], verdicts.Select(verdict => verdict.Matched));
        // Only the third answer is held to 60 ms. The second follows the strum and may take
        // longer, so its time is left unchecked.
        Assert.InRange(times[2], 3, 3.06);
    }

    [Fact]
    public void A_hit_is_answered_at_once_and_a_miss_only_after_its_window()
    {
        ScoreNote[] notes = [new(1, [59], 0.3), new(2, [59], 0.3)];
        // The second note is left out. The 40 at second 3 keeps the recording going past the time
        // at which the miss has to be answered, 0.2 to 0.4 after its slot.
        var recording = SynthPlayer.Render(Timbre.Guitar, [notes[0], new(3, [40], 1)]);
        var times = new List<double>();

        Offline.Judge(notes, recording, answered: (_, time) => times.Add(time));

        Assert.InRange(times[0], 1, 1.06);
        Assert.InRange(times[1], 2.2, 2.4);
    }

    [Theory]
    [InlineData(-0.03)]
    [InlineData(0)]
    [InlineData(0.35)]
    public void A_track_alone_scores_nothing_from_second_zero_on_however_late_it_is_heard(double delay)
    {
        var notes = new[] { 57, 57, 40, 60, 69, 48 }.Select((midi, index) => new ScoreNote(0.5 * index, [midi], 0.45)).ToArray();
        var track = SynthPlayer.Render(Timbre.Guitar, notes);
        var frames = (int)(delay * track.SampleRate);
        // Shifts the track in either direction. A positive delay puts silence in front, and Skip
        // with a negative count drops nothing; a delay of -0.03 adds no silence and drops the
        // first 30 ms instead.
        var echo = track with { Samples = [.. new float[Math.Max(0, frames)], .. track.Samples.Skip(-frames)] };

        Assert.All(Offline.Judge(notes, echo, track), verdict => Assert.False(verdict.Matched));
    }

    /// <summary>
    /// The rows are a sound driven into clipping at 12 times its strength, one at a 500th of it,
    /// and a weak one that rides on a constant offset of 0.1. One of the notes starts at second 0,
    /// with no silence before it.
    /// </summary>
    [Theory]
    [InlineData(12f, 0)]
    [InlineData(0.002f, 0)]
    [InlineData(0.03f, 0.1f)]
    public void Clipped_faint_and_offset_notes_count(float gain, float offset)
    {
        ScoreNote[] notes = [new(0, [57], 0.4), new(1, [62], 0.4)];
        var sound = SynthPlayer.Render(Timbre.Guitar, notes);
        sound = sound with { Samples = [.. sound.Samples.Select(sample => Math.Clamp(sample * gain + offset, -1, 1))] };

        Assert.All(Offline.Judge(notes, sound), verdict => Assert.True(verdict.Matched));
    }

    [Fact]
    public void A_request_that_comes_late_still_hears_its_note()
    {
        var lesson = new Lesson();
        lesson.Engine.Listening = true;
        lesson.Engine.Play();
        lesson.Room.Player.Play(Timbre.Guitar, [52], 0.5, delay: 0.9);
        lesson.Run(1.15);

        // Asked for at about 1.15, when its time of 1 has passed and the string struck at 0.9 has
        // long begun. The engine has to look back at what it has already heard, and reports 100 ms
        // early.
        lesson.Engine.Expect(new NoteRequest(0, [52]) { Time = 1 });
        lesson.Run(0.5);

        Assert.Equal(-100, Assert.Single(lesson.Verdicts).OnsetMs, 5.0);
    }

    [Fact]
    public void Requests_die_with_their_slot_or_a_jump_but_outlive_a_pause()
    {
        var lesson = new Lesson();
        lesson.Engine.Play();
        lesson.Engine.Expect(new NoteRequest(0, [50]) { Time = 0.2 });
        lesson.Room.Advance(1);
        // The jump drops the request for slot 0, so no verdict on the 50 ever appears.
        lesson.Engine.Seek(5);
        lesson.Engine.Expect(new NoteRequest(1, [51]));
        // Takes the place of the request for 51, as both are for slot 1: the only verdict at the
        // end names 52. Stopping for two seconds neither answers nor drops it.
        lesson.Engine.Expect(new NoteRequest(1, [52]));
        lesson.Run(0.1);
        lesson.Engine.Stop();
        lesson.Run(2);
        Assert.Empty(lesson.Verdicts);

        lesson.Engine.Seek(lesson.Engine.Position);
        lesson.Engine.Play();
        lesson.Run(1);

        Assert.Equal([new PitchVerdict(52, false, 0)], Assert.Single(lesson.Verdicts).Pitches);
    }

    /// <summary>
    /// While the song is held, the wrong 65 at second 1 brings no verdict at all, not even a miss,
    /// and the right 64 at second 4 is a hit. This holds with a window of 0 as well, though the
    /// song stands 0.1 past the time asked for.
    /// </summary>
    [Theory]
    [InlineData(0.2)]
    [InlineData(0)]
    public void A_held_song_waits_for_the_right_note(double window)
    {
        var lesson = new Lesson(new Track(Lesson.Tone(300, 5)));
        lesson.Engine.Seek(2.1);
        lesson.Engine.Hold();
        lesson.Engine.Expect(new NoteRequest(3, [64]) { Time = 2, Window = window });
        lesson.Room.Player.Play(Timbre.Guitar, [65], 0.5, delay: 1);
        lesson.Room.Player.Play(Timbre.Guitar, [64], 0.5, delay: 4);

        lesson.Run(3.9);
        Assert.Empty(lesson.Verdicts);
        lesson.Run(0.3);

        // A held song does not move, so a note cannot be late and the onset is 0 after a wait of
        // four seconds.
        Assert.True(Assert.Single(lesson.Verdicts) is { Slot: 3, Matched: true, OnsetMs: 0 });
        Assert.Equal(2.1, lesson.Engine.Position);
        Assert.Equal(0, lesson.Output.Max());
    }

    [Theory]
    [InlineData(0.21)]
    [InlineData(0.28)]
    public void A_note_that_was_struck_just_before_the_song_went_back_to_wait_for_it_counts(double late)
    {
        var lesson = new Lesson();
        lesson.Engine.Judged += verdict =>
        {
            // Only the miss sends the song back. Without this return the hit would ask for the
            // same note again.
            if (verdict.Matched)
                return;
            lesson.Engine.Seek(1);
            lesson.Engine.Hold();
            lesson.Engine.Expect(new NoteRequest(0, [64]) { Time = 1 });
        };
        // At 0.21 or 0.28 late the note is outside its window but already sounding when the miss
        // makes the handler ask again, so the new request must find an attack that came before it.
        lesson.Room.Player.Play(Timbre.Guitar, [64], 0.5, delay: 1 + late);
        lesson.Judge([new ScoreNote(1, [64], 0.5)]);

        Assert.Equal([false, true], lesson.Verdicts.Select(verdict => verdict.Matched));
    }

    [Theory]
    [InlineData(55, 64, true)]
    [InlineData(55, 62, false)]
    [InlineData(57, 64, false)]
    public void Two_hands_may_be_apart_while_the_song_waits(int left, int right, bool matched)
    {
        var lesson = new Lesson { Engine = { Listening = true } };
        lesson.Engine.Hold();
        lesson.Room.Player.Play(Timbre.Piano, [left], 1, delay: 0.5);
        lesson.Room.Player.Play(Timbre.Piano, [right], 1, delay: 0.6);
        // With a window of 0 the two keys, struck 0.1 apart, still make one chord because the song
        // is held. Each of the two has to be right.
        lesson.Engine.Expect(new NoteRequest(0, [55, 64]) { Window = 0, Accompanied = true });
        lesson.Run(1.5);

        Assert.Equal(matched, lesson.Verdicts.Any(verdict => verdict.Matched));
    }

    [Theory]
    [InlineData(false, 0.025, 55, 64, true)]
    [InlineData(false, 0.015, 55, 63, false)]
    [InlineData(true, 0.05, 55, 64, true)]
    [InlineData(true, 0.05, 56, 64, false)]
    [InlineData(true, 0.01, 55, 64, true)]
    [InlineData(true, 0.01, 56, 64, false)]
    [InlineData(true, 0.01, 0, 64, true)]
    public void A_strum_begins_with_its_first_string_and_may_be_slower_while_the_song_waits(
        bool held, double gap, int third, int last, bool matched)
    {
        // A third of 0 leaves that string out altogether, which the last row forgives, while a
        // wrong 56 in its place fails.
        int[] strings = [.. new[] { 48, 52, third, 60, last }.Where(midi => midi > 0)];
        var lesson = new Lesson { Engine = { Listening = true } };
        lesson.Room.Play(SynthPlayer.Render(Timbre.Guitar, strings.Select((midi, i) => new ScoreNote(1 + gap * i, [midi], 1))));
        (held ? lesson.Engine.Hold : (Action)lesson.Engine.Play)();

        lesson.Engine.Expect(new NoteRequest(0, CMajor) { Time = 1 });
        lesson.Run(2);

        Assert.Equal(matched, lesson.Verdicts.Any(verdict => verdict.Matched));
        // The onset is that of the first string at second 1, even when five strings at a gap of
        // 0.05 take 0.2 seconds. A case without any verdict passes here, so the line above must
        // decide whether there was a hit.
        Assert.All(lesson.Verdicts, verdict => Assert.Equal(0, verdict.OnsetMs, 10.0));
    }

    [Theory]
    [InlineData(48, true)]
    [InlineData(-48, true)]
    [InlineData(-57, false)]
    public void A_first_note_counts_up_to_half_a_semitone_off_which_tells_nothing_of_the_instrument(double cents, bool matched)
    {
        var lesson = new Lesson();
        lesson.Room.Player.Play(Timbre.Guitar, [52], 0.5, delay: 1, cents);

        lesson.Judge([new ScoreNote(1, [52], 0.5)]);

        Assert.Equal(matched, Assert.Single(lesson.Verdicts).Matched);
        // One note is too little to judge an instrument by: even one 57 cents flat, which is a
        // miss, leaves the tuning unremarked.
        Assert.Equal(Mistuning.None, lesson.Engine.Mistuning);
    }

    [Theory]
    [InlineData(45)]
    [InlineData(-45)]
    public void A_first_chord_counts_though_all_its_strings_are_out_of_tune(double cents)
    {
        var lesson = new Lesson();
        lesson.Room.Player.Play(Timbre.Ukulele, [69, 61, 64], 0.5, delay: 1, cents);

        lesson.Judge([new ScoreNote(1, [69, 61, 64], 0.5)]);

        Assert.True(Assert.Single(lesson.Verdicts).Matched);
    }

    /// <summary>
    /// The first three notes are 35 cents sharp and the last one 68. Heard on three different
    /// pitches, the 35 is taken for the whole instrument, which leaves the 64 just 33 off. Heard
    /// three times on the same 55 it may be a single string, and a 64 that is 68 cents sharp is
    /// then nearer to 65.
    /// </summary>
    [Theory]
    [InlineData(50, 55, 59, true)]
    [InlineData(55, 55, 55, false)]
    public void A_sharp_instrument_is_followed_but_not_one_sharp_string(int first, int second, int third, bool matched)
    {
        var notes = new[] { first, second, third, 64 }.Select((midi, index) => new ScoreNote(1 + index, [midi], 0.5)).ToArray();
        var lesson = new Lesson();
        foreach (var note in notes)
            lesson.Room.Player.Play(Timbre.Guitar, note.Pitches, 0.5, delay: note.Time, cents: note == notes[^1] ? 68 : 35);

        lesson.Judge(notes);

        Assert.Equal([true, true, true, matched], lesson.Verdicts.Select(verdict => verdict.Matched));
    }

    [Theory]
    [InlineData(0, 0, Mistuning.None)]
    [InlineData(45, 0, Mistuning.TooHigh)]
    [InlineData(-75, 0, Mistuning.TooLow)]
    [InlineData(200, 0, Mistuning.PerhapsCapo)]
    [InlineData(0, 50, Mistuning.Uneven)]
    [InlineData(0, 40, Mistuning.None)]
    public void What_is_wrong_with_the_tuning_shows_in_notes_and_chords_however_far_off(
        double cents, double apart, Mistuning expected)
    {
        int[][] tunes = [[64, 59, 55, 50], CMajor];
        foreach (var tune in tunes)
        {
            // Gives four single notes for the first tune, and for CMajor the whole chord six
            // times, once for each entry of the array. The comparison is by reference, which works
            // because tunes holds the CMajor array itself.
            var notes = tune.Select((midi, i) => new ScoreNote(1 + 0.5 * i, tune == CMajor ? tune : [midi], 0.4)).ToArray();
            var lesson = new Lesson();
            foreach (var note in notes)
            {
                // Strings are played one by one so that each can have a detuning of its own: apart
                // is added to 55 and 60 only, which are both in CMajor, while the first tune has
                // just the 55. A difference of 40 cents is let pass, and 50 is Uneven.
                foreach (var midi in note.Pitches.Where(midi => midi > 0))
                    lesson.Room.Player.Play(Timbre.Guitar, [midi], 0.4, note.Time, cents + (midi is 55 or 60 ? apart : 0));
            }

            lesson.Judge(notes);

            Assert.Equal(expected, lesson.Engine.Mistuning);

            // Closing forgets the tuning, so that the next song starts without a verdict on the
            // instrument.
            lesson.Engine.Close();
            lesson.Run(0.1);
            Assert.Equal(Mistuning.None, lesson.Engine.Mistuning);
        }
    }

    public static TheoryData<string, int[][]> WrongChords => new()
    {
        { "Am throughout", [Am] },
        { "E throughout", [E] },
        { "G throughout", [GMajor] },
        { "each in place of the other", [Em, Am, Em, Am, A, E, A, E] },
    };

    [Theory]
    [MemberData(nameof(WrongChords))]
    public void Wrong_chords_tell_nothing_of_the_tuning(string name, int[][] played)
    {
        const double Bar = 0.8;
        var lesson = new Lesson();
        var notes = new[] { Am, Em, Am, Em, E, A, E, A }.Select((chord, i) => new ScoreNote(1 + Bar * i, chord, 0.9 * Bar)).ToArray();
        var told = new HashSet<Mistuning>();
        // Collects the tuning at each verdict and not just at the end, so a false alarm that later
        // goes away still fails the test.
        lesson.Engine.Judged += _ => told.Add(lesson.Engine.Mistuning);
        // A shorter list of played chords is repeated. In the last case each chord of a pair
        // sounds where the other is asked for: Em for Am, then A for E, and so on.
        foreach (var (i, note) in notes.Index())
            lesson.Room.Player.Play(Timbre.Guitar, played[i % played.Length], note.Duration, note.Time);

        lesson.Judge(notes);

        // Also fails when no verdict came at all, since the set would then be empty.
        Assert.True(told.SetEquals([Mistuning.None]), $"{name}: {string.Join(' ', told)}");
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void Fingers_that_lie_a_fret_off_are_not_the_instruments_fault_when_an_open_string_is_right(int frets)
    {
        const int OpenString = 64;
        var notes = new[] { OpenString, 67, 65, 62, 60 }.Select((midi, i) => new ScoreNote(1 + 0.5 * i, [midi], 0.4)).ToArray();
        var lesson = new Lesson();
        // All notes but the 64 are a semitone off in the same direction, which alone would look
        // like a mistuned instrument. The open string, which no finger can shift, is right and
        // speaks against that.
        foreach (var note in notes)
            lesson.Room.Player.Play(Timbre.Guitar, [note.Pitches[0] + (note.Pitches[0] == OpenString ? 0 : frets)], 0.4, note.Time);

        lesson.Judge(notes);

        Assert.Equal(Mistuning.None, lesson.Engine.Mistuning);
    }

    [Fact]
    public void A_first_note_a_fret_off_does_not_pass_for_one_out_of_tune()
    {
        // Only at some moments does it begin so that it seems less than half a fret off.
        var note = new ScoreNote(1.00228, [60], 0.7);

        var verdict = Assert.Single(Offline.Judge([note], SynthPlayer.Render(Timbre.Ukulele, [note with { Pitches = [61] }])));

        Assert.False(verdict.Matched);
    }

    [Fact]
    public void A_percussive_note_is_judged_by_its_attack_alone()
    {
        // The slaps have no pitch, just zeros. The second is never played and has to be a miss,
        // and the third comes 0.1 late, which its onset must show.
        ScoreNote[] slaps = [new(1, [0, 0], 0.1), new(1.5, [0, 0], 0.1), new(2, [0, 0], 0.1)];

        var verdicts = Offline.Judge(slaps, SynthPlayer.Render(Timbre.Guitar, [slaps[0], slaps[2] with { Time = 2.1 }]));

        Assert.Equal([true, false, true], verdicts.Select(verdict => verdict.Matched));
        Assert.Equal(100, verdicts[2].OnsetMs, 3.0);
    }

    [Fact]
    public void Muted_strokes_count_though_the_chord_before_them_still_rings()
    {
        int[][] chords = [[43, 47, 50, 55, 59, 67], [41, 48, 53, 57, 60, 65], [48, 52, 55, 60, 64]];
        var bars = Enumerable.Range(0, 18).Select(bar => (Start: 1.0 + bar, Chord: chords[bar % 3])).ToArray();
        // Asks for a stroke without pitches half a second into each bar. What sounds there is the
        // bar's chord struck anew, at the moment when the one from the start of the bar ends.
        var muted = bars.Select(bar => new ScoreNote(bar.Start + 0.5, [], 0.25));
        var played = bars.SelectMany(bar => new[] { (0, 0.5), (0.5, 0.25), (0.75, 0.25) },
            (bar, strum) => new ScoreNote(bar.Start + strum.Item1, bar.Chord, strum.Item2));

        Assert.All(Offline.Judge([.. muted], SynthPlayer.Render(Timbre.Guitar, played)), verdict => Assert.True(verdict.Matched));
    }

    [Fact]
    public void Muted_strokes_count_beside_a_band_that_is_shrill_on_their_beats()
    {
        var beats = Enumerable.Range(2, 20).Select(beat => new ScoreNote(0.5 * beat, [], 0.25)).ToArray();
        // The band sounds on all 20 beats, from 1 to 10.5, with a chord and a note without pitch
        // on each. It is also given to the judge, so that its share in the microphone can be told
        // from the player's.
        var band = SynthPlayer.Render(Timbre.Piano, [.. beats, .. beats.Select(beat => beat with { Pitches = [48, 55, 64] })]);
        var played = beats[4..16];
        // The player strikes the 12 beats from 3 to 8.5. On the last four, from 9 on, only the
        // band is heard, at a quarter of its strength, and these must be misses.
        var leftOut = beats[16..];
        var strokes = played.Select(beat => beat with { Pitches = [40, 45, 50, 55, 59, 64], Duration = 0.03 });
        float[] microphone = [.. band.Samples.Select(sample => 0.25f * sample)];
        foreach (var (i, sample) in SynthPlayer.Render(Timbre.Guitar, strokes).Samples.Index())
            microphone[i] += sample;

        var verdicts = Offline.Judge([.. played, .. leftOut], new Sound(microphone, 1, Sound.DeviceRate), band);

        Assert.Equal([.. played.Select(_ => true), .. leftOut.Select(_ => false)], verdicts.Select(verdict => verdict.Matched));
    }

    [Fact]
    public void A_chord_that_is_missed_tells_which_of_its_keys_were_heard()
    {
        var recording = SynthPlayer.Render(Timbre.Piano, [new(1, [60, 67], 0.5)]);

        var verdict = Offline.Judge([new(1, [60, 64, 67], 0.5)], recording, accompanied: true)[0];

        Assert.False(verdict.Matched);
        // The verdict lists the pitches in the order asked, so the missing 64 is the second.
        Assert.Equal([true, false, true], verdict.Pitches.Select(pitch => pitch.Heard));
    }

    /// <summary>
    /// The score asks for 67. An octave below counts, and so does 55 cents sharp, which is more
    /// than half a semitone, but not 100. A note of the right pitch that lasts just 0.15 seconds is
    /// too short.
    /// </summary>
    [Theory]
    [InlineData(55, 0, 0.5, true)]
    [InlineData(67, 55, 0.5, true)]
    [InlineData(67, 100, 0.5, false)]
    [InlineData(67, 0, 0.15, false)]
    public void A_sung_note_must_be_near_its_pitch_in_any_octave_for_long_enough(
        int midi, double cents, double seconds, bool matched)
    {
        var lesson = new Lesson();
        lesson.Room.Player.Play(Timbre.Voice, [midi], seconds, delay: 1.1, cents);

        lesson.Judge([new ScoreNote(1, [67], 0.8)], sung: true);

        Assert.Equal(matched, Assert.Single(lesson.Verdicts).Matched);
        // The voice begins at 1.1 for a note due at 1, hence 100. The tolerance is 30 ms, where
        // plucked notes are held to 5.
        Assert.Equal(matched ? 100 : 0, lesson.Verdicts[0].OnsetMs, 30.0);
    }
}
