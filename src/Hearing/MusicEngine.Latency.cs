namespace Vesk.Hearing;

public sealed partial class MusicEngine
{
    const double LongestRoundTrip = 0.6;

    LatencyMeter? meter;
    double reportedRoundTrip;

    /// <summary>How far a measurement has come, in percent.</summary>
    public event Action<int>? LatencyProgress;

    /// <summary>
    /// The round trip in seconds, which is now in force; null when the clicks were not heard or the devices have changed meanwhile.
    /// </summary>
    public event Action<double?>? LatencyMeasured;

    /// <summary>Seconds from the speaker's queue back to the engine; null trusts what the devices say of themselves.</summary>
    public double? RoundTrip
    {
        get;
        set
        {
            field = value is { } seconds && double.IsFinite(seconds) ? Math.Clamp(seconds, 0, LongestRoundTrip) : null;
            SendLatency();
        }
    }

    /// <summary>What the devices say of themselves.</summary>
    public double ReportedRoundTrip => devices.Speaker.Latency + devices.Microphone.Latency;

    /// <summary>What a measured round trip has beyond the microphone's own latency is put down to the speaker.</summary>
    public double OutputLatency => RoundTrip is { } seconds ? Math.Max(0, seconds - InputLatency) : devices.Speaker.Latency;

    public double InputLatency => Math.Min(devices.Microphone.Latency, RoundTrip ?? double.MaxValue);

    /// <summary>Plays eight clicks in about five seconds and listens for them.</summary>
    public void MeasureLatency() => SetMeter(new LatencyMeter());

    public void CancelLatencyMeasurement() => SetMeter(null);

    void SetMeter(LatencyMeter? next)
    {
        meter = next;
        Order(() => audio.Meter = next);
        SwitchMicrophone();
    }

    void RaiseLatency(int clicksDone)
    {
        var current = meter!;
        LatencyProgress?.Invoke(100 * clicksDone / LatencyMeter.Clicks);
        if (clicksDone < LatencyMeter.Clicks || meter != current)
            return;
        SetMeter(null);
        RoundTrip = current.Result ?? RoundTrip;
        LatencyMeasured?.Invoke(current.Result);
    }

    /// <summary>What it has heard so far tells of other devices.</summary>
    void FailMeasurement()
    {
        if (meter is null)
            return;
        SetMeter(null);
        LatencyMeasured?.Invoke(null);
    }

    void SendLatency()
    {
        reportedRoundTrip = ReportedRoundTrip;
        var output = (int)Math.Round(OutputLatency * Sound.DeviceRate);
        var roundTrip = output + (int)Math.Round(InputLatency * Sound.DeviceRate);
        Order(() =>
        {
            if (audio.Input.RoundTripFrames != roundTrip)
                audio.Input.Listener.ForgetRoom();
            audio.OutputLatencyFrames = output;
            audio.Input.RoundTripFrames = roundTrip;
        });
    }
}
