namespace Vesk.Hearing;

/// <summary>Where the engine's sound goes: a queue of interleaved stereo at <see cref="Sound.DeviceRate"/>.</summary>
/// <remarks>All but <see cref="Name"/> is called on the audio thread, and must neither allocate nor wait.</remarks>
public interface ISpeaker
{
    string Name { get; }

    /// <summary>False while no device takes sound; the engine then goes on by its clock.</summary>
    bool IsConnected { get; }

    /// <summary>Turned up beyond its full volume, as far as the device knows.</summary>
    bool IsTooLoud { get; }

    /// <summary>Seconds from leaving the queue to being heard, as far as the device knows.</summary>
    double Latency { get; }

    /// <summary>How many frames the engine should keep queued so that the device never runs dry.</summary>
    int FramesAhead { get; }

    /// <summary>Frames written and not yet taken by the device.</summary>
    int QueuedFrames { get; }

    void Write(ReadOnlySpan<float> stereo);
}
