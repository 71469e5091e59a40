/*
 * Measures requests between Start_Track and End_Track, matched by their url, and collects the
 * results in one array. The first start also launches a routine that posts the array at every
 * interval and then begins a new one.
 */
using System.Collections;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>Times the requests and reports them to the monitoring host in batches.</summary>
public sealed class Tracker : Component
{
    public const float Interval = 15;

    /// <summary>
    /// The system time says when a request began; the engine time serves only to measure how long
    /// it took.
    /// </summary>
    readonly Dictionary<string, (long SystemTime, double EngineTime)> starts = [];
    JsonTree _dataArray = JsonTree.NewArray();
    Routine? batches;

    public static Tracker Instance => Stage.Current.Live<Tracker>() ?? Stage.Current.Root.AddChild("__Tracker").Add<Tracker>();

    static string URL => IOTools.Combine(UConfig.GetServerConfig()["MonitorServer"].Text, "/apiLog/guitarEngoBatchReport");

    /// <summary>Seconds since 1970, rounded.</summary>
    public static long GetTimeStamp() => (long)Math.Round(Stage.Current.Clock.Now.ToUnixTimeMilliseconds() / 1000.0);

    public void Init()
    {
        // Stops an earlier routine first, so calling this again never leaves two of them sending.
        batches?.Stop();
        batches = StartRoutine(Loop_SendTrackData());
    }

    public void Start_Track(string url)
    {
        if (batches is null)
            Init();
        starts[url] = (GetTimeStamp(), Clock.Time);
    }

    public void End_Track(string url, bool overTime)
    {
        // An end without a known start has nothing to measure and is ignored.
        if (!starts.TryGetValue(url, out var start))
            return;
        // After a timeout the fixed duration stands in for the measured one. The url is redacted
        // only here, since the lookup needs it exactly as it was at the start.
        _dataArray.Add(new JsonTree
        {
            ["duration"] = overTime ? ServerInterface.OverTime_Duratoin : Math.Round(Clock.Time - start.EngineTime, 3),
            ["url"] = Redaction.Apply(url),
            ["requestTime"] = start.SystemTime,
        });
    }

    IEnumerator Loop_SendTrackData()
    {
        var interval = Wait.Seconds(Interval);
        while (true)
        {
            yield return interval;
            // No request goes out for an empty batch.
            if (_dataArray.Count == 0)
                continue;

            var form = new FormUrlEncodedContent([new Field("logs", _dataArray.ToString())]);
            WebRequest.Send(URL, form, [new(Headers.CommonParameters, CommonParameters.Current)]);
            // Later results go into the next batch. The outcome of the sending is not looked at
            // here, so these rows are not put back.
            _dataArray = JsonTree.NewArray();
        }
    }
}
