namespace Vesk.Songs;

/// <summary>The few instruments that all exercises share, so that the ear meets the same sounds everywhere.</summary>
public static class Ensemble
{
    public const int Velocity = 92;

    const int HeldKey = 67;
    const double Held = 0.9;

    public static Part Notes(Voice voice, IEnumerable<Hit> hits) => Part.Of(voice, hits) with { Reverb = 0.15f };

    /// <summary>Notes as they are written, chords with their root an octave below as well.</summary>
    /// <param name="loudness">The share of the full amplitude, which goes with the square of the velocity.</param>
    public static IEnumerable<Hit> Hits(IEnumerable<Attack> attacks, double loudness = 1) =>
        from attack in attacks
        where loudness > 0
        from key in attack.Chord == null ? attack.Keys : [attack.Keys[0] - 12, .. attack.Keys]
        select new Hit(attack.Start, attack.Length * Held, key, (int)(Velocity * Math.Sqrt(loudness)));

    public static Part Drummer(IEnumerable<Attack> attacks) =>
        Drums(attacks.Select(attack => Hit.On(Drum.HighConga, attack.Start, Velocity)));

    /// <summary>A drum alone can't tell long from short, so a soft tone is held with each stroke.</summary>
    public static Part[] Rhythm(List<Attack> strokes) =>
    [
        Drummer(strokes),
        Notes(Voice.Clarinet, Hits(strokes.Select(stroke => stroke with { Keys = [HeldKey] }))) with { Level = -5 },
    ];

    public static Part Shaker(int from, int to, int step, int bar) =>
        Drums(Ticks.Steps(from, to, step).Select(tick => Hit.On(Drum.Maracas, tick, tick % bar == 0 ? 100 : 76)))
            with { Level = -14 };

    public static Part CountIn(int to, int step, int bar) => Drums(Ticks.Steps(0, to, step).Select(tick =>
        tick % bar == 0 ? Hit.On(Drum.HighBlock, tick, 105) : Hit.On(Drum.LowBlock, tick, 85))) with { Level = -2 };

    static Part Drums(IEnumerable<Hit> hits) => Part.OfDrums(DrumKit.Standard, hits) with { Reverb = 0.08f };
}
