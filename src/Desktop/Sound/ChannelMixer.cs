using System.Numerics;
using Vesk.Hearing;

namespace Vesk.Desktop;

/// <summary>Makes one channel of a microphone's two, also where one of them hears the opposite of the other.</summary>
/// <remarks>
/// Some laptops have such a pair, and a balanced cable in a stereo socket makes one of any microphone. Added up, nothing is
/// left of what it hears; so the second channel is then taken away instead.
/// </remarks>
sealed class ChannelMixer
{
    public const int Channels = 2;

    const float Memory = 0.1f * Sound.DeviceRate;
    const float Clearly = 0.3f;

    // Hum is alike in both channels even then, so what lies below 200 Hz hardly counts.
    const float Bass = 200 * MathF.Tau / Sound.DeviceRate;

    // A leap in a ringing note would pass for a stroke.
    const float LongestStep = 2 / (0.005f * Sound.DeviceRate);

    // Until something is heard, the channels are taken to be alike.
    float power = 1e-6f, product = 0.5e-6f;
    float sign = 1, weight = 1;
    Vector2 bass;

    public float Mix(Vector2 pair)
    {
        bass += Bass * (pair - bass);
        var sound = pair - bass;
        power += (sound.LengthSquared() - power) / Memory;
        product += (sound.X * sound.Y - product) / Memory;
        if (Math.Abs(product) > Clearly * power)
            sign = Math.Sign(product);
        weight += Math.Clamp(sign - weight, -LongestStep, LongestStep);
        return (pair.X + weight * pair.Y) / 2;
    }
}
