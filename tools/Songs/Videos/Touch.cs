namespace Vesk.Songs;

/// <summary>How well or with what colour an example is played; lessons show wrong tries too.</summary>
public enum Manner { Plain, Soft, Warm, Bright, Harsh, Buzz, Dies, Overbent, Air, Plectrum }

/// <summary>The finger of the right hand that plucks, by its usual letter.</summary>
public enum Plucker { P, I, M, A }

/// <summary>One movement of the player in a video, in seconds.</summary>
public sealed record Touch(double Time, double Length, Stop[] Stops, Marks Marks = Marks.None, ChordShape? Shape = null)
{
    const double BendSeconds = 0.5;
    const double SlideSeconds = 0.15;
    const double RollSeconds = 0.05;
    const double VibratoHertz = 5;

    public Manner Manner { get; init; }

    public Plucker? Plucker { get; init; }

    /// <summary>How far out of tune it begins and ends.</summary>
    public (double From, double To) Cents { get; init; }

    /// <summary>How many frets away a slide begins.</summary>
    public int SlideFrom { get; init; }

    public double End => Time + Length;

    public bool IsStrum => Stops.Length > 2 && Has(Marks.Down | Marks.Up | Marks.Roll | Marks.Chop);

    /// <summary>Seconds from one string to the next.</summary>
    public double Spread => Has(Marks.Roll) ? Math.Min(RollSeconds, Length / 10) : IsStrum ? 0.012 : 0;

    public bool Has(Marks any) => (Marks & any) != 0;

    public double CentsAt(double time) => double.Lerp(Cents.From, Cents.To, Math.Clamp((time - Time) / Length, 0, 1));

    /// <summary>The semitones by which the string is pushed aside.</summary>
    public double BendAt(double time)
    {
        var goal = Manner == Manner.Overbent ? 3 : Has(Marks.FullBend) ? 2 : Has(Marks.HalfBend) ? 1 : 0;
        var rocking = Has(Marks.Vibrato) ? 0.2 * (1 - Math.Cos(Math.Tau * VibratoHertz * (time - Time))) : 0;
        return goal * Motion.Ease((time - Time) / Math.Min(BendSeconds, Length / 2) - 0.3) + rocking;
    }

    public double SlideTime => Math.Min(SlideSeconds, Length / 2);

    /// <summary>The frets that a slide has still to go.</summary>
    public double SlideAt(double time) => SlideFrom * (1 - Motion.Ease((time - Time) / SlideTime));
}
