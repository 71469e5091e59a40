namespace Vesk.Hearing;

/// <summary>What the engine listens to: mono at <see cref="Sound.DeviceRate"/>.</summary>
/// <remarks>
/// <see cref="Start"/> and <see cref="Stop"/> are called on the thread that controls the engine, possibly while the audio
/// thread is inside <see cref="Read"/>, which must neither allocate nor wait.
/// </remarks>
public interface IMicrophone
{
    string Name { get; }

    /// <summary>Whether a microphone is plugged in, started or not. Without one the engine hears silence.</summary>
    bool IsConnected { get; }

    /// <summary>Seconds from a sound in the room to its being readable, as far as the device knows.</summary>
    double Latency { get; }

    /// <summary>Begins to capture; a microphone that is plugged in later begins by itself.</summary>
    void Start();

    void Stop();

    /// <summary>Takes captured samples, oldest first, and returns how many; 0 when there are none.</summary>
    int Read(Span<float> mono);
}
