/*
 * Checks that an audio source's state, its time and the sound from the mixer agree, and how
 * encoded clips are decoded and kept. The source plays a ramp whose value equals its time, so one
 * sample shows both position and volume. Listen moves the stage and the device on by the same
 * span; without an output the stage's clock alone moves the sound.
 */
namespace Vesk.Scene.Tests.Media;

public sealed class AudioTests
{
    // Rises from 0 to 1 in one second, so a sample tells its own time.
    static readonly AudioClip Ramp = new("ramp", [.. Enumerable.Range(0, 24000).Select(i => i / 24000f)], 1, 24000);

    /// <summary>
    /// Each act happens at 0.3 seconds, and the rest is expected 0.3 seconds later. From 0.9 the
    /// clip runs past its end at 1, so it stops, or stands at 1.2 - 1 = 0.2 when looped. The
    /// one-shot adds its own 0.3 at half volume to 0.6, which makes 0.75.
    /// </summary>
    static readonly Dictionary<string, (Action<AudioSource> Act, bool Playing, float Time, float Sample)> Cases = new()
    {
        ["plays on"] = (_ => { }, true, 0.6f, 0.6f),
        ["paused"] = (source => source.Pause(), false, 0.3f, 0),
        ["stopped"] = (source => source.Stop(), false, 0, 0),
        ["hidden"] = (source => source.Node.Active = false, false, 0, 0),
        ["started again"] = (source => source.Play(), true, 0.3f, 0.3f),
        ["sought"] = (source => source.Time = 0.5f, true, 0.8f, 0.8f),
        ["ended"] = (source => source.Time = 0.9f, false, 0, 0),
        ["looped"] = (source =>
        {
            source.Loop = true;
            source.Time = 0.9f;
        }, true, 0.2f, 0.2f),
        ["softer"] = (source => source.Volume = 0.5f, true, 0.6f, 0.3f),
        ["muted"] = (source => source.Mute = true, true, 0.6f, 0),
        ["with a one-shot"] = (source => source.PlayOneShot(Ramp, 0.5f), true, 0.6f, 0.75f),
        ["minimised"] = (source => source.Stage.IsPaused = true, true, 0.3f, 0),
    };

    readonly Stage stage = new();
    readonly AudioSource source;

    public AudioTests() => source = stage.Root.AddChild("sound").Add<AudioSource>(made => made.Clip = Ramp);

    /// <summary>
    /// Taken from the keys, so a new entry in Cases is run without further changes.
    /// </summary>
    public static TheoryData<string> Names => [.. Cases.Keys];

    [Theory, MemberData(nameof(Names))]
    public void State_and_sound_agree(string name)
    {
        var (act, playing, time, sample) = Cases[name];
        // With an output, stage and device both pass 0.3 seconds in each Listen, yet the time must
        // move by 0.3 and not by 0.6.
        stage.Shared<AudioMixer>().HasOutput = true;
        source.Play();
        Listen(0.3);

        act(source);

        Assert.Equal(sample, Listen(0.3), 0.005);
        Assert.Equal(playing, source.IsPlaying);
        Assert.Equal(time, source.Time, 0.005);
    }

    /// <summary>
    /// The five paused seconds do not count, and Play goes on from the pause: 0.5 + 0.4 = 0.9.
    /// Another 0.2 passes the end.
    /// </summary>
    [Fact]
    public void Without_a_device_time_follows_the_clock_through_a_pause()
    {
        source.Play();
        stage.Run(0.5);
        source.Pause();
        stage.Run(5);
        source.Play();
        stage.Run(0.4);
        Assert.Equal(0.9, source.Time, 0.005);
        stage.Run(0.2);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void A_sound_that_cannot_be_read_is_named_and_silent()
    {
        var warnings = new List<string>();
        stage.Warned += warnings.Add;
        stage.Provide<IAudioDecoder>(new RefusingDecoder());
        stage.Shared<AudioMixer>().HasOutput = true;

        source.Clip = AudioClip.FromEncoded("sounds/torn", new byte[1]);
        // Even a looping source must give up after one warning.
        source.Loop = true;
        source.Play();

        Assert.Equal(0, Listen(0.1));
        Assert.False(source.IsPlaying);
        Assert.Contains("sounds/torn", Assert.Single(warnings));
    }

    /// <summary>
    /// Reading Length decodes the clip. The other clips share a name but differ in their bytes, so
    /// each is a sound of its own, and a hundred of them push out the first.
    /// </summary>
    [Theory]
    [InlineData(5, 0, true)]
    [InlineData(5, 100, false)]
    [InlineData(40, 0, false)]
    public void Only_short_sounds_stay_decoded_when_they_are_over_and_only_the_latest(int seconds, int others, bool stays)
    {
        stage.Provide<IAudioDecoder>(new SilenceDecoder(seconds));
        var clip = AudioClip.FromEncoded("sounds/silence", new byte[1]);
        Assert.Equal(seconds, clip.Length);
        for (var other = 0; other < others; other++)
            Assert.Equal(seconds, AudioClip.FromEncoded("sounds/other", BitConverter.GetBytes(other)).Length);
        // Samples that are only weakly held count as decoded until they are collected, so the
        // collection has to come before the check.
        GC.Collect();
        Assert.Equal(stays, clip.IsDecoded);
    }

    /// <summary>
    /// Equal bytes share one set of samples; under the same name a single different byte gives new
    /// ones.
    /// </summary>
    [Fact]
    public void A_sound_that_is_loaded_again_is_not_decoded_again()
    {
        stage.Provide<IAudioDecoder>(new SilenceDecoder(1));
        var samples = AudioClip.FromEncoded("sounds/home", new byte[] { 1, 2 }).Samples;
        Assert.Same(samples, AudioClip.FromEncoded("sounds/home", new byte[] { 1, 2 }).Samples);
        Assert.NotSame(samples, AudioClip.FromEncoded("sounds/home", new byte[] { 1, 3 }).Samples);
    }

    /// <summary>Lets time pass for stage and device, and gives the last sample.</summary>
    float Listen(double seconds)
    {
        // Two floats, one for each channel, make up a moment of sound. Rounding comes before the
        // cast, which would otherwise drop a sample when the product falls just below a whole
        // number.
        var block = new float[2 * (int)Math.Round(seconds * AudioMixer.SampleRate)];
        stage.Run(seconds);
        stage.Shared<AudioMixer>().Render(block);
        return block[^1];
    }

    /// <summary>
    /// Ignores its input; one channel at the mixer's rate makes the clip exactly the given number
    /// of seconds long.
    /// </summary>
    sealed class SilenceDecoder(int seconds) : IAudioDecoder
    {
        public AudioSamples Decode(byte[] encoded) => new(new float[seconds * AudioMixer.SampleRate], 1, AudioMixer.SampleRate);
    }

    sealed class RefusingDecoder : IAudioDecoder
    {
        public AudioSamples Decode(byte[] encoded) => throw new InvalidDataException("torn");
    }
}
