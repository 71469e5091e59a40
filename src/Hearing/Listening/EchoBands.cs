using System.Numerics;
using System.Runtime.CompilerServices;
using Floats = System.Numerics.Vector<float>;

namespace Vesk.Hearing;

/// <summary>The room's response in a few neighbouring bins, each followed by a Kalman filter of its own.</summary>
/// <remarks>
/// Music holds its tones, so that successive frames are much alike. Only the full covariance of the taps then tells what has
/// been learnt from what has not; with its diagonal alone the filter is slow, and far too sure of itself at each new note.
/// </remarks>
/// <param name="lag">By how many frames learning trails the prediction, the newest one included.</param>
sealed class EchoBands(int lag)
{
    public const int Taps = 28;

    // How much the response may change in a frame: as a whole, by the volume or by clocks that drift, and tap by tap.
    const float Turning = 7e-4f;
    const float Moving = 3e-5f;
    const float Doubt = 3e-6f;

    // What spills over from louder frames and bins does not obey these bins' response, and must not be learnt from.
    const float Roughness = 0.005f;

    const float MostRepetition = 20;
    const float Generosity = 12;
    const float PriorDecay = 0.18f;
    const float NearMemory = 0.7f;

    static readonly float[] Prior =
        [.. Enumerable.Range(0, Taps).Select(tap => (1 - MathF.Exp(-PriorDecay)) * MathF.Exp(-PriorDecay * tap))];

    readonly Complexes[] played = new Complexes[Taps + lag - 1];
    readonly Complexes[] response = new Complexes[Taps];

    // The lower triangle, row by row.
    readonly Complexes[] covariance = new Complexes[Taps * (Taps + 1) / 2];

    // For the frames predicted and not yet heard, the power that the prediction may have missed.
    readonly Floats[] unsure = new Floats[lag];
    Complexes[] gain = new Complexes[Taps];
    Complexes[] lastGain = new Complexes[Taps];
    Floats lastWeight;
    Floats lastChange;
    Floats nearPower;
    Floats strength;

    public static int Width => Floats.Count;

    ReadOnlySpan<Complexes> Heard => played.AsSpan(lag - 1);

    /// <summary>Takes the newest frame that is played, and returns its echo.</summary>
    public Complexes Predict(Complexes reference)
    {
        played.AsSpan(..^1).CopyTo(played.AsSpan(1));
        played[0] = reference;
        unsure.AsSpan(..^1).CopyTo(unsure.AsSpan(1));
        unsure[0] = Advance();
        return Filter(played);
    }

    /// <summary>Knows nothing but the most power that the room can pass on. Returns the power that may be missed.</summary>
    public Floats Restart(float loudest)
    {
        strength = lastWeight = lastChange = Floats.Zero;
        Array.Clear(response);
        Array.Clear(covariance);
        var missed = Floats.Zero;
        for (var tap = 0; tap < Taps; tap++)
        {
            var variance = new Floats(Generosity * loudest * Prior[tap]);
            covariance[tap * (tap + 3) / 2] = new Complexes(variance, default);
            missed += variance * Heard[tap].Power;
        }
        return missed;
    }

    /// <summary>Corrects the response by one frame of the microphone. Returns the power that may have been missed.</summary>
    /// <param name="nearby">The power played lately in and around these bins.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public Floats Learn(Complexes microphone, float loudest, Floats nearby)
    {
        var error = microphone - Filter(Heard);
        var missed = Missed();

        // Where the learner is loud, the error says little about the room.
        nearPower = NearMemory * nearPower + (1 - NearMemory) * error.Power + new Floats(1e-16f);
        var near = Vector.Max(nearPower, 0.5f * error.Power);
        var rough = Roughness * Vector.Max(strength, new Floats(loudest)) * nearby + new Floats(1e-20f);

        // A held note repeats itself from frame to frame, and where it doubles the track it would soon pass for its echo.
        var repetition = Vector.Min(Floats.One + near / (missed + rough), new Floats(MostRepetition));
        var weight = Floats.One / (1.001f * missed + near * repetition + rough);
        strength = Floats.Zero;
        for (var tap = 0; tap < Taps; tap++)
        {
            response[tap] += gain[tap] * error * weight;
            strength += response[tap].Power;
        }
        lastWeight = weight;
        lastChange = Moving * strength + new Floats(Doubt * loudest + 1e-14f);
        return Vector.Max(missed, unsure[^1]);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    Complexes Filter(ReadOnlySpan<Complexes> frames)
    {
        var sum = default(Complexes);
        for (var tap = 0; tap < Taps; tap++)
            sum += response[tap] * frames[tap];
        return sum;
    }

    /// <summary>
    /// Narrows the covariance by what was learnt last, finds the next gain, and returns the power that the prediction may miss.
    /// All in one walk, because the covariances of all bands don't fit into the cache.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    Floats Advance()
    {
        (gain, lastGain) = (lastGain, gain);
        var total = Floats.Zero;
        for (var row = 0; row < Taps; row++)
        {
            var entries = covariance.AsSpan(row * (row + 1) / 2, row + 1);
            var learnt = lastGain[row] * -lastWeight;
            var turned = response[row] * new Floats(Turning);
            var own = Heard[row];
            var coming = default(Complexes);
            var heard = default(Complexes);
            for (var column = 0; column < row; column++)
            {
                var entry = entries[column].AddConjugate(turned, response[column]).AddConjugate(learnt, lastGain[column]);
                entries[column] = entry;
                coming = coming.AddConjugate(entry, played[column]);
                heard = heard.AddConjugate(entry, played[column + lag - 1]);
                gain[column] = gain[column].AddConjugate(own.Conjugate, entry);
            }
            var variance = entries[row].Re + Turning * response[row].Power - lastWeight * lastGain[row].Power;
            variance = Vector.Abs(variance) + lastChange * Prior[row];
            entries[row] = new Complexes(variance, default);
            gain[row] = heard + own.Conjugate * variance;
            total += 2 * (coming * played[row]).Re + variance * played[row].Power;
        }
        return total;
    }

    Floats Missed()
    {
        var missed = Floats.Zero;
        for (var tap = 0; tap < Taps; tap++)
            missed += (gain[tap] * Heard[tap]).Re;
        return Vector.Abs(missed);
    }
}
