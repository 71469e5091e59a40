namespace Vesk.App.Framework;

/// <summary>
/// Moves a lesson's video to another place. After a long pause it first asks for a new address, since each works for half an
/// hour.
/// </summary>
public sealed class VideoSeeker : Component
{
    static readonly TimeSpan AddressLifetime = TimeSpan.FromMinutes(29);

    DateTimeOffset addressSince;
    double target;
    bool isRenewing;

    VideoPlayer Player => Node.Require<VideoPlayer>();

    public void MoveTo(double time)
    {
        target = time;
        if (isRenewing)
            return;
        if (Clock.Now - addressSince < AddressLifetime || new Uri(Player.Url).IsFile)
        {
            Player.Time = time;
            return;
        }
        isRenewing = true;
        HttpRequest.Get("standIn/renewVideoAddress").set("protectedUrl", Player.Url)
            .setOnResponse(reply => Reopen(reply["payload"]["protectedUrl"].Text))
            .setOnError(_ =>
            {
                (isRenewing, addressSince) = (false, Clock.Now);
                Player.Time = target;
            })
            .setOnNetError(() =>
            {
                isRenewing = false;
                ServerInterface.notifyNetError(null);
            })
            .send();
    }

    protected override void OnCreate() => addressSince = Clock.Now;

    void Reopen(string address)
    {
        if (IsDestroyed)
            return;
        (isRenewing, addressSince) = (false, Clock.Now);
        var wasPlaying = Player.IsPlaying;
        (Player.Url, Player.Time) = (address, target);
        if (wasPlaying)
            Player.Play();
        else
            Player.Prepare();
    }
}
