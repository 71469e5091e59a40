using System.Globalization;
using Vesk.Hearing;

namespace Vesk.App.Device;

/// <summary>
/// Keeps for each pair of speaker and microphone its latency and how loud the learner is in it, and reports measurements.
/// </summary>
sealed class LatencyMeasureUtils
{
    /// <summary>As a result: the clicks were not heard. As a stored value: trust what the devices say of themselves.</summary>
    const int Unmeasured = -1;

    /// <summary>Milliseconds by which a learner may adjust what was measured without being judged as late.</summary>
    const int MostAdjusted = 50;

    /// <summary>Wireless speakers seldom know how late they are.</summary>
    const double UsualWirelessSeconds = 0.2;

    // A desktop tells nothing about an output but its name.
    static readonly string[] BluetoothWords = ["bluetooth", "bluez", "airpods", "蓝牙", "藍牙"];
    static readonly string[] HeadphoneWords = ["headphone", "headset", "earphone", "earbud", "airpods", "耳机", "耳機"];

    readonly MusicEngine engine = PeluAU.Engine;
    bool isKnown;
    int measured = Unmeasured;
    string powerKey = "";

    public LatencyMeasureUtils()
    {
        engine.LatencyProgress += percent => Report(nameof(PlatformCommunication.OnLatencyMeasureProcessCallBack), percent);
        engine.LatencyMeasured += seconds =>
        {
            measured = seconds is { } heard ? (int)Math.Round(heard * 1000) : Unmeasured;
            Report(nameof(PlatformCommunication.OnLatencyMeasureFinish), measured);
        };
        engine.DevicesChanged += () =>
        {
            measured = Unmeasured;
            ApplyStored();
            ApplyLearnerPower();
            ReportOutput();
        };
        Stage.Current.Shared<AudioMixer>().Latency = () => engine.OutputLatency;
    }

    /// <summary>Whether nobody has measured, set or skipped the latency of these devices.</summary>
    public bool IsNeeded => !isKnown && engine.HasSpeaker;

    /// <summary>Since these devices are there, the microphone has measured the latency that counts, or nearly that.</summary>
    public bool IsMeasured => measured != Unmeasured && Math.Abs(measured - Current) <= MostAdjusted;

    /// <summary>The microphone may be used, and the speaker's sound reaches it.</summary>
    public bool CanMeasure =>
        engine.HasMicrophone && !DevicePermissions.IsRefused(PermissionUtils.Microphone) && !SpeakerIs(HeadphoneWords);

    public bool WatchesOutput { get; set; }

    /// <summary>What the engine reckons with now, in milliseconds.</summary>
    public int Current => (int)Math.Round((engine.RoundTrip ?? engine.ReportedRoundTrip) * 1000);

    string Key => $"__latency {engine.DeviceKey}";

    string Speaker => engine.DeviceKey.Split('|')[0];

    /// <summary>All learners once had one level; whoever records first has most likely left it.</summary>
    string SharedPowerKey => $"__learner power {engine.DeviceKey}";

    /// <summary>The next song begins with a measurement, though there has been one.</summary>
    public void AskAgain() => isKnown = false;

    /// <summary>An earlier result is kept.</summary>
    public void Skip()
    {
        ApplyStored();
        if (IsNeeded)
            Store(Unmeasured);
    }

    public void Store(int milliseconds)
    {
        StoredSettings.SetInt(Key, milliseconds);
        ApplyStored();
    }

    /// <summary>Lets the learner hear and see a latency without storing it.</summary>
    public void Try(int milliseconds) => engine.RoundTrip = milliseconds / 1000.0;

    public void ApplyStored()
    {
        isKnown = StoredSettings.HasKey(Key);

        // When the microphone is unplugged, the speaker is no later than before.
        if (isKnown)
            StoredSettings.SetInt($"__latency {Speaker}|", StoredSettings.GetInt(Key));
        var stored = StoredSettings.GetInt(Key, Unmeasured);
        engine.RoundTrip = stored >= 0 ? stored / 1000.0
            : SpeakerIs(BluetoothWords) ? Math.Max(engine.ReportedRoundTrip, UsualWirelessSeconds)
            : null;
    }

    /// <summary>Each learner begins as loud on each instrument as the last time, whoever has played meanwhile.</summary>
    public void ApplyLearnerPower()
    {
        var key = $"{PowersOf(ServerInterface.getUserId())}{GlobalData.CurrentInstrument} {engine.DeviceKey}";
        if (key != powerKey)
            engine.LearnerPower = StoredSettings.GetFloat(key, StoredSettings.GetFloat(SharedPowerKey));
        powerKey = key;
    }

    /// <summary>Stores how loud the learner is, so that the next recording with these devices is right from the start.</summary>
    public void KeepLearnerPower()
    {
        var power = engine.LearnerPower;
        if (power > 0)
        {
            StoredSettings.SetString(powerKey, power.ToString(CultureInfo.InvariantCulture));
            StoredSettings.DeleteKey(SharedPowerKey);
        }
    }

    public static void DeletePowersOf(string learner) => StoredSettings.DeleteKeys(PowersOf(learner));

    static string PowersOf(string learner) => $"LearnerPower-{learner}-";

    static void Report(string method, int value) =>
        AndroidAgent.Answer(PlatformCommunication.ObjName, method, value.ToString(CultureInfo.InvariantCulture));

    void ReportOutput()
    {
        if (!WatchesOutput)
            return;
        Report(nameof(PlatformCommunication.onGetBluetoothState), SpeakerIs(BluetoothWords) ? 1 : 0);
        Report(nameof(PlatformCommunication.onGetWiredState), SpeakerIs(HeadphoneWords) ? 1 : 0);
    }

    bool SpeakerIs(string[] words) => words.Any(word => Speaker.Contains(word, StringComparison.OrdinalIgnoreCase));
}
