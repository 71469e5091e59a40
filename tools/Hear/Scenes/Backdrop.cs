namespace Vesk.Hear;

/// <summary>The recorded sounds that a scene may hold besides the learner's instrument.</summary>
/// <param name="Words">Spoken by many people, at the listener's rate.</param>
sealed record Backdrop(Band Band, float[][] Words);
