using System.Text.RegularExpressions;

namespace Vesk.Server;

/// <summary>
/// Sharing. So far uploads and the count of shares; share pages ("audioShare/…"), invitations ("user/getQRCode", "referral…")
/// and campaigns ("campaign/…", "transaction/…") belong here too.
/// </summary>
internal static partial class SharingOperations
{
    private const int Megabyte = 1 << 20;

    private static readonly Dictionary<string, (long MaxBytes, FileKind[] Kinds)> Accepted = new()
    {
        [".mp3"] = (30 * Megabyte, [FileKind.Mp3]),
        [".png"] = (10 * Megabyte, [FileKind.Png, FileKind.Jpeg]),
        [".mp4"] = (300 * Megabyte, [FileKind.Mp4]),
    };

    public static IEnumerable<Operation> All =>
    [
        Operation.Post("upload/createOne", Upload) with { MaxFileBytes = Accepted.Values.Max(each => each.MaxBytes) },
        Operation.Command("shareActivity/createOneShareActivity", CountShare),
    ];

    /// <summary>The app names the file itself, because it hands out the link before the transfer.</summary>
    [GeneratedRegex(@"^[0-9a-f]{8}(-?[0-9a-f]{4}){3}-?[0-9a-f]{12}[0-9]{1,11}\.(mp3|png|mp4)\z")]
    private static partial Regex UploadKey();

    private static object Upload(Call call)
    {
        var key = call.Request.Required("key");
        if (!UploadKey().IsMatch(key))
        {
            throw Refusal.BadRequest("A key is a GUID, the time in seconds, and .mp3, .png or .mp4.");
        }

        var (maxBytes, kinds) = Accepted[Path.GetExtension(key)];
        UploadStore.Check(call.Request, maxBytes, kinds);
        return new { link = call.Link(call.Backend.Uploads.Keep(call, key)) };
    }

    private static void CountShare(Call call) => call.Sql.Run(
        $"""
         insert into shares values ({call.Learner.Id}, {call.Request["lessonId"]}, {call.Request["targetDestination"] ?? ""},
             {call.Today}, {call.Now})
         """);
}
