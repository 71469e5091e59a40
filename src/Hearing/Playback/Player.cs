namespace Vesk.Hearing;

/// <summary>Mixes track and metronome, and writes the timeline. Lives on the audio thread.</summary>
sealed class Player(Timeline timeline)
{
    const float FadeStep = 1f / 96;
    const float TailDecay = 0.99f;

    readonly Stretcher stretcher = new();
    Moment now = new(0, 1, PlayState.Stopped, 0, 0);
    bool stretcherIsReady;
    float trackGain;
    (float Left, float Right) last;
    (float Left, float Right) tail;

    public Track? Track { get; private set; }

    public Metre Metre { get; set; }

    public bool MetronomeOn { get; set; }

    public bool AccompanimentOn { get; set; } = true;

    /// <summary>The second at which the song goes back, by how many, and whether the accompaniment then stops.</summary>
    public (double End, double Length, bool IsSolo)? Loop { get; set; }

    public void Place(Track? track, Moment moment)
    {
        Track = track;
        now = moment;
        Interrupt();
    }

    public void SetSpeed(double speed)
    {
        now = now with { Speed = speed };
        Interrupt();
    }

    /// <summary>Past the end the clock runs on in silence, so that the windows of the last notes close.</summary>
    public void RenderBlock(Span<float> stereo)
    {
        var playing = now.State == PlayState.Playing;
        var step = playing ? now.Speed / Sound.DeviceRate : 0;
        if (playing && Loop is (var end, var length, var isSolo) && now.SongTime + Timeline.BlockFrames * step >= end)
        {
            now = now with { SongTime = now.SongTime - length, Pass = now.Pass + 1, Back = length };
            AccompanimentOn &= !isSolo;
            Interrupt();
        }
        timeline.Add(now);
        for (var frame = 0; frame < Timeline.BlockFrames; frame++)
        {
            var time = now.SongTime + frame * step;
            var (left, right) = playing && time >= 0 && time < Track?.Duration ? Mix(Track, time) : default;
            tail = Math.Abs(tail.Left) + Math.Abs(tail.Right) < 1e-6f ? default : (tail.Left * TailDecay, tail.Right * TailDecay);
            last = (Math.Clamp(left + tail.Left, -1, 1), Math.Clamp(right + tail.Right, -1, 1));
            (stereo[2 * frame], stereo[2 * frame + 1]) = last;
        }
        now = now with { SongTime = now.SongTime + Timeline.BlockFrames * step };
    }

    /// <summary>Lets the last value die away and the next sound fade in: a jump would click.</summary>
    void Interrupt()
    {
        tail = last;
        trackGain = now.SongTime == 0 && AccompanimentOn ? 1 : 0;
        stretcherIsReady = false;
    }

    (float, float) Mix(Track track, double time)
    {
        trackGain = Math.Clamp(trackGain + (AccompanimentOn ? FadeStep : -FadeStep), 0, 1);
        var (left, right) = Read(track, time * Sound.DeviceRate);
        var click = MetronomeOn && Metre.IsKnown ? Metronome.At(Metre, time, now.Speed) : 0;
        return (left * trackGain + click, right * trackGain + click);
    }

    (float, float) Read(Track track, double frame)
    {
        var index = (long)(frame + 0.501);
        if (trackGain == 0 || index >= track.Left.Length)
        {
            stretcherIsReady = false;
            return default;
        }
        if (now.Speed == 1)
            return (track.Left[index], track.Right[index]);
        if (!stretcherIsReady)
            stretcher.Start(track, frame, now.Speed);
        stretcherIsReady = true;
        return stretcher.Next();
    }
}
