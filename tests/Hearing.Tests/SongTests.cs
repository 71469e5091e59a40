/*
 * Checks the song's clock and what the speaker gives out: speed, position, end of song, metronome,
 * loops and lost devices. The room moves time on and the engine reports only when dispatched;
 * Lesson.Run does both for each frame, while calling Room.Advance alone leaves an event pending.
 * Attack times are taken from the collected output, positions from the engine, so that sound and
 * clock are checked separately.
 */
namespace Vesk.Hearing.Tests;

public class SongTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(0.75)]
    [InlineData(0.5)]
    public void Slowing_down_keeps_pitch_and_moves_attacks_with_the_clock(double speed)
    {
        var notes = Enumerable.Range(1, 4).Select(i => new ScoreNote(i * 0.5, [57], 0.25));
        var lesson = new Lesson(new Track(SynthPlayer.Render(Timbre.Guitar, notes))) { Engine = { Speed = speed } };

        lesson.Engine.Play();
        lesson.Run(2.6 / speed);

        var onsets = Lesson.Onsets(lesson.Output);
        Assert.Equal(notes.Select(note => note.Time / speed), onsets, (due, heard) => Math.Abs(due - heard) < 0.003);
        var readings = Offline.Tune(new Sound([.. lesson.Output], 1, 48000));
        // The second note sounds from 1 to 1.25 s of the song, so 1.13 lies in its middle at any
        // speed. Slowing down by plain stretching would lower the pitch, at half speed by an
        // octave from 57 to 45.
        Assert.Equal(57, readings.First(one => one.Seconds > 1.13 / speed).Reading.Midi, 0.02);
    }

    [Fact]
    public void Position_is_exact_after_a_seek_smooth_in_play_and_kept_at_a_stop()
    {
        var lesson = new Lesson { Engine = { Speed = 0.5 } };
        lesson.Engine.Play();
        lesson.Run(1);

        lesson.Engine.Seek(12.345);
        // Exact equality, before a frame has run: a seek must show at once and not wait for the
        // speaker.
        Assert.Equal(12.345, lesson.Engine.Position);
        lesson.Run(0.1);
        for (var frame = 0; frame < 30; frame++)
        {
            var before = lesson.Engine.Position;
            lesson.Run(Lesson.Frame);
            // At half speed a frame of 1/60 s moves the song by 1/120 s. Reading the position
            // frame by frame would reveal a clock that moves in steps of whole device blocks.
            Assert.Equal(Lesson.Frame / 2, lesson.Engine.Position - before, 1e-4);
        }

        var stoppedAt = lesson.Engine.Position;
        lesson.Engine.Stop();
        lesson.Run(1);
        Assert.Equal(stoppedAt, lesson.Engine.Position);
    }

    [Theory]
    [InlineData("nothing", 1)]
    [InlineData("stop", 0)]
    [InlineData("seek", 0)]
    [InlineData("close", 0)]
    public void Only_a_natural_end_is_reported_and_only_once(string intervention, int ends)
    {
        var lesson = new Lesson(new Track(Lesson.Tone(440, 1)));
        lesson.Engine.Play();
        // Advances without dispatching, so the tone has ended but nobody has been told. The
        // intervention falls into that gap and must withdraw the report; without one, the position
        // rests at the song's length.
        lesson.Room.Advance(1.1);

        Action intervene = intervention switch
        {
            "stop" => lesson.Engine.Stop,
            "seek" => () => lesson.Engine.Seek(0),
            "close" => lesson.Engine.Close,
            _ => () => Assert.Equal(1, lesson.Engine.Position),
        };
        intervene();
        lesson.Run(0.8);

        Assert.Equal(ends, lesson.Ends);
    }

    [Fact]
    public void A_song_is_over_once_a_late_speaker_has_played_its_end()
    {
        const double Latency = 0.4;
        var lesson = new Lesson(new Track(Lesson.Tone(440, 1))) { Room = { RoundTrip = Latency }, Engine = { RoundTrip = Latency } };
        lesson.Engine.Play();

        // With a latency of 0.4 s the end of the one-second song is heard at 1.4 s, so it must not
        // be reported at 1.2 s but must be by 1.6 s.
        lesson.Run(1.2);
        Assert.Equal(0, lesson.Ends);
        lesson.Run(0.4);
        Assert.Equal(1, lesson.Ends);
    }

    [Fact]
    public void The_metronome_counts_song_beats_without_the_accompaniment()
    {
        var lesson = new Lesson(new Track(Lesson.Tone(440, 3)))
        {
            Engine = { Metre = new Metre(60, 6, 8), MetronomeOn = true, AccompanimentOn = false, Speed = 0.8 },
        };

        lesson.Engine.Seek(0.25);
        lesson.Engine.Play();
        lesson.Run(2);

        // Clicks fall on 0.5, 1 and 1.5 s of the song. Starting from 0.25 at speed 0.8, the first
        // comes after (0.5 - 0.25) / 0.8 = 0.3125 s. A tone that was still audible would add an
        // onset at the start.
        Assert.Equal([0.3125, 0.9375, 1.5625], Lesson.Onsets(lesson.Output), (due, heard) => Math.Abs(due - heard) < 0.001);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    public void A_loop_keeps_the_beat_and_hears_its_last_note_out_however_late_the_speaker(double latency)
    {
        // The loop lasts 2.5 s, no whole number of beats of 0.6 s: a bare jump from 6.6 to 4.1
        // would leave 0.7 s between the clicks at 6.0 and 4.2. The last note is played at 6.63,
        // after the loop's end, and must still be matched.
        const double Start = 4.1, End = 6.6, LastNote = 6.58, Late = 0.05;
        var lesson = new Lesson
        {
            Room = { RoundTrip = latency },
            Engine = { RoundTrip = latency, Metre = new Metre(100, 4, 4), MetronomeOn = true, Loop = (Start, End, false) },
        };
        lesson.Engine.Ended += () => lesson.Engine.Seek(Start);
        lesson.Room.PlayAlong(Timbre.Guitar, [new ScoreNote(LastNote + Late, [57], 0.4)]);
        lesson.Engine.Seek(Start);
        lesson.Engine.Play();
        for (var pass = 1; pass <= 4; pass++)
        {
            while (lesson.Engine.Position < LastNote - 0.2)
                lesson.Run(Lesson.Frame);
            lesson.Engine.Expect(new NoteRequest(0, [57]) { Time = LastNote });
            // Leaves once the position has jumped back to the start, by which time the pass just
            // finished must have its verdict.
            while (lesson.Engine.Position > LastNote - 0.2)
                lesson.Run(Lesson.Frame);
        }

        var clicks = Lesson.Onsets(lesson.Output);
        Assert.All(clicks.Zip(clicks.Skip(1)), pair => Assert.Equal(0.6, pair.Second - pair.First, 0.002));
        Assert.Equal(4, lesson.Verdicts.Count(verdict => verdict.Matched && Math.Abs(verdict.OnsetMs - 1000 * Late) < 20));
    }

    [Fact]
    public void A_loop_ends_once_in_each_pass_though_the_clock_of_a_speaker_with_large_blocks_steps_back()
    {
        // A block of 4096 samples lasts about 85 ms at 48 kHz. If the position steps back across
        // the end of the loop, crossing it again must not count as another end.
        var lesson = new Lesson { Room = { DeviceBlock = 4096 }, Engine = { Metre = new Metre(100, 4, 4), Loop = (2, 4.4, false) } };
        lesson.Engine.Ended += () => lesson.Engine.Seek(2);
        lesson.Engine.Seek(2);
        lesson.Engine.Play();
        lesson.Run(10 * 2.4 + 1);
        Assert.Equal(10, lesson.Ends);
    }

    [Fact]
    public void Without_devices_the_song_goes_on_and_requests_are_answered()
    {
        var lesson = new Lesson();
        var changes = 0;
        lesson.Engine.DevicesChanged += () => changes++;
        lesson.Engine.Play();
        lesson.Run(0.5);

        lesson.Room.SpeakerConnected = lesson.Room.MicrophoneConnected = false;
        lesson.Judge([new ScoreNote(1, [60], 0.3)]);
        Assert.False(lesson.Engine.HasMicrophone);
        // Judge asks at 0.8 s, 0.2 s before the note, and then runs for 1.5 s more, which gives
        // 2.3. Its wait for the position would not finish if the clock stopped with the speaker.
        Assert.Equal(2.3, lesson.Engine.Position, 0.03);

        lesson.Room.SpeakerConnected = lesson.Room.MicrophoneConnected = true;
        ScoreNote[] later = [new(3, [60], 0.3)];
        lesson.Room.PlayAlong(Timbre.Guitar, later);
        lesson.Judge(later);
        Assert.Equal([false, true], lesson.Verdicts.Select(verdict => verdict.Matched));
        // Speaker and microphone go together and return together, and each time a single event
        // covers both.
        Assert.Equal(2, changes);
    }
}
