using System.Globalization;
using Vesk.Hearing;

namespace Vesk.App.Device;

/// <summary>Keeps a latency for each pair of speaker and microphone, and reports measurements and headphones.</summary>
sealed class LatencyMeasureUtils
{
    /// <summary>As a result: the clicks were not heard. As a stored value: trust what the devices say of themselves.</summary>
    const int Unmeasured = -1;

    // A desktop tells nothing about an output but its name.
    static readonly string[] BluetoothWords = ["bluetooth", "bluez", "airpods", "蓝牙", "藍牙"];
    static readonly string[] HeadphoneWords = ["headphone", "headset", "耳机", "耳機"];

    readonly MusicEngine engine = PeluAU.Engine;

    public LatencyMeasureUtils()
    {
        engine.LatencyProgress += percent => Report(nameof(PlatformCommunication.OnLatencyMeasureProcessCallBack), percent);
        engine.LatencyMeasured += seconds => Report(
            nameof(PlatformCommunication.OnLatencyMeasureFinish),
            seconds is { } heard ? (int)Math.Round(heard * 1000) : Unmeasured);
        engine.DevicesChanged += () =>
        {
            ApplyStored();
            ReportOutput();
        };
    }

    /// <summary>The next song is to begin with a measurement, though there has been one.</summary>
    public bool IsWanted { get; set; }

    public bool WatchesOutput
    {
        get;
        set
        {
            field = value;
            ReportOutput();
        }
    }

    string Key => $"__latency {engine.DeviceKey}";

    /// <summary>Whether to measure now; what was wanted is so for one time.</summary>
    public bool TakeNeed()
    {
        var isNeeded = engine.HasSpeaker && engine.HasMicrophone && (IsWanted || !StoredSettings.HasKey(Key));
        IsWanted = false;
        return isNeeded;
    }

    public void Store(int milliseconds)
    {
        StoredSettings.SetInt(Key, milliseconds);
        ApplyStored();
    }

    public void ApplyStored() =>
        engine.RoundTrip = StoredSettings.GetInt(Key, Unmeasured) is >= 0 and var stored ? stored / 1000.0 : null;

    static void Report(string method, int value) =>
        AndroidAgent.Answer(PlatformCommunication.ObjName, method, value.ToString(CultureInfo.InvariantCulture));

    void ReportOutput()
    {
        if (!WatchesOutput)
            return;
        Report(nameof(PlatformCommunication.onGetBluetoothState), SpeakerIs(BluetoothWords) ? 1 : 0);
        Report(nameof(PlatformCommunication.onGetWiredState), SpeakerIs(HeadphoneWords) ? 1 : 0);
    }

    bool SpeakerIs(string[] words) =>
        words.Any(word => engine.DeviceKey.Split('|')[0].Contains(word, StringComparison.OrdinalIgnoreCase));
}
