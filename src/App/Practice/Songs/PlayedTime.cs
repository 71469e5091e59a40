namespace Vesk.App.Practice;

/// <summary>
/// Counts the time in which something is played on this panel, and reports it every five minutes, when something else is counted,
/// and at the end of panel or app.
/// </summary>
[Scriptable]
public sealed class PlayedTime : VeskMono
{
    const float Interval = 300;

    /// <summary>Seconds after which whoever neither plays nor touches anything has left a loop or a question open.</summary>
    const float Patience = 300;

    string lessonId = "";
    string mode = "";
    Func<bool> isPlaying = () => false;
    long started;
    double seconds;

    /// <param name="mode">"Performance", "Practice" or "Tablature"; the server counts no other.</param>
    /// <param name="isPlaying">Asked in each frame.</param>
    public void Count(string? lessonId, string mode, Func<bool> isPlaying)
    {
        Report();
        this.lessonId = lessonId ?? "";
        this.mode = mode;
        this.isPlaying = isPlaying;
    }

    protected override void Update()
    {
        if (!isPlaying() || Clock.Time - Math.Max(Input.Current.LastUse, PeluAU.LastNote) > Patience)
            return;
        if (seconds == 0)
            started = Clock.Now.ToUnixTimeMilliseconds();
        seconds += Clock.DeltaTime;
        if (seconds >= Interval)
            Report();
    }

    protected override void OnQuit() => Report();

    protected override void OnDestroy() => Report();

    void Report()
    {
        if (seconds >= 1)
        {
            var request = new Http_createOneActiveTime
            {
                userId = ServerInterface.getUserId(),
                lessonId = lessonId,
                started = $"{started}",
                duration = $"{(int)seconds}",
                mode = mode,
            };
            request.SetHttpErrorHandle(_ => { });
            request.Send();
        }
        seconds = 0;
    }
}
