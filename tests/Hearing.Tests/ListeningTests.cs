/*
 * Plays synthesised instruments into a simulated room and checks what the engine makes of the
 * microphone: which strings of a chord sound, which keys are down, how long the round trip takes,
 * and what a recording contains. Each test builds its own Lesson, subscribes to engine events
 * before anything sounds, schedules notes with delays, and then steps time with Run, which also
 * dispatches the events. Recording tests write to a temporary file, must stop the recording before
 * reading it, and get it back through Read, which deletes it.
 */
namespace Vesk.Hearing.Tests;

public class ListeningTests
{
    /// <summary>
    /// Each place in these arrays is a string and holds its MIDI pitch; -1 marks a string that the
    /// chord leaves out, which is expected to show as a dash.
    /// </summary>
    static readonly int[] C = [-1, 48, 52, 55, 60, 64];
    static readonly int[] Em = [40, 47, 52, 55, 59, 64];
    static readonly int[] D = [-1, -1, 50, 57, 62, 66];
    static readonly int[] G = [43, 47, 50, 55, 59, 67];
    static readonly int[] UkuleleG = [67, 62, 67, 71];

    /// <summary>
    /// Each row gives the chord asked for, the pitches really struck, the seconds between strokes
    /// and the strings that should show. In the last two rows the ukulele's first and third strings
    /// share pitch 67: a single 67 counts for both, but with a 65 sounding as well neither is
    /// shown. Other rows check that an octave doesn't stand in for its neighbour: without 47 the
    /// second string of Em stays dark although 59 sounds.
    /// </summary>
    public static TheoryData<Timbre, int[], int[], double, string> Chords => new()
    {
        { Timbre.Guitar, C, [48, 52, 55, 60, 64], 0.008, "-11111" },
        { Timbre.Guitar, C, [48, 52, 55, 60, 64], 0.25, "-11111" },
        { Timbre.Guitar, C, [40, 48, 52, 55, 60, 64], 0.008, "-11111" },
        { Timbre.Guitar, C, [45, 52, 57, 60, 64], 0.008, "--1-11" },
        { Timbre.Guitar, C, [48, 52, 55, 61, 64], 0.008, "-111-1" },
        { Timbre.Guitar, C, [], 0, "------" },
        { Timbre.Guitar, Em, [40, 47], 0.008, "11----" },
        { Timbre.Guitar, D, [50, 57, 59, 66], 0.008, "--11-1" },
        { Timbre.Guitar, Em, [40, 52, 55, 59, 64], 0.008, "1-1111" },
        { Timbre.Ukulele, [67, 60, 64, 72], [67, 60, 64], 0.008, "111---" },
        { Timbre.Guitar, Em, [40, 45, 52, 55, 59, 64], 0.008, "1-1111" },
        { Timbre.Guitar, [40, 47, 52, 56, 59, 64], [40, 47, 50, 56, 59, 64], 0.25, "11-111" },
        { Timbre.Ukulele, UkuleleG, [67, 62, 67, 71], 0.008, "1111--" },
        { Timbre.Ukulele, UkuleleG, [67, 62, 71], 0.008, "1111--" },
        { Timbre.Ukulele, UkuleleG, [67, 62, 65, 71], 0.008, "-1-1--" },
    };

    [Theory]
    [MemberData(nameof(Chords))]
    public void Tells_which_strings_of_a_chord_sound_until_they_are_damped(
        Timbre timbre, int[] chord, int[] played, double spacing, string strings)
    {
        var lesson = new Lesson();
        // Starts empty and not as six dashes, so the row in which nothing is played passes only if
        // the engine did report a reading. Six places are read even for a ukulele, whose last two
        // must come out false.
        var shown = "";
        lesson.Engine.ChordRead += reading => shown = string.Concat(Enumerable.Range(0, 6).Select(i => reading[i] ? '1' : '-'));
        lesson.Engine.ListenForChord(chord);
        foreach (var (index, midi) in played.Index())
            lesson.Room.Player.Play(timbre, [midi], 3, delay: 0.2 + index * spacing);

        // Leaves at least 0.4 s after the last stroke: with six notes 0.25 s apart the last one
        // starts at 1.45 s and the run ends at 1.85 s. The notes last 3 s, so they are still
        // ringing when the reading is checked.
        lesson.Run(0.6 + 5 * spacing);
        Assert.Equal(strings, shown);

        // Damping must clear the reading within 0.3 s, well before the notes would have ended by
        // themselves.
        lesson.Room.Player.Silence();
        lesson.Run(0.3);
        Assert.Equal("------", shown);
    }

    /// <summary>
    /// An offset of 45 cents is nearly half a semitone, so each string lies almost midway between
    /// two pitches. The chord must still be recognised, with the common offset reported apart from
    /// it as a mistuning.
    /// </summary>
    [Theory]
    [InlineData(-45)]
    [InlineData(45)]
    public void A_chord_sounds_on_a_guitar_that_is_off_as_a_whole_which_is_forgotten_with_the_chord(double cents)
    {
        var lesson = new Lesson { Room = { Player = { Cents = cents } } };
        var strings = 0;
        lesson.Engine.ChordRead += reading => strings = reading.Count;
        lesson.Engine.ListenForChord(Em);
        lesson.Room.Player.Play(Timbre.Guitar, Em, 3, delay: 0.2);

        lesson.Run(0.6);

        Assert.Equal(Em.Length, strings);
        Assert.Equal(cents < 0 ? Mistuning.TooLow : Mistuning.TooHigh, lesson.Engine.Mistuning);

        // The mistuning belongs to the chord being listened for, so giving up the chord has to
        // reset it even though the detuned strings still ring.
        lesson.Engine.StopChord();
        lesson.Run(0.1);

        Assert.Equal(Mistuning.None, lesson.Engine.Mistuning);
    }

    /// <summary>
    /// In the first row the soft string is right and must still be heard 2.4 s after its stroke,
    /// when five louder ones have followed. In the second it is wrong, 67 in place of 71, and must
    /// count against the chord: the fourth string, which shares the pitch 71, is then dark too
    /// although it was played.
    /// </summary>
    public static TheoryData<Timbre, int[], int[], double, float, string> ChordsWithSoftString => new()
    {
        { Timbre.Guitar, G, G, 0.4, 0.1f, "111111" },
        { Timbre.Ukulele, [71, 64, 68, 71], [67, 64, 68, 71], 0.012, 0.35f, "-11---" },
    };

    [Theory]
    [MemberData(nameof(ChordsWithSoftString))]
    public void Hears_the_first_string_though_it_is_softer(
        Timbre timbre, int[] chord, int[] played, double spacing, float gain, string strings)
    {
        var lesson = new Lesson();
        var shown = "";
        lesson.Engine.ChordRead += reading => shown = string.Concat(Enumerable.Range(0, 6).Select(i => reading[i] ? '1' : '-'));
        lesson.Engine.ListenForChord(chord);
        foreach (var (index, midi) in played.Index())
        {
            // Each string is rendered as a sound of its own so that the gain can be applied to the
            // first alone; the stroke's delay is therefore part of the rendered samples.
            var sound = SynthPlayer.Render(timbre, [new(0.2 + index * spacing, [midi], 4)]);
            lesson.Room.Play(sound with { Samples = [.. sound.Samples.Select(sample => (index == 0 ? gain : 1) * sample)] });
        }

        lesson.Run(0.6 + 5 * spacing);

        Assert.Equal(strings, shown);
    }

    [Fact]
    public void Reports_keys_as_they_come_and_go()
    {
        var lesson = new Lesson { Engine = { KeysOn = true } };
        var changes = new List<string>();
        lesson.Engine.KeysChanged += reading => changes.Add(string.Join(' ', reading.Keys));
        lesson.Room.Player.Play(Timbre.Piano, [60], 1.2, delay: 0.2);
        lesson.Room.Player.Play(Timbre.Piano, [64], 0.3, delay: 0.6);

        lesson.Run(2);

        // Key 60 sounds from 0.2 to 1.4 s and key 64 from 0.6 to 0.9 s, which makes four changes.
        // The exact list also rules out flicker, since a key lost and found again would add
        // entries.
        Assert.Equal(["60", "60 64", "60", ""], changes);
    }

    [Fact]
    public void A_key_that_is_struck_again_while_it_rings_begins_anew_but_not_one_beside_it()
    {
        var lesson = new Lesson { Engine = { KeysOn = true } };
        var changes = new List<string>();
        lesson.Engine.KeysChanged += reading => changes.Add(string.Join(' ', reading.Keys));
        lesson.Room.Player.Play(Timbre.Piano, [55], 2.8, delay: 0.2);
        lesson.Room.Player.Play(Timbre.Piano, [60], 2, delay: 1);
        lesson.Room.Player.Play(Timbre.Piano, [55], 1, delay: 2);

        lesson.Run(2.6);

        // The second stroke of 55 at 2 s falls while the first is still held. It shows as the key
        // leaving and returning, and 60 must stay in both of those readings. The run stops at 2.6
        // s, before a release could add a change.
        Assert.Equal(["55", "55 60", "60", "55 60"], changes);
    }

    /// <summary>
    /// Without leak the microphone can't hear the speaker, and the measurement must end with null
    /// instead of a guess. A voice sounds during the first 3 s in both rows, so other sound must
    /// neither spoil the result nor pass for one.
    /// </summary>
    [Theory]
    [InlineData(0.2f, 0.137)]
    [InlineData(0, null)]
    public void Measures_the_round_trip_or_says_that_it_heard_nothing(float leak, double? expected)
    {
        var lesson = new Lesson { Room = { Leak = leak, RoundTrip = 0.137 } };
        var progress = new List<int>();
        var results = new List<double?>();
        lesson.Engine.LatencyProgress += progress.Add;
        lesson.Engine.LatencyMeasured += results.Add;
        lesson.Room.Player.Play(Timbre.Voice, [50], 3);

        lesson.Engine.MeasureLatency();
        lesson.Run(6);

        Assert.Equal(8, progress.Count);
        Assert.Equal(100, progress[^1]);
        // Null is mapped to -1 on both sides because the comparison with a tolerance needs plain
        // numbers; a measured time can't be mistaken for it.
        Assert.Equal(expected ?? -1, Assert.Single(results) ?? -1, 0.001);
        Assert.Equal(results[0], lesson.Engine.RoundTrip);
    }

    [Fact]
    public void A_microphone_that_delivers_late_for_a_while_spoils_no_measurement()
    {
        var lesson = new Lesson { Room = { Leak = 0.2f, RoundTrip = 0.05, DeviceBlock = 480 } };
        lesson.Engine.MeasureLatency();

        // The backlog grows and shrinks again during the six seconds of the measurement, so some
        // of the delays it sees are longer than the true round trip.
        foreach (var backlog in new[] { 0, 960, 1920, 2880, 1440, 0 })
        {
            lesson.Room.Backlog = backlog;
            lesson.Run(1);
        }

        // The tolerance is just above one device block, 480 samples or 10 ms at 48 kHz. A failed
        // measurement becomes 0, which is 0.05 off and fails as well.
        Assert.Equal(0.05, lesson.Engine.RoundTrip ?? 0, 0.011);
    }

    [Fact]
    public void A_measurement_fails_when_another_speaker_takes_over()
    {
        var lesson = new Lesson { Room = { Leak = 0.2f, RoundTrip = 0.137 } };
        var results = new List<double?>();
        lesson.Engine.LatencyMeasured += results.Add;

        lesson.Engine.MeasureLatency();
        // The measurement has to be still under way after these four seconds, or the change of
        // speaker would come too late to make it fail.
        lesson.Run(4);
        lesson.Room.SpeakerName = "Another";
        lesson.Run(6);

        Assert.Null(Assert.Single(results));
        Assert.Null(lesson.Engine.RoundTrip);
    }

    [Fact]
    public void A_recording_has_instrument_and_track_in_time_despite_latency()
    {
        var path = Path.GetTempFileName();
        // The second note, at 3 s, is never reached; it makes the track longer than the run, so
        // the song doesn't end while recording.
        var track = new Track(SynthPlayer.Render(Timbre.Piano, [new(0.5, [60], 0.1), new(3, [60], 0.1)]));
        var lesson = new Lesson(track) { Room = { RoundTrip = 0.15 }, Engine = { RoundTrip = 0.15 } };
        lesson.Room.PlayAlong(Timbre.Guitar, [new(1, [64], 0.1)]);

        lesson.Engine.StartRecording(path);
        lesson.Engine.Play();
        lesson.Run(2);
        lesson.Engine.StopRecording();

        var onsets = Lesson.Onsets(Read(path).Samples, 0.03f);
        // The track sounds at 0.5 s and the guitar at 1 s of the song. If the round trip were not
        // taken out, the gap would be off by up to 0.15 s, fifty times the tolerance.
        Assert.Equal(0.5, onsets[1] - onsets[0], 0.003);
        // Read has already deleted the file, so the path names a folder that doesn't exist.
        // ThrowsAny also accepts subclasses such as DirectoryNotFoundException.
        Assert.ThrowsAny<IOException>(() => lesson.Engine.StartRecording(Path.Combine(path, "no", "folder.mp3")));
    }

    [Fact]
    public void A_recording_leaves_out_pauses_and_waits_but_not_the_note_that_ends_one()
    {
        var path = Path.GetTempFileName();
        var track = new Track(SynthPlayer.Render(Timbre.Piano, [.. Enumerable.Range(1, 9).Select(i => new ScoreNote(i, [60], 0.1))]));
        var lesson = new Lesson(track) { Room = { RoundTrip = 0.1 }, Engine = { RoundTrip = 0.1, Listening = true } };
        // Speech during the pause and during the wait; it would show up as further onsets if those
        // stretches were recorded.
        void Talk() => lesson.Room.Player.Play(Timbre.Voice, [50], 1, delay: 0.5);

        lesson.Engine.StartRecording(path);
        lesson.Engine.Play();
        lesson.Run(1.7);
        lesson.Engine.Stop();
        Talk();
        lesson.Run(5);
        lesson.Engine.Play();
        lesson.Run(1);
        lesson.Engine.Hold();
        lesson.Engine.Expect(new NoteRequest(0, [64]) { Time = lesson.Engine.Position });
        Talk();
        lesson.Run(3);
        lesson.Room.Player.Play(Timbre.Guitar, [64], 0.2);
        // Only a verdict ends this loop, so the song resumes right after the engine has accepted
        // the note it was waiting for.
        while (lesson.Verdicts.Count == 0)
            lesson.Run(Lesson.Frame);
        lesson.Engine.Play();
        lesson.Run(1);
        lesson.Engine.StopRecording();

        // The band at 1, 2 and 3 and, where it waited, the learner's whole note.
        var take = Read(path);
        var onsets = Lesson.Onsets(take.Samples, 0.03f);
        Assert.Equal(4, onsets.Count);
        Assert.Equal(1, onsets[1] - onsets[0], 0.005);
        Assert.InRange(onsets[3] - onsets[2], 0.6, 1.1);
        // Looks 0.15 s into the learner's note, which lasts 0.2 s: it must be recorded beyond its
        // attack although the song stood still while it began.
        Assert.True(take.Samples.AsSpan((int)((onsets[2] + 0.15) * Sound.DeviceRate), 2000).ToArray().Max() > 0.1);
    }

    [Fact]
    public void A_recording_goes_on_after_something_else_was_played()
    {
        var path = Path.GetTempFileName();
        var track = new Track(SynthPlayer.Render(Timbre.Piano, [.. Enumerable.Range(1, 9).Select(i => new ScoreNote(i, [60], 0.1))]));
        var lesson = new Lesson(track);

        lesson.Engine.StartRecording(path);
        lesson.Engine.Play();
        lesson.Run(2.5);
        lesson.Engine.Stop();
        lesson.Run(0.5);
        // What is played from 6 s on while the recording is suspended must leave no trace. Going
        // back to 2.5 s, where the recording broke off, makes the beats at 3 and 4 follow those at
        // 1 and 2 without a gap or overlap.
        lesson.Engine.SuspendRecording();
        lesson.Engine.Seek(6);
        lesson.Engine.Play();
        lesson.Run(2);
        lesson.Engine.Stop();
        Assert.True(lesson.Engine.ResumeRecording());
        lesson.Engine.Seek(2.5);
        lesson.Engine.Play();
        lesson.Run(2);
        lesson.Engine.StopRecording();

        var onsets = Lesson.Onsets(Read(path).Samples, 0.03f);
        Assert.Equal(4, onsets.Count);
        Assert.All(onsets.Zip(onsets.Skip(1), (one, next) => next - one), gap => Assert.Equal(1, gap, 0.02));
    }

    /// <summary>
    /// The gains span a factor of more than 250, yet the take must reach the same level, -25 dB or
    /// an RMS of about 0.056. Comparing 5 to 10 s with 15 to 20 s shows that the level has settled
    /// and doesn't drift.
    /// </summary>
    [Theory]
    [InlineData(0.03f)]
    [InlineData(1)]
    [InlineData(8)]
    public void A_recording_has_the_learner_as_loud_as_the_band_whatever_the_microphone(float gain)
    {
        var path = Path.GetTempFileName();
        var notes = Enumerable.Range(0, 40).Select(i => new ScoreNote(1 + i * 0.5, [60 + i % 5], 0.4)).ToList();
        var lesson = new Lesson { Room = { MicrophoneGain = gain } };
        lesson.Room.PlayAlong(Timbre.Guitar, notes);

        lesson.Engine.StartRecording(path);
        lesson.Judge(notes);
        lesson.Engine.StopRecording();

        var take = Read(path).Samples;
        Assert.Equal(-25, Decibels(10, 20), 1.5);
        Assert.Equal(Decibels(5, 10), Decibels(15, 20), 1.0);

        double Decibels(int from, int to) => 10 * Math.Log10(
            take.Skip(from * Sound.DeviceRate).Take((to - from) * Sound.DeviceRate).Average(sample => sample * sample));
    }

    [Theory]
    [InlineData(1, 0.1f)]
    [InlineData(0.1f, 1)]
    public void A_microphone_that_was_turned_since_the_last_recording_is_followed_after_five_notes(float before, float now)
    {
        var path = Path.GetTempFileName();
        var notes = Enumerable.Range(0, 14).Select(i => new ScoreNote(1 + i * 0.5, [60 + i % 5], 0.4)).ToList();
        var lesson = new Lesson();
        // Both passes use one engine, so the second starts with whatever it learned of the
        // microphone in the first. They also share the path, and only the second take is read.
        foreach (var gain in new[] { before, now })
        {
            lesson.Engine.Stop();
            lesson.Engine.Seek(0);
            lesson.Room.MicrophoneGain = gain;
            lesson.Room.PlayAlong(Timbre.Guitar, notes);
            lesson.Engine.StartRecording(path);
            lesson.Judge(notes);
            lesson.Engine.StopRecording();
            lesson.Run(1);
        }

        // The notes start at 1 s and are 0.5 s apart, so 4.5 s is the eighth one. By then the
        // tenfold change in gain, 20 dB, must be evened out to within 3 dB.
        var heard = Read(path).Samples.Skip((int)(4.5 * Sound.DeviceRate)).Take(3 * Sound.DeviceRate);
        Assert.Equal(-25, 10 * Math.Log10(heard.Average(sample => sample * sample)), 3.0);
    }

    /// <summary>
    /// Can be called once per recording, since it deletes the file. Mixing down to mono makes a
    /// sample's index divided by the rate its time in seconds, which the callers rely on.
    /// </summary>
    static Sound Read(string recording)
    {
        var take = SoundFile.Read(recording);
        File.Delete(recording);
        return take.ToMono();
    }
}
