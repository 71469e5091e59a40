namespace Vesk.Hearing.Tests;

public class ListeningTests
{
    [Theory]
    [InlineData(new[] { 48, 52, 55, 60, 64 }, 0.008, "-11111")]
    [InlineData(new[] { 48, 52, 55, 60, 64 }, 0.25, "-11111")]
    [InlineData(new[] { 45, 52, 57, 60, 64 }, 0.008, "--1-11")]
    [InlineData(new[] { 48, 52, 55, 61, 64 }, 0.008, "-111-1")]
    [InlineData(new int[0], 0, "------")]
    public void Tells_which_strings_of_a_chord_sound_until_they_are_damped(int[] played, double spacing, string strings)
    {
        var lesson = new Lesson();
        var shown = "";
        lesson.Engine.ChordRead += reading => shown = string.Concat(Enumerable.Range(0, 6).Select(i => reading[i] ? '1' : '-'));
        lesson.Engine.ListenForChord([-1, 48, 52, 55, 60, 64]);
        foreach (var (index, midi) in played.Index())
            lesson.Room.Player.Play(Timbre.Guitar, [midi], 3, delay: 0.2 + index * spacing);

        lesson.Run(0.6 + 4 * spacing);
        Assert.Equal(strings, shown);

        lesson.Room.Player.Silence();
        lesson.Run(0.3);
        Assert.Equal("------", shown);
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

        Assert.Equal(["60", "60 64", "60", ""], changes);
    }

    [Theory]
    [InlineData(0.2f, 0.137)]
    [InlineData(0, null)]
    public void Measures_the_round_trip_or_says_that_it_heard_nothing(float leak, double? expected)
    {
        var lesson = new Lesson { Room = { Leak = leak, RoundTrip = 0.137 } };
        var (progress, results) = (new List<int>(), new List<double?>());
        lesson.Engine.LatencyProgress += progress.Add;
        lesson.Engine.LatencyMeasured += results.Add;
        lesson.Room.Player.Play(Timbre.Voice, [50], 3);

        lesson.Engine.MeasureLatency();
        lesson.Run(6);

        Assert.Equal((8, 100), (progress.Count, progress[^1]));
        Assert.Equal(expected ?? -1, Assert.Single(results) ?? -1, 0.001);
        Assert.Equal(results[0], lesson.Engine.RoundTrip);
    }

    [Fact]
    public void A_microphone_that_delivers_late_for_a_while_spoils_no_measurement()
    {
        var lesson = new Lesson { Room = { Leak = 0.2f, RoundTrip = 0.05, DeviceBlock = 480 } };
        lesson.Engine.MeasureLatency();

        foreach (var backlog in (int[])[0, 960, 1920, 2880, 1440, 0])
        {
            lesson.Room.Backlog = backlog;
            lesson.Run(1);
        }

        Assert.Equal(0.05, lesson.Engine.RoundTrip ?? 0, 0.011);
    }

    [Fact]
    public void A_recording_has_instrument_and_track_in_time_despite_latency()
    {
        var path = Path.GetTempFileName();
        var track = new Track(SynthPlayer.Render(Timbre.Piano, [new(0.5, [60], 0.1), new(3, [60], 0.1)]));
        var lesson = new Lesson(track) { Room = { RoundTrip = 0.15 }, Engine = { RoundTrip = 0.15 } };
        lesson.Room.PlayAlong(Timbre.Guitar, [new(1, [64], 0.1)]);

        lesson.Engine.StartRecording(path);
        lesson.Engine.Play();
        lesson.Run(2);
        lesson.Engine.StopRecording();

        var take = SoundFile.Read(path);
        File.Delete(path);
        var onsets = Lesson.Onsets(take.ToMono().Samples, 0.03f);
        Assert.Equal(2, take.Duration, 0.02);
        Assert.Equal(0.5, onsets[1] - onsets[0], 0.003);
        Assert.ThrowsAny<IOException>(() => lesson.Engine.StartRecording(Path.Combine(path, "no", "folder.mp3")));
    }
}
