namespace Vesk.Scene;

/// <summary>Something that sounds through the mixer.</summary>
interface IMixerInput
{
    /// <summary>Adds its next samples on the device's thread; false when it has no more.</summary>
    bool MixInto(Span<float> stereo);
}

/// <summary>
/// Adds up all that sounds on a stage. A host with a speaker pulls from it; without one, sounds only keep time.
/// </summary>
public sealed class AudioMixer
{
    public const int SampleRate = 48000;

    readonly Stage stage = Stage.Current;
    readonly List<IMixerInput> inputs = [];

    /// <summary>Set by the host that calls <see cref="Render"/>.</summary>
    public bool HasOutput { get; set; }

    /// <summary>Tells how many seconds after <see cref="Render"/> a sound is heard.</summary>
    public Func<double> Latency { get; set; } = () => 0;

    /// <summary>Guards the inputs and their cursors against the device's thread.</summary>
    internal Lock Gate { get; } = new();

    /// <summary>Fills a block of interleaved stereo, from any thread. While the stage is paused all sounds stand still.</summary>
    public void Render(Span<float> stereo)
    {
        stereo.Clear();
        if (stage.IsPaused)
            return;
        lock (Gate)
        {
            for (var i = inputs.Count - 1; i >= 0; i--)
            {
                if (!inputs[i].MixInto(stereo))
                    inputs.RemoveAt(i);
            }
        }
        foreach (ref var sample in stereo)
            sample = Math.Clamp(sample, -1, 1);
    }

    internal void Add(IMixerInput input)
    {
        lock (Gate)
        {
            if (HasOutput && !inputs.Contains(input))
                inputs.Add(input);
        }
    }
}
