/*
 * Seeks at once while the video's address is fresh, and otherwise keeps the wanted time in target
 * until Renew has an answer. Update also renews an old address unasked once the player is
 * prepared. GoOn finishes either case by switching the address and then seeking.
 */
namespace Vesk.App.Framework;

/// <summary>
/// Moves a lesson's video to another place, and asks for a new address in time, since each works for half an hour.
/// </summary>
public sealed class VideoSeeker : Component
{
    const double SecondsBetweenTries = 30;

    /// <summary>
    /// One minute less than the half hour an address works, so renewal starts before it expires.
    /// </summary>
    static readonly TimeSpan AddressLifetime = TimeSpan.FromMinutes(29);

    DateTimeOffset addressSince;
    /// <summary>
    /// Negative infinity lets the first automatic try pass the interval check.
    /// </summary>
    double triedAt = double.NegativeInfinity;
    double? target;
    bool isRenewing;

    VideoPlayer Player => Node.Require<VideoPlayer>();

    bool IsAddressOld => Clock.Now - addressSince >= AddressLifetime && !new Uri(Player.Url).IsFile;

    public void MoveTo(double time)
    {
        if (IsAddressOld)
        {
            // Stored even while a request is under way, so the latest of several seeks wins.
            target = time;
            Renew();
        }
        else
        {
            Player.Time = time;
        }
    }

    protected override void OnCreate()
    {
        addressSince = Clock.Now;
        Player.AwaitsAddress = () => IsAddressOld;
    }

    protected override void Update()
    {
        if (Player.IsPrepared && IsAddressOld && Clock.RealTime - triedAt > SecondsBetweenTries)
            Renew();
    }

    void Renew()
    {
        if (isRenewing)
            return;
        isRenewing = true;
        triedAt = Clock.RealTime;
        HttpRequest.Get("standIn/renewVideoAddress").set("protectedUrl", Player.Url)
            .setOnResponse(reply => GoOn(reply["payload"]["protectedUrl"].Text))
            .setOnError(_ => GoOn(null))
            .setOnNetError(() =>
            {
                // Only who wants to be elsewhere in the video has to know.
                if (target is not null)
                    ServerInterface.notifyNetError(null);
                // The address still counts as old, so Update tries again after 30 seconds.
                isRenewing = false;
                target = null;
            })
            .send();
    }

    void GoOn(string? address)
    {
        // The reply may come after the video was closed.
        if (IsDestroyed)
            return;
        isRenewing = false;
        addressSince = Clock.Now;
        if (address is not null)
            Player.ReadFrom(address);
        if (target is { } time)
            Player.Time = time;
        target = null;
    }
}
