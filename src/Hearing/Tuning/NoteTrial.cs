namespace Vesk.Hearing;

/// <summary>The best series in the sound since an attack, and how far it can be believed.</summary>
/// <param name="Doubt">How near the best series of another note comes to it, from 0 to 1.</param>
/// <param name="Power">The mean power of that sound, noise included.</param>
/// <param name="IsRoomUnknown">Listening has only just begun, so that the hum of the room seems as new as a note.</param>
readonly record struct NoteTrial(Series Series, double Doubt, double Seconds, double Power, bool IsRoomUnknown)
{
    public bool IsPossible => Series.Share > 0.3;

    /// <summary>It stands out of the noise, and is either most of what is new or without a rival.</summary>
    public bool IsClear =>
        IsPossible && Series.Clearness > 200 && (Series.Share > 0.6 || Series.Fill > 0.8 && Doubt < 0.6) && !MayBeHum;

    /// <summary>It is more than the swelling of something that rang before.</summary>
    public bool IsNew => Series.FreshPower / 2 > (IsRoomUnknown ? 0.3 : 0.05) * Power && Series.FreshPower > 0.1 * Series.Power;

    /// <summary>The thump of the body hides the odd partials of a low string at first, and leaves the octave above it.</summary>
    public bool MayBeOvertone => Seconds < 0.17 && Series.Hertz is > 150 and < 270 && (Doubt > 0.7 || Series.Share < 0.9);

    // Only a longer stretch tells a low, soft note from the partials of the mains.
    bool MayBeHum => IsRoomUnknown && Seconds < 0.17 && Series is { Hertz: < 190, Power: < 1e-3 };

    /// <summary>Nothing else sounds or explains it, the octave below would have shown, and it has not moved.</summary>
    public bool IsBeyondDoubt(double lastHertz) =>
        Series.Share > 0.85 && Doubt < 0.8 && Seconds * Series.Hertz > 24 && Series.IsNear(lastHertz, 0.008);
}
