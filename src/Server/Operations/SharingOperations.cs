/*
 * Takes in the files of a recording, turns them into a page for friends, and books shares and the
 * reward for the first one. The app sends audio and picture through Upload, which keeps them under
 * the key it chose, and then names their links to ShareRecording. That checks that both uploads
 * belong to the learner before it stores the row behind the page. CountShare writes the rows that
 * the quests for sharing count.
 */
using System.Text.RegularExpressions;

namespace Vesk.Server;

/// <summary>Uploads, the pages of shared recordings, and what a share counts for.</summary>
static partial class SharingOperations
{
    const int Megabyte = 1 << 20;

    /// <summary>
    /// Size limit and allowed contents by extension; a .png may also hold a JPEG. Upload looks the
    /// extension up without a fallback, so each one that UploadKey lets through needs an entry
    /// here.
    /// </summary>
    static readonly Dictionary<string, (long MaxBytes, FileKind[] Kinds)> Accepted = new()
    {
        [".mp3"] = (30 * Megabyte, [FileKind.Mp3]),
        [".png"] = (10 * Megabyte, [FileKind.Png, FileKind.Jpeg]),
        [".mp4"] = (300 * Megabyte, [FileKind.Mp4]),
    };

    static readonly Phrase Title = new("{0}弹了《{1}》", "{0}彈了《{1}》");
    static readonly Phrase Message = new("点开听一听", "點開聽一聽");

    /// <summary>
    /// The operation's own limit is the largest of all, 300 MB; Upload then holds each file to that
    /// of its extension.
    /// </summary>
    public static IEnumerable<Operation> All =>
    [
        Operation.Post("upload/createOne", Upload) with { MaxFileBytes = Accepted.Values.Max(each => each.MaxBytes) },
        Operation.Command("upload/deleteOne", call => call.Backend.Uploads.Remove(call, call.Request.Required("link"))),
        Operation.Post("audioShare/createOneFromLink", ShareRecording),
        Operation.Command("shareActivity/createOneShareActivity", CountShare),
        Operation.Post("transaction/addTransactionByCampaign", RewardFirstShare),
    ];

    /// <summary>The app names the file itself, because it hands out the link before the transfer.</summary>
    [GeneratedRegex(@"^[0-9a-f]{8}(-?[0-9a-f]{4}){3}-?[0-9a-f]{12}[0-9]{1,11}\.(mp3|png|mp4)\z")]
    private static partial Regex UploadKey();

    static object Upload(Call call)
    {
        var key = call.Request.Required("key");
        // Comes before any use of the key, which thus has no slash and just one dot, the one
        // before the extension.
        if (!UploadKey().IsMatch(key))
            throw Refusal.BadRequest("A key is a GUID, the time in seconds, and .mp3, .png or .mp4.");

        var (maxBytes, kinds) = Accepted[Path.GetExtension(key)];
        // Must precede Keep, so that a refused file is not stored.
        UploadStore.Check(call.Request, maxBytes, kinds);
        return new { link = call.Link(call.Backend.Uploads.Keep(call, key)) };
    }

    static object ShareRecording(Call call)
    {
        var song = call.Lesson("practiceId");
        var audio = OwnUpload(call, "audioLink", ".mp3");
        var image = OwnUpload(call, "imageLink", ".png");
        // Both the row and the address of the page carry this token, which ties the two together.
        var token = Ids.New();
        call.Sql.Run(
            $"""
             insert into shared_recordings
             values ({token}, {call.Learner.Id}, {song.Id}, {audio}, {image}, {call.Request.Region}, {call.Now})
             """);
        return Reply.Of(new
        {
            pageUrl = call.Link(FriendPages.RecordingAddress(token)),
            title = string.Format(call.Say(Title), call.Learner.ReadAccount().Subject, call.Say(song.Name)),
            msg = call.Say(Message),
            imgUrl = call.Link(UploadStore.AddressOf(image)),
        }, errorFlag: false);
    }

    /// <summary>The key of a file that the learner has finished sending.</summary>
    static string OwnUpload(Call call, string field, string extension)
    {
        // Takes what follows the last slash, so a whole link and a bare key lead to the same
        // upload.
        var key = call.Request.Required(field).Split('/')[^1];
        call.RequireOwn(call.Sql.First<string>($"select learner from uploads where key = {key}"), "upload");
        return key.EndsWith(extension) ? key : throw Refusal.BadRequest($"'{field}' leads to no {extension} file.");
    }

    static object RewardFirstShare(Call call)
    {
        var campaign = call.Request.OneOf("campaignName", AccountOperations.ShareCampaign);
        // The campaign's name is the key of the payment, and a false from Pay ends the request
        // before the mark is set.
        if (!call.Learner.Wallet.Pay(new Reward(call.Worlds.Rewards.SharePickCoins, Reward.PickCoin), "campaign", campaign))
            throw Refusal.AlreadyDone("The first share has been rewarded.");

        call.Learner.Marks.Set(Mark.Flag, campaign);
        return new { userAssetsInfo = call.Learner.Wallet.Describe(call.World) };
    }

    /// <summary>
    /// The day and time are those of the deed as the call gives them. A missing destination is
    /// stored as empty text, because a null would fail the quests' comparison with &lt;&gt; and the
    /// share wouldn't count.
    /// </summary>
    public static void CountShare(Call call) => call.Sql.Run(
        $"""
         insert into shares values ({call.Learner.Id}, {call.Request["lessonId"]}, {call.Request["targetDestination"] ?? ""},
             {call.Learner.DayDone}, {call.Learner.Done})
         """);
}
