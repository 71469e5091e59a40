using System.Numerics;
using System.Runtime.InteropServices;
using FftFlat;
using Floats = System.Numerics.Vector<float>;

namespace Vesk.Hearing;

/// <summary>
/// Learns how the speaker's sound reaches the microphone: a partitioned Kalman filter in the frequency domain. What is played
/// is known ahead, so each block's echo is predicted before it arrives and removing it costs no delay.
/// </summary>
sealed class EchoCanceller
{
    public const int Block = 256;
    public const int Bins = Block + 1;

    const int Partitions = 32;
    const int PaddedBins = Block + 16;
    const int BlocksBeforeLearning = 12;
    const int TrimmedEvery = 4;
    const float Drift = 0.002f;
    const float Doubt = 0.003f;
    const float PriorDecay = 0.18f;
    const float AudiblePower = 1e-7f;

    static readonly float[] Prior =
        [.. Enumerable.Range(0, Partitions).Select(partition => (1 - MathF.Exp(-PriorDecay)) * MathF.Exp(-PriorDecay * partition))];

    readonly RealFourierTransform fft = new(2 * Block);
    readonly double[] buffer = new double[2 * Block + 2];
    readonly Row[] played = [.. Enumerable.Range(0, Partitions).Select(_ => new Row())];
    readonly Row[] path = [.. Enumerable.Range(0, Partitions).Select(_ => new Row())];
    readonly float[][] variance = [.. Enumerable.Range(0, Partitions).Select(_ => new float[PaddedBins])];
    readonly Row scratch = new();
    readonly float[] expectedError = new float[PaddedBins];
    readonly float[] nearPower = new float[PaddedBins];
    readonly float[] gain = new float[PaddedBins];
    int newest;
    int audibleBlocks;
    int silentBlocks = Partitions;
    float playedEnergy;
    float errorEnergy;

    /// <summary>Whether anything was played lately that could still be in the room.</summary>
    public bool IsActive => silentBlocks < Partitions;

    /// <summary>For each bin, the share of the played power that may have escaped the prediction.</summary>
    public float[] Uncertainty { get; } = new float[PaddedBins];

    /// <summary>Forgets the room.</summary>
    public void Reset()
    {
        foreach (var row in path)
            row.Clear();
        (audibleBlocks, playedEnergy, errorEnergy) = (0, 0, 0);
    }

    /// <param name="reference">What was played during the last block and will be during the coming one.</param>
    public void Predict(ReadOnlySpan<float> reference, Span<float> echo)
    {
        var energy = Dsp.Dot(reference[Block..], reference[Block..]);
        silentBlocks = energy > AudiblePower * Block ? 0 : Math.Min(Partitions, silentBlocks + 1);
        echo.Clear();
        if (!IsActive)
            return;

        playedEnergy += energy;
        newest = (newest + Partitions - 1) % Partitions;
        for (var i = 0; i < 2 * Block; i++)
            buffer[i] = reference[i];
        played[newest].Set(fft.Forward(buffer));
        Filter();
        var samples = Inverse(scratch);
        for (var i = 0; i < Block; i++)
            echo[i] = (float)samples[Block + i];
    }

    /// <param name="error">The microphone's block less the prediction.</param>
    public void Learn(ReadOnlySpan<float> error)
    {
        if (!IsActive)
            return;
        errorEnergy += Dsp.Dot(error, error);

        // The echo cannot be louder than all that the microphone hears; that is only known once it has had time to arrive.
        var loudest = Math.Min(4, errorEnergy / (playedEnergy + 1e-9f));
        if (audibleBlocks < BlocksBeforeLearning)
        {
            audibleBlocks += silentBlocks == 0 || audibleBlocks > 0 ? 1 : 0;
            for (var partition = 0; partition < Partitions; partition++)
                Array.Fill(variance[partition], 2 * loudest * Prior[partition]);
            Array.Fill(Uncertainty, 2 * loudest);
            return;
        }

        playedEnergy *= 0.995f;
        errorEnergy *= 0.995f;
        Weigh(error);
        Array.Clear(Uncertainty);
        for (var partition = 0; partition < Partitions; partition++)
        {
            Correct(partition, Doubt * loudest * Prior[partition]);
            if ((partition + newest) % TrimmedEvery == 0)
                Trim(path[partition]);
        }
    }

    static Span<Floats> Wide(float[] values) => MemoryMarshal.Cast<float, Floats>(values.AsSpan());

    void Filter()
    {
        scratch.Clear();
        Array.Clear(expectedError);
        Span<Floats> sumRe = Wide(scratch.Re), sumIm = Wide(scratch.Im), expected = Wide(expectedError);
        for (var partition = 0; partition < Partitions; partition++)
        {
            var input = played[(newest + partition) % Partitions];
            Span<Floats> xRe = Wide(input.Re), xIm = Wide(input.Im), spread = Wide(variance[partition]);
            Span<Floats> wRe = Wide(path[partition].Re), wIm = Wide(path[partition].Im);
            for (var i = 0; i < sumRe.Length; i++)
            {
                sumRe[i] += wRe[i] * xRe[i] - wIm[i] * xIm[i];
                sumIm[i] += wRe[i] * xIm[i] + wIm[i] * xRe[i];
                expected[i] += spread[i] * (xRe[i] * xRe[i] + xIm[i] * xIm[i]);
            }
        }
    }

    /// <summary>Where the learner is loud, the error says little about the room.</summary>
    void Weigh(ReadOnlySpan<float> error)
    {
        for (var i = 0; i < Block; i++)
            (buffer[i], buffer[Block + i]) = (0, error[i]);
        scratch.Set(fft.Forward(buffer));
        for (var bin = 0; bin < Bins; bin++)
        {
            var power = scratch.Re[bin] * scratch.Re[bin] + scratch.Im[bin] * scratch.Im[bin];
            nearPower[bin] = 0.5f * (nearPower[bin] + power) + 1e-12f;
            gain[bin] = 1 / (expectedError[bin] + 2 * nearPower[bin] + 1e-7f);
        }
    }

    void Correct(int partition, float leastDrift)
    {
        var input = played[(newest + partition) % Partitions];
        Span<Floats> xRe = Wide(input.Re), xIm = Wide(input.Im), eRe = Wide(scratch.Re), eIm = Wide(scratch.Im);
        Span<Floats> wRe = Wide(path[partition].Re), wIm = Wide(path[partition].Im);
        Span<Floats> spread = Wide(variance[partition]), gains = Wide(gain), total = Wide(Uncertainty);
        for (var i = 0; i < xRe.Length; i++)
        {
            var step = spread[i] * gains[i];
            wRe[i] += 1.5f * step * (xRe[i] * eRe[i] + xIm[i] * eIm[i]);
            wIm[i] += 1.5f * step * (xRe[i] * eIm[i] - xIm[i] * eRe[i]);
            var learnt = 0.5f * step * (xRe[i] * xRe[i] + xIm[i] * xIm[i]);
            var drift = wRe[i] * wRe[i] + wIm[i] * wIm[i] + new Floats(leastDrift + 1e-12f);
            spread[i] = (1 - Drift) * (Floats.One - learnt) * spread[i] + Drift * drift;
            total[i] += spread[i];
        }
    }

    /// <summary>Cuts off what the corrections have put beyond a partition's own length.</summary>
    void Trim(Row row)
    {
        Inverse(row)[Block..].Clear();
        row.Set(fft.Forward(buffer));
    }

    Span<double> Inverse(Row row)
    {
        var spectrum = MemoryMarshal.Cast<double, Complex>(buffer.AsSpan());
        for (var bin = 0; bin < Bins; bin++)
            spectrum[bin] = new Complex(row.Re[bin], row.Im[bin]);
        return fft.Inverse(spectrum);
    }

    sealed class Row
    {
        public float[] Re { get; } = new float[PaddedBins];

        public float[] Im { get; } = new float[PaddedBins];

        public void Clear()
        {
            Array.Clear(Re);
            Array.Clear(Im);
        }

        public void Set(ReadOnlySpan<Complex> spectrum)
        {
            for (var bin = 0; bin < Bins; bin++)
                (Re[bin], Im[bin]) = ((float)spectrum[bin].Real, (float)spectrum[bin].Imaginary);
        }
    }
}
