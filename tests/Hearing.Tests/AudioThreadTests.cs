/*
 * Runs a MusicEngine on an AudioThread with neither speaker nor microphone, and checks that a
 * track of 0.2 seconds still ends and that a note asked for at 0.15 is then judged a miss.
 */
namespace Vesk.Hearing.Tests;

public class AudioThreadTests
{
    [Fact]
    public void On_its_own_thread_and_without_devices_a_short_song_ends_and_its_last_note_is_answered()
    {
        var nothing = new Unplugged();
        using var engine = new MusicEngine(new SoundDevices(nothing, nothing, new SystemAudioClock()));
        using var thread = new AudioThread(engine);
        var reports = new List<string>();
        engine.Ended += () => reports.Add("end");
        engine.Judged += verdict => reports.Add(verdict.Matched ? "hit" : "miss");

        engine.Open(new Track(Lesson.Tone(440, 0.2)));
        engine.Play();
        engine.Expect(new NoteRequest(0, [69]) { Time = 0.15 });
        // Each poll dispatches the engine's events on this thread before it counts them. The
        // minute only bounds a run that fails.
        SpinWait.SpinUntil(HasHeardBoth, TimeSpan.FromMinutes(1));

        Assert.Equal(["end", "miss"], reports);

        bool HasHeardBoth()
        {
            engine.Dispatch();
            return reports.Count >= 2;
        }
    }

    sealed class Unplugged : ISpeaker, IMicrophone
    {
        public string Name => "";

        public bool IsConnected => false;

        public bool IsTooLoud => false;

        public double Latency => 0;

        public int FramesAhead => 0;

        public int QueuedFrames => 0;

        /// <summary>
        /// Write and Read throw, so an engine that used a device in spite of IsConnected being
        /// false would not go unnoticed.
        /// </summary>
        public void Write(ReadOnlySpan<float> stereo) => throw new InvalidOperationException("There is no speaker.");

        public int Read(Span<float> mono) => throw new InvalidOperationException("There is no microphone.");

        public void Start()
        {
        }

        public void Stop()
        {
        }
    }
}
