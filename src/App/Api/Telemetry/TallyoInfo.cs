/*
 * Gathers the steps of each funnel until a screen sends them as one path through TallyoSender. The
 * first step must be added before the others, because it creates the entry that they go into.
 * Sending does not empty a funnel, so it can grow and be sent again. The plain methods are the
 * triple ones with null as the second key.
 */
namespace Vesk.App.Api;

/// <summary>Collects the steps of a funnel and reports them as one path. A second key keeps parallel funnels apart.</summary>
[Scriptable]
public sealed class TallyoInfo
{
    /// <summary>
    /// The order of insertion is the order of the path; a step that is replaced keeps its place.
    /// </summary>
    readonly Dictionary<(TallyoKey Funnel, string? SecondKey), OrderedDictionary<string, string>> funnels = [];

    public static TallyoInfo GetInstance() => Stage.Current.Shared<TallyoInfo>();

    /// <summary>Adds or replaces a step; the first step starts the funnel anew.</summary>
    public void AddTallyoInfo(TallyoKey tallyoKey, string firstStepKey, string currentStepKey, string currentStepValue) =>
        AddTripleTallyoInfo(tallyoKey, null, firstStepKey, currentStepKey, currentStepValue);

    public bool Contains(TallyoKey tallyoKey) => ContainsTriple(tallyoKey, null);

    public void Clear(TallyoKey tallyoKey) => ClearTriple(tallyoKey, null);

    public void SendTallyo(TallyoKey tallyoKey) => SendTripleTallyo(tallyoKey, null);

    public void SendTallyo(TallyoKey tallyoKey, TallyoEventID tallyoEventID)
    {
        if (PathOf(tallyoKey, null) is { } path)
            TallyoSender.Send_Event_Key_Value(tallyoEventID, tallyoKey.ToString(), path);
    }

    public void AddTripleTallyoInfo(
        TallyoKey tallyoKey, string? secondKey, string firstStepKey, string currentStepKey, string stepValue)
    {
        // A step that is its own first step drops whatever an earlier round left. A later step
        // whose funnel was never started is logged as an error and not kept.
        if (firstStepKey == currentStepKey)
            funnels[(tallyoKey, secondKey)] = [];
        if (funnels.TryGetValue((tallyoKey, secondKey), out var steps))
            steps[currentStepKey] = stepValue;
        else
            Logger.Error("添加的顺序不对!!!!!");
    }

    /// <summary>
    /// One text serves as second key, step name and value, so the path begins with it: "A" followed
    /// by a step with value "3" gives "/A/3".
    /// </summary>
    public void AddTripleFirstTallyoInfo(TallyoKey tallyoKey, string currentStepValue) =>
        AddTripleTallyoInfo(tallyoKey, currentStepValue, currentStepValue, currentStepValue, currentStepValue);

    public bool ContainsTriple(TallyoKey tallyoKey, string? secondKey) =>
        funnels.GetValueOrDefault((tallyoKey, secondKey))?.Count > 0;

    /// <summary>
    /// The entry stays, only without steps, so ContainsTriple turns false but later steps are still
    /// accepted.
    /// </summary>
    public void ClearTriple(TallyoKey tallyoKey, string? secondKey) => funnels.GetValueOrDefault((tallyoKey, secondKey))?.Clear();

    public void SendTripleTallyo(TallyoKey tallyoKey, string? secondKey)
    {
        if (PathOf(tallyoKey, secondKey) is { } path)
            TallyoSender.Send_KeyAndValue(tallyoKey.ToString(), path);
    }

    /// <summary>
    /// Null means that the funnel was never started, and then the senders report nothing.
    /// </summary>
    string? PathOf(TallyoKey tallyoKey, string? secondKey) =>
        funnels.TryGetValue((tallyoKey, secondKey), out var steps)
            ? string.Concat(steps.Values.Select(step => $"/{step}"))
            : null;
}
