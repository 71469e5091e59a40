using Vesk.Hearing;

namespace Vesk.App.Practice;

/// <summary>Remembers which block waits for which answer of the engine. A seventh open request replaces the oldest.</summary>
sealed class RequestRing
{
    readonly Roll?[] cbRolls = new Roll?[6];

    public RequestRing() => callbackDelegate = OnAnalysisReady;

    public Action<Verdict> callbackDelegate { get; }

    public int Count { get; private set; }

    /// <summary>Gives the block the next slot; an earlier request of the same block no longer counts.</summary>
    public int Enter(Roll roll)
    {
        Leave(roll);
        var slot = Count++ % cbRolls.Length;
        cbRolls[slot] = roll;
        return slot;
    }

    public bool Holds(Roll roll) => Array.IndexOf(cbRolls, roll) >= 0;

    public void Leave(Roll roll)
    {
        var slot = Array.IndexOf(cbRolls, roll);
        if (slot >= 0)
            cbRolls[slot] = null;
    }

    void OnAnalysisReady(Verdict verdict) => cbRolls[verdict.Slot]?.Judge(verdict.OnsetMs, verdict.Matched);
}
