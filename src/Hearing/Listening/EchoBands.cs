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
    readonly Complexes[] gain = new Complexes[Taps];

    // The lower triangle, row by row.
    readonly Complexes[] covariance = new Complexes[Taps * (Taps + 1) / 2];

    // For the frames predicted and not yet heard, the power that the prediction may have missed.
    readonly Floats[] unsure = new Floats[lag];
    Floats nearPower;
    Floats strength;

    public static int Width => Floats.Count;

    ReadOnlySpan<Complexes> Heard => played.AsSpan(lag - 1);

    public void Predict(ReadOnlySpan<Complex> reference, Span<Complex> echo)
    {
        played.AsSpan(..^1).CopyTo(played.AsSpan(1));
        played[0] = Complexes.From(reference);
        unsure.AsSpan(..^1).CopyTo(unsure.AsSpan(1));
        unsure[0] = Uncertainty(played);
        var sum = Filter(played);
        for (var i = 0; i < Width; i++)
            echo[i] = new Complex(sum.Re[i], sum.Im[i]);
    }

    /// <summary>Knows nothing but the most power that the room can pass on. Returns the power that may be missed.</summary>
    public Floats Restart(float loudest)
    {
        strength = Floats.Zero;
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
    public Floats Learn(ReadOnlySpan<Complex> microphone, float loudest, Floats nearby)
    {
        var error = Complexes.From(microphone) - Filter(Heard);
        var missed = FindGain();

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
        Narrow(weight, Moving * strength + new Floats(Doubt * loudest + 1e-14f));
        return Vector.Max(missed, unsure[^1]);
    }

    Complexes Filter(ReadOnlySpan<Complexes> frames)
    {
        var sum = default(Complexes);
        for (var tap = 0; tap < Taps; tap++)
            sum += response[tap] * frames[tap];
        return sum;
    }

    Floats Uncertainty(ReadOnlySpan<Complexes> frames)
    {
        var total = Floats.Zero;
        for (var row = 0; row < Taps; row++)
        {
            var entries = covariance.AsSpan(row * (row + 1) / 2, row + 1);
            var sum = default(Complexes);
            for (var column = 0; column < row; column++)
                sum += entries[column].TimesConjugate(frames[column]);
            total += 2 * (sum * frames[row]).Re + entries[row].Re * frames[row].Power;
        }
        return total;
    }

    Floats FindGain()
    {
        var frames = Heard;
        for (var row = 0; row < Taps; row++)
        {
            var entries = covariance.AsSpan(row * (row + 1) / 2, row + 1);
            var own = frames[row];
            var sum = entries[row].TimesConjugate(own);
            for (var column = 0; column < row; column++)
            {
                sum += entries[column].TimesConjugate(frames[column]);
                gain[column] += (entries[column] * own).Conjugate;
            }
            gain[row] = sum;
        }
        var missed = Floats.Zero;
        for (var tap = 0; tap < Taps; tap++)
            missed += (gain[tap] * frames[tap]).Re;
        return Vector.Abs(missed);
    }

    void Narrow(Floats weight, Floats change)
    {
        for (var row = 0; row < Taps; row++)
        {
            var entries = covariance.AsSpan(row * (row + 1) / 2, row + 1);
            var (learnt, turned) = (gain[row] * weight, response[row] * new Floats(Turning));
            for (var column = 0; column < entries.Length; column++)
                entries[column] += turned.TimesConjugate(response[column]) - learnt.TimesConjugate(gain[column]);
            entries[row] = new Complexes(Vector.Abs(entries[row].Re) + change * Prior[row], default);
        }
    }

    /// <summary>One complex number for each of the bins.</summary>
    readonly record struct Complexes(Floats Re, Floats Im)
    {
        const MethodImplOptions Inline = MethodImplOptions.AggressiveInlining;

        public Floats Power => Re * Re + Im * Im;

        public Complexes Conjugate => new(Re, -Im);

        [MethodImpl(Inline)]
        public static Complexes operator +(Complexes a, Complexes b) => new(a.Re + b.Re, a.Im + b.Im);

        [MethodImpl(Inline)]
        public static Complexes operator -(Complexes a, Complexes b) => new(a.Re - b.Re, a.Im - b.Im);

        [MethodImpl(Inline)]
        public static Complexes operator *(Complexes a, Floats b) => new(a.Re * b, a.Im * b);

        [MethodImpl(Inline)]
        public static Complexes operator *(Complexes a, Complexes b) =>
            new(Vector.MultiplyAddEstimate(a.Re, b.Re, -a.Im * b.Im), Vector.MultiplyAddEstimate(a.Re, b.Im, a.Im * b.Re));

        [MethodImpl(Inline)]
        public Complexes TimesConjugate(Complexes b) =>
            new(Vector.MultiplyAddEstimate(Re, b.Re, Im * b.Im), Vector.MultiplyAddEstimate(Im, b.Re, -Re * b.Im));

        public static Complexes From(ReadOnlySpan<Complex> values)
        {
            Span<float> parts = stackalloc float[2 * Width];
            for (var i = 0; i < Width; i++)
                (parts[i], parts[Width + i]) = ((float)values[i].Real, (float)values[i].Imaginary);
            return new Complexes(new Floats(parts), new Floats(parts[Width..]));
        }
    }
}
