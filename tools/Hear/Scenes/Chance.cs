namespace Vesk.Hear;

/// <summary>The ways in which scenes throw dice.</summary>
static class Chance
{
    public static double Between(this Random random, double low, double high) => low + (high - low) * random.NextDouble();

    public static bool Sometimes(this Random random, double probability) => random.NextDouble() < probability;

    public static T OneOf<T>(this Random random, params IReadOnlyList<T> choices) => choices[random.Next(choices.Count)];

    public static double Around(this Random random, double mean, double spread) =>
        mean + spread * Math.Sqrt(-2 * Math.Log(1 - random.NextDouble())) * Math.Cos(Math.Tau * random.NextDouble());

    /// <summary>A gain between two levels in decibels.</summary>
    public static float Gain(this Random random, double lowDb, double highDb) =>
        (float)Math.Pow(10, random.Between(lowDb, highDb) / 20);

    /// <summary>White noise with a power of 1.</summary>
    public static float Noise(this Random random) => 2 * (random.NextSingle() + random.NextSingle() + random.NextSingle() - 1.5f);
}
