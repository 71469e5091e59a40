namespace Vesk.Hearing;

/// <summary>A moment at which what was asked for may have been played.</summary>
/// <param name="Sample">Where it begins.</param>
/// <param name="LastSample">Where its last string begins.</param>
/// <param name="Lateness">In real seconds.</param>
/// <param name="Score">By how much its log-odds of being the right thing pass the bar.</param>
readonly record struct Attack(long Sample, long LastSample, double Lateness, float Score)
{
    const int LeastDistance = Listener.Rate * 35 / 1000;

    public bool Overlaps(Attack other) => Sample < other.LastSample + LeastDistance && other.Sample < LastSample + LeastDistance;
}
