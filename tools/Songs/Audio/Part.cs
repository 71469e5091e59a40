namespace Vesk.Songs;

/// <summary>A key of the synthesiser held for some ticks.</summary>
public sealed record Hit(int Start, double Length, int Key, int Velocity)
{
    public static Hit On(Drum drum, int tick, int velocity) => new(tick, Ticks.Sixteenth, (int)drum, velocity);
}

/// <summary>What one instrument plays and how it stands in the mix.</summary>
public sealed record Part(int Program, bool IsDrums, IReadOnlyList<Hit> Hits)
{
    /// <summary>Loudness in LU against the other parts; for a lead, against all of them together.</summary>
    public double Level { get; init; }
    public bool IsLead { get; init; }

    /// <summary>From -1 (left) to 1 (right).</summary>
    public float Pan { get; init; }

    /// <summary>The share that is sent into the room.</summary>
    public float Reverb { get; init; }

    /// <summary>The most milliseconds by which a note strays, as a person's would; with 0 velocities are exact too.</summary>
    public double Wobble { get; init; }

    /// <summary>Hertz below which the sound is filtered away.</summary>
    public float? LowCut { get; init; }

    public static Part Of(Voice voice, IEnumerable<Hit> hits) => new((int)voice, false, [.. hits]);

    public static Part OfDrums(DrumKit kit, IEnumerable<Hit> hits) => new((int)kit, true, [.. hits]);
}
