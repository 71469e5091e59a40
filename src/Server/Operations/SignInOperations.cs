/*
 * Leads each way of signing in to an Identity, and from there to a learner and a session token.
 * Login and the phone code differ only in how they get the identity; SignIn does the rest for them
 * all. Bind gets one in the same ways but ties it to the learner who is already signed in. The
 * operations under standIn create social accounts and show text messages in place of the real
 * services.
 */
namespace Vesk.Server;

/// <summary>
/// The ways into an account, binding more of them, and the stand-ins for social platforms and the phone network.
/// </summary>
static class SignInOperations
{
    const int MinVisitorIdLength = 16;

    /// <summary>
    /// Only the two bind operations are not open, as binding needs a learner to bind to.
    /// </summary>
    public static IEnumerable<Operation> All =>
    [
        Login("visitor", Visitor),
        Login("androidWechat", call => Identity.Social(call, "wechat", call.Request.Required("wechatUnionId"))),
        .. Identity.SocialPlatforms.Select(platform =>
            Login(platform, call => Identity.Social(call, platform, call.Request.Required("openid")))),
        Operation.Post("user/createPhoneUser", call => new { incorrectPhoneNumber = !SendCode(call) }) with { IsOpen = true },
        Operation.Post("user/checkSMSCode", call => SignIn(call, ProvenPhone(call))) with { IsOpen = true },

        // Any value of the flag, also false, would keep the app from starting its countdown.
        Operation.Post("user/bind/smsCode", call => SendCode(call) ? new { } : new { incorrectPhoneNumber = true }),
        Operation.Post("user/bind", Bind),
        Operation.Post("standIn/createSocialAccount", CreateSocialAccount) with { IsOpen = true },
        Operation.Get("standIn/listSmsMessages", ListMessages) with { IsOpen = true },
    ];

    /// <summary>
    /// Marked as writing although it is a GET, because SignIn updates the learner and may create
    /// one.
    /// </summary>
    static Operation Login(string name, Func<Call, Identity> identify) =>
        Operation.Get($"user/login/{name}", call => SignIn(call, identify(call))) with { IsOpen = true, Writes = true };

    static object SignIn(Call call, Identity identity)
    {
        // An unknown identity gets a new learner on the spot, so signing up and signing in are the
        // same request.
        var learner = identity.FindLearner(call.Sql) ?? identity.CreateLearner(call);
        // Set at each sign-in, so the region follows the latest one.
        call.Sql.Run($"update learners set region = {call.Request.Region} where id = {learner}");
        Identity.RewordNickname(call, learner);
        return new { token = Sessions.Begin(call, learner) };
    }

    /// <summary>The id is all that a visitor has to show, so it is kept like a token.</summary>
    static Identity Visitor(Call call) => call.Request.Required("visitorId") is { Length: >= MinVisitorIdLength } id
        ? new Identity(Identity.Visitor, Ids.Hash(id))
        : throw Refusal.BadRequest("'visitorId' is short enough to be guessed.");

    static Identity ProvenPhone(Call call) => new(Identity.Phone, SmsCodes.Redeem(call));

    /// <summary>
    /// False means that the request holds no usable number, and then nothing is sent. The callers
    /// turn that into incorrectPhoneNumber instead of a refusal.
    /// </summary>
    static bool SendCode(Call call)
    {
        if (SmsCodes.NumberOf(call.Request) is not { } number)
            return false;

        SmsCodes.Send(call, number);
        return true;
    }

    static object Bind(Call call)
    {
        // Lower case, so that the name matches the constants in the switch below however the app
        // writes it.
        var platform = call.Request.Required("platform").ToLowerInvariant();
        var identity = platform switch
        {
            Identity.Phone => ProvenPhone(call),
            Identity.Visitor => Visitor(call),
            _ => Identity.Social(call, platform, call.Request.Required("platformId")),
        };
        // A free identity is bound, and one of another learner is refused. If it is the caller's
        // own already, nothing is written and the reply is the same as after binding, so a
        // repeated request does no harm.
        var owner = identity.FindLearner(call.Sql);
        if (owner is null)
            identity.BindTo(call.Sql, call.Learner.Id);
        else if (owner != call.Learner.Id)
            throw new Refusal(ErrorCodes.IdentityTaken, "This phone or account belongs to another learner.");

        return new { nickname = call.Learner.ReadAccount().Nickname };
    }

    static object CreateSocialAccount(Call call)
    {
        var platform = call.Request.Required("platform").ToLowerInvariant();
        if (!Identity.SocialPlatforms.Contains(platform))
            throw Refusal.BadRequest("There is no such platform.");

        var platformId = Ids.New();
        // Only the platform and the id are stored. The nickname is just handed back in the reply,
        // and the picture is picked by the id.
        call.Sql.Run($"insert into social_accounts values ({platform}, {platformId})");
        var picture = ServedPictures.Pick(ServedPictures.Avatars, platformId);
        return new { platformId, nickname = call.Request["nickname"] ?? "", avatar = call.Link(picture) };
    }

    static object ListMessages(Call call) => new
    {
        messages = SmsCodes.MessagesOfDevice(call)
            .ConvertAll(each => new { phone = each.Number, text = each.Text, created = each.Time.Text() }),
    };
}
