using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Server;

/// <summary>What the app asks before anybody has signed in: keys, version, content address, chord rules and notices.</summary>
static class StartOperations
{
    public static IEnumerable<Operation> All => new[]
    {
        Operation.Get("user/getRSAPublicKey", call => new { publicKey = call.Backend.Keys.PublicKey }),
        Operation.Get("staticFile/createOneLog", call => new { lodId = call.Backend.Keys.SealedFileKey }),
        Operation.Get("systemConfig/findCOSBundle", call => new { link = call.Link("/content") }),
        Operation.Get("version/getVersionInfo", VersionInfo) with { Server = Operation.Version },
        Operation.Get("deviceDelay/show", call => DeviceDelay(call)),
        Operation.Get("chordRule/getHashByInstrumentName", call => new { hash = ChordFile(call).Hash }),
        Operation.Get("chordRule/listByInstrumentName", ChordRules),
        Operation.Get("standIn/listNotices", ListNotices),
        Operation.Command("standIn/readNotice", call => Notices.Remove(call.Sql, call.Request.Required("noticeId"))),
    }.Select(operation => operation with { IsOpen = true });

    static object VersionInfo(Call call) =>
        JsonSerializer.SerializeToElement(call.Backend.Settings.Version, JsonSerializerOptions.Web);

    /// <summary>Measured delays never feed this answer: one bad measurement would switch the measuring off for good.</summary>
    static int DeviceDelay(Call call) =>
        call.Backend.Settings.DeviceDelays.GetValueOrDefault(call.Request.Common.GetValueOrDefault("deviceModel", ""));

    static object ListNotices(Call call) => new
    {
        notices = Notices.All(call.Sql).ConvertAll(notice => new { _id = notice.Id, text = call.Say(notice.Text) }),
    };

    static MediaFile ChordFile(Call call)
    {
        if (call.World.Instrument is not (World.Guitar or World.Ukulele))
            throw Refusal.NotFound("chord library");

        var name = $"chords/{call.World.Instrument.ToLowerInvariant()}.json";
        return call.Backend.Media.Require(name);
    }

    static object ChordRules(Call call)
    {
        var rules = call.Backend.Media.RequireJson(ChordFile(call).Name).AsArray();

        // The app drops the last of the ukulele's rules.
        if (call.World.Instrument == World.Ukulele && rules is [.., JsonObject last])
            rules.Add(last.DeepClone());

        return new { rules };
    }
}
