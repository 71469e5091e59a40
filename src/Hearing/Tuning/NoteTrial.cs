namespace Vesk.Hearing;

/// <summary>The best series in the sound since an attack, and how far it can be believed.</summary>
/// <param name="Doubt">How near the best series of another note comes to it, from 0 to 1.</param>
/// <param name="Power">The mean power of that sound, noise included, or of the sound before it if that was louder.</param>
/// <param name="IsRoomUnknown">Listening has only just begun, so that the hum of the room seems as new as a note.</param>
readonly record struct NoteTrial(Series Series, double Doubt, double Seconds, double Power, bool IsRoomUnknown)
{
    public bool IsPossible => Series.Coverage > 0.3;

    /// <summary>It stands out of the noise and is most of what is new; the longer it has lasted, the less is asked.</summary>
    public bool IsClear => Series.Clearness > 500 && Series.Coverage > 0.81 - 1.5 * Seconds && !MayBeHum;

    /// <summary>It is more than the swelling of something that rang before, or what is left when a string is damped.</summary>
    public bool IsNew => Series.FreshPower / 2 > (IsRoomUnknown ? 0.1 : 0.02) * Power && Series.FreshPower > 0.05 * Series.Power;

    // Only a longer stretch tells a low, soft note from the partials of the mains, and none a string at their very pitch.
    bool MayBeHum => Series is { Hertz: < 190, Power: < 1e-3 }
        && (IsRoomUnknown && Seconds < 0.17 || Math.Abs(Series.Hertz - 50) < 0.3);

    /// <summary>Little else sounds or explains it, the octave below would have shown, and it has not moved.</summary>
    public bool IsBeyondDoubt(double lastHertz) =>
        Series.Coverage > 0.7 && Doubt < 0.8 && Seconds * Series.Hertz > 18 && Series.IsNear(lastHertz, 0.008);
}
