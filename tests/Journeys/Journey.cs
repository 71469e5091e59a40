using Vesk.Pack;
using Xunit.Sdk;
using Xunit.v3;

// The tests of one class share nothing; one after another, the longest classes would keep everyone waiting at the end.
[assembly: Parallelization(Mode = ParallelMode.All)]

namespace Vesk.Journeys;

/// <summary>A test that drives the real app, with data, server and clock of its own.</summary>
public abstract class Journey : IDisposable
{
    static readonly Lazy<PackResult> Content = new(() => ContentPacker.Pack(PackOptions.OfCheckout()));

    // Many computers have a proxy; it doesn't lead to the app's own server.
    static Journey() => Environment.SetEnvironmentVariable("http_proxy", "http://127.0.0.1:9");

    protected Journey(Driver? driver = null)
    {
        _ = Content.Value;
        App = driver ?? new Driver();
    }

    protected static IReadOnlyList<string> ContentErrors => Content.Value.Errors;

    protected Driver App { get; }

    public virtual void Dispose() => App.Dispose();

    /// <summary>Runs steps as a script would have them; one of them may be a text with a step to a line.</summary>
    protected void Do(params string[] steps) => new Script(App, Console.Out).Run(steps);

    /// <summary>A first song and the last one of a plan day end with a card for friends, which lies over the result.</summary>
    protected void LeaveShareCard()
    {
        Do("run 1");
        if (App.Shows("SharePanel"))
            Do("tap SharePanel/BackButton", "wait ScorePanel", "run 0.5");
    }
}
