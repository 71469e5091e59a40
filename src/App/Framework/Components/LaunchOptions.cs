namespace Vesk.App.Framework;

/// <summary>What a host tells the app about the installation it runs in.</summary>
/// <param name="ContentFolder">The shipped content: Config.json and the folder of archives.</param>
/// <param name="DataFolder">Where settings, downloads and recordings are kept.</param>
public sealed record LaunchOptions(string ContentFolder, string DataFolder)
{
    public static LaunchOptions Current => Stage.Current.Get<LaunchOptions>();

    /// <summary>The device's region, which holds until the learner chooses one.</summary>
    public string Region { get; init; } = VeskRegion.CN;

    /// <summary>Nobody has named the region for this run, so the one of the first start goes on to hold.</summary>
    public bool IsRegionOfSystem { get; init; }

    /// <summary>The distribution channel, such as "vesk_google".</summary>
    public string Channel { get; init; } = "vesk_desktop";

    /// <summary>The model of the machine, by which the server may know its latency.</summary>
    public string DeviceModel { get; init; } = "";

    /// <summary>Where every address on this machine leads; without it they are taken as they stand.</summary>
    public Protocol.ServerDoor? LocalServer { get; init; }

    /// <summary>How long a transfer may show no sign of life before it counts as failed.</summary>
    public TimeSpan TransferPatience { get; init; } = TimeSpan.FromSeconds(15);

    /// <summary>
    /// What all installations with the same server share: the device's ids, its social accounts, the key of the stored secrets.
    /// </summary>
    public string DeviceFolder { get; init; } = Path.Combine(DataFolder, "device");

    /// <summary>The type text of the notification that opened the app.</summary>
    public string PushMessage { get; init; } = "";
}
