/*
 * Plays a generated film through a video player and checks its events, its time and the frame that
 * is really on screen. The film is made once for the class, and each test gets its own stage and
 * player. Run moves the stage on in sixtieths of a second, and FrameOnScreen reads the frame's
 * number back from the grey of one pixel. Sound is checked by rendering blocks from the mixer.
 */
using System.Diagnostics;
using System.Numerics;

namespace Vesk.Scene.Tests.Media;

public sealed class VideoTests : IClassFixture<VideoTests.Film>, IDisposable
{
    /// <summary>
    /// Only an upper limit for waiting; a wait ends as soon as its condition holds.
    /// </summary>
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    readonly Stage stage = new();
    readonly List<string> events = [];
    readonly VideoPlayer player;

    public VideoTests(Film film)
    {
        var node = stage.Root.AddChild("video");
        node.Add<RawImage>();
        player = node.Add<VideoPlayer>(made => made.Url = new Uri(film.Path).AbsoluteUri);
        player.Prepared.Add(() => events.Add("prepared"));
        player.Finished.Add(() => events.Add("finished"));
        player.Failed.Add(_ => events.Add("failed"));
        // Exceptions join the same list as the player's events, so a comparison of events fails on
        // them and shows their text.
        stage.Failed += (_, failure) => events.Add(failure.ToString());
    }

    /// <summary>
    /// Frame 12 has the grey 72, and 72 / 6 = 12. Rounding absorbs errors of less than half a step,
    /// which is 3 levels. A black screen reads as 0, just like the first frame.
    /// </summary>
    int FrameOnScreen =>
        (int)Math.Round(stage.Shared<Renderer>().Capture(new Rect(960, 540, 1, 1)).GetPixel(0, 0).G * 255 / Film.Step);

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_prepared_video_stands_on_its_first_picture_then_plays_to_its_end()
    {
        player.Prepare();
        Run(1);
        Assert.Equal(["prepared"], events);
        Assert.Equal(0, player.Time);
        Assert.Equal(0, player.Frame);
        Assert.Equal(40, player.FrameCount);
        Assert.Equal(new Vector2(64, 36), player.Size);

        player.Play();
        // 1.25 seconds at ten frames a second is 12.5, so frame 12 is still showing. The pause
        // keeps that time, and three more seconds pass the end at 4.
        Run(1.25);
        Assert.Equal(12, FrameOnScreen);
        player.Pause();
        Run(1);
        Assert.Equal(1.25, player.Time, 0.001);

        player.Play();
        Run(3);
        Assert.Equal(["prepared", "finished"], events);
        Assert.False(player.IsPlaying);
        Assert.Equal(39, FrameOnScreen);
    }

    /// <summary>
    /// A time within a frame shows that frame, as 1.55 gives 15, and a time past the end shows the
    /// last one. The list jumps backwards too, so decoding onwards from the current place would not
    /// do.
    /// </summary>
    [Fact]
    public void Seeking_while_paused_shows_the_exact_frame()
    {
        player.Prepare();
        Run(0.1);
        foreach (var (time, frame) in new[] { (3.3, 33), (0.7, 7), (1.55, 15), (99, 39), (0, 0) })
        {
            player.Time = time;
            Run(0.1);
            Assert.Equal(frame, FrameOnScreen);
        }
    }

    /// <summary>
    /// 3.5 + 1.5 is one second into the second round, which allows frame 10 at most; the range
    /// leaves a little room for starting. The end of a round raises the finished event even in a
    /// loop.
    /// </summary>
    [Fact]
    public void A_loop_starts_again_and_closing_clears_the_picture()
    {
        player.Loop = true;
        player.Time = 3.5;
        player.Play();
        Run(1.5);
        Assert.Equal(["prepared", "finished"], events);
        Assert.InRange(FrameOnScreen, 8, 9);

        player.Close();
        Run(0.2);
        Assert.Equal(0, FrameOnScreen);
        Assert.False(player.IsPrepared);
    }

    /// <summary>
    /// The node is 32 × 18, half the film's size, and the texture follows it while Size still tells
    /// the film's own. Grown to 48 × 27 it gets the full 64, and the paused frame must be drawn
    /// anew without a seek.
    /// </summary>
    [Fact]
    public void Pictures_are_no_larger_than_they_are_shown_until_the_window_grows()
    {
        player.FitsScreen = true;
        player.Node.Size = new Vector2(960, 540) / 30;
        player.Prepare();
        Run(0.1);
        player.Time = 1;
        Run(0.1);
        Assert.Equal((32, 18), (player.Texture.Width, player.Texture.Height));
        Assert.Equal(10, player.Frame);
        Assert.Equal(new Vector2(64, 36), player.Size);
        player.Node.Size *= 1.5f;
        Run(0.1);
        Assert.Equal(64, player.Texture.Width);
        Assert.Equal(10, player.Frame);
        Assert.Equal(10, FrameOnScreen);
    }

    [Theory]
    [InlineData("")]
    [InlineData("/no/such/film.mp4")]
    [InlineData("http://127.0.0.1:1/film.mp4")]
    [InlineData("concat:FILM")]
    public void An_address_without_a_video_fails(string url)
    {
        // The film's own path is read before the address is replaced, so the last case names a
        // file that exists, but through a protocol the player must refuse.
        player.Url = url.Replace("FILM", new Uri(player.Url).LocalPath);
        player.Play();
        Run(0.2);
        Assert.Equal(["failed"], events);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void Its_sound_reaches_the_mixer_until_it_is_paused_and_ends_without_a_tick()
    {
        var mixer = stage.Shared<AudioMixer>();
        var block = new float[960];
        mixer.HasOutput = true;
        player.Play();
        Run(0.2);

        // Each call renders a new block and so moves the sound on.
        bool Sounds()
        {
            mixer.Render(block);
            return block.Max() > 0.05f;
        }

        // Waits for a block that ends well away from zero, because a jump to silence could not be
        // seen from a quiet place. After the pause the next block has to start near that value,
        // and the one after it has to be silent, with no step of the stage between.
        Assert.True(SpinWait.SpinUntil(() => Sounds() && Math.Abs(block[^1]) > 0.05f, Patience));
        var last = block[^1];
        player.Pause();
        mixer.Render(block);
        Assert.Equal(last, block[1], 0.01f);
        Assert.False(Sounds());
    }

    /// <summary>
    /// The picture starts at 0.5 and stays on frame 5 for the half second that the sound needs.
    /// After 1.45 seconds of play it is at 0.5 + 1.45 - 0.5 = 1.45, so frame 14. Resuming brings no
    /// new wait, but seeking does. When the delay returns, the time falls to about 2.3, and the
    /// picture holds frame 25 until it is reached again.
    /// </summary>
    [Fact]
    public void The_picture_waits_for_a_late_speaker_but_never_goes_back()
    {
        var mixer = stage.Shared<AudioMixer>();
        mixer.HasOutput = true;
        mixer.Latency = () => 0.5;
        player.Time = 0.5;
        player.Play();
        var shown = new List<int>();
        foreach (var (act, seconds) in new (Action, double)[]
        {
            (() => { }, 0.4), (() => { }, 1.05), (player.Pause, 1), (player.Play, 0.2), (() => player.Time = 2, 0.3),
            (() => mixer.Latency = () => 0, 0.3), (() => mixer.Latency = () => 0.5, 0.2), (() => { }, 3),
        })
        {
            act();
            Run(seconds);
            shown.Add(FrameOnScreen);
        }
        Assert.Equal([5, 14, 14, 16, 20, 25, 25, 39], shown);
    }

    void Run(double seconds)
    {
        for (var frames = Math.Round(seconds * 60); frames > 0; frames--)
        {
            // Waiting before each step lets background work finish, so the results do not depend
            // on the machine's speed.
            Assert.True(stage.WaitUntilIdle(Patience));
            stage.Step(1 / 60.0);
        }
    }

    /// <summary>Four seconds with a tone, at ten frames a second; the grey of each frame tells its number.</summary>
    public sealed class Film : IDisposable
    {
        /// <summary>
        /// The last frame gets 39 × 6 = 234; a step of 7 would give 273, more than a byte holds.
        /// </summary>
        public const int Step = 6;

        public Film()
        {
            // The low crf keeps the greys close to exact. Key frames are up to ten frames apart,
            // so most seeks have to decode forward from an earlier frame.
            using var ffmpeg = Process.Start("ffmpeg", [
                "-v", "error", "-f", "lavfi", "-i", $"color=s=64x36:r=10:d=4,format=gbrp,geq=r=N*{Step}:g=N*{Step}:b=N*{Step}",
                "-f", "lavfi", "-i", "sine=d=4", "-pix_fmt", "yuv420p", "-crf", "1", "-g", "10", Path]);
            ffmpeg.WaitForExit();
        }

        /// <summary>
        /// The space has to survive the way into a file address and back. The value is set before
        /// the constructor runs, which needs it.
        /// </summary>
        public string Path { get; } = System.IO.Path.Combine(System.IO.Path.GetTempPath(), $"vesk film {Guid.NewGuid():N}.mp4");

        public void Dispose() => File.Delete(Path);
    }
}
