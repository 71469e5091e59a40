using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>The description of the device that goes with every request, read once in a run.</summary>
public sealed class CommonHeader
{
    readonly string _commonParams = Fields.ToQuery(
    [
        new("channel", AppConst.channelType ?? ""),
        new("platform", Environment.OSVersion.Platform.ToString()),
        new("deviceId", DeviceIdentity.DeviceId),
        new("deviceModel", LaunchOptions.Current.DeviceModel),
    ]);

    public static string GetHeader() => Stage.Current.Shared<CommonHeader>()._commonParams;
}
