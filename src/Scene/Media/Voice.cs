/*
 * Keeps two positions for one playing clip: a time worked out from the source's clock, which
 * callers see, and a cursor in sample frames, which mixing moves. Setting Time aligns both and
 * hands a running voice to the mixer. Resume goes through that setter, while Pause and Stop only
 * clear the running state and leave MixInto to fade the rest.
 */
namespace Vesk.Scene;

/// <summary>One playing of a clip. Its time and state follow the stage's clock, whatever the device does.</summary>
public sealed class Voice : IMixerInput
{
    // Changes of loudness, stops among them, glide over 5 ms so that they don't click.
    internal const float GainStep = 1 / (0.005f * AudioMixer.SampleRate);

    readonly AudioSource source;
    readonly AudioMixer mixer;
    readonly AudioSamples sound;
    /// <summary>
    /// While running, the time is timeAtMark plus what the clock has gained since mark; while
    /// paused, timeAtMark alone.
    /// </summary>
    double timeAtMark;
    double mark;
    bool running;
    double cursor;
    float gain;

    internal Voice(AudioSource source, AudioClip clip, float volume, bool loop, double start)
    {
        this.source = source;
        mixer = source.Stage.Shared<AudioMixer>();
        sound = clip.Samples;
        Clip = clip;
        Volume = volume;
        Loop = loop;
        Time = start;
        gain = source.Gain * volume;
        Resume();
    }

    public AudioClip Clip { get; }

    /// <summary>Multiplied with the source's.</summary>
    public float Volume { get; set; }

    public bool Loop
    {
        get;
        set
        {
            // The time is fixed under the old setting first. At 25 s into a 10 s loop that is 5 s;
            // without the mark, ending the loop would jump to 10 s, the end.
            Mark(Time);
            field = value;
        }
    }

    public bool IsPlaying => running && !IsOver;

    /// <summary>Stopped, or played to its end.</summary>
    public bool IsOver => IsStopped || Time >= Clip.Length;

    public double Time
    {
        get
        {
            var time = timeAtMark + (running ? source.Clock.RealTime - mark : 0);
            return Loop && Clip.Length > 0 ? time % Clip.Length : Math.Min(time, Clip.Length);
        }
        set
        {
            Mark(Math.Clamp(value, 0, Clip.Length));
            lock (mixer.Gate)
                cursor = timeAtMark * sound.SampleRate;
            if (running)
                mixer.Add(this);
        }
    }

    bool IsStopped { get; set; }

    public void Pause()
    {
        Mark(Time);
        running = false;
    }

    public void Resume()
    {
        if (running || IsOver)
            return;
        // Read before running is set, or the getter would add the time spent in the pause.
        var time = Time;
        running = true;
        Time = time;
    }

    public void Stop()
    {
        Pause();
        IsStopped = true;
    }

    bool IMixerInput.MixInto(Span<float> stereo)
    {
        var wantedGain = running ? source.Gain * Volume : 0;
        var step = (double)sound.SampleRate / AudioMixer.SampleRate;
        var frames = sound.Frames;
        var right = sound.Channels > 1 ? 1 : 0;
        for (var i = 0; i < stereo.Length; i += 2, cursor += step)
        {
            if (cursor >= frames && Loop && frames > 0)
                cursor %= frames;
            // The clamp below lands exactly on zero, so a paused voice leaves here once its fade
            // is done.
            if (cursor >= frames || (!running && gain == 0))
                return false;
            gain += Math.Clamp(wantedGain - gain, -GainStep, GainStep);
            stereo[i] += gain * SampleAtCursor(0);
            stereo[i + 1] += gain * SampleAtCursor(right);
        }
        return true;
    }

    float SampleAtCursor(int channel)
    {
        var frame = (int)cursor;
        var here = frame * sound.Channels + channel;
        // The last frame blends with itself. In stereo at cursor 2.25, channel 1 blends samples 5
        // and 7, three quarters to one.
        var next = here + sound.Channels < sound.Samples.Length ? here + sound.Channels : here;
        return float.Lerp(sound.Samples[here], sound.Samples[next], (float)(cursor - frame));
    }

    void Mark(double time)
    {
        timeAtMark = time;
        mark = source.Clock.RealTime;
    }
}
