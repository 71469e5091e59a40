namespace Vesk.Hearing;

/// <summary>
/// Predicts how the speaker's sound arrives in the microphone, band by band. What is played is known ahead, so each block's
/// echo is ready before it arrives and removing it costs no delay.
/// </summary>
sealed class EchoCanceller
{
    public const int Block = 256;
    public const int Window = 4 * Block;
    public const int Bins = Window / 2;

    const int BlocksBeforeLearning = 14;
    const int Lag = Window / Block;
    const float AudiblePower = 1e-8f;
    const float SpillPerFrame = 0.8f;
    const float SpillPerBin = 0.7f;
    const float SpillEverywhere = 3e-4f;
    const float MostGain = 4;
    const float EnergyMemory = 0.995f;

    // Undoes the scale of WindowedFft, and the sum of four overlapping Hann windows squared.
    const float SynthesisGain = Window / 4 / 1.5f;

    readonly WindowedFft analysis = new(Window, Window);
    readonly Fft synthesis = new(Window);
    readonly float[] window = Dsp.Hann(Window);
    readonly float[] piece = new float[Window];
    readonly float[] overlap = new float[Window];
    readonly EchoBands[] bands = [.. Enumerable.Range(0, Bins / EchoBands.Width).Select(_ => new EchoBands(Lag))];
    readonly float[] playedNearby = new float[Bins];
    int audibleBlocks;
    int silentBlocks = int.MaxValue / 2;
    float playedEnergy;
    float heardEnergy;

    /// <summary>Whether anything was played lately that could still be in the room.</summary>
    public bool IsActive => silentBlocks < EchoBands.Taps + 2 * Lag;

    /// <summary>For each bin of the last window, the power of the echo that the prediction may have missed.</summary>
    public float[] Missed { get; } = new float[Bins];

    /// <summary>Forgets the room.</summary>
    public void Reset()
    {
        audibleBlocks = 0;
        playedEnergy = 0;
        heardEnergy = 0;
    }

    /// <param name="reference">What will be played during the coming <see cref="Window"/>.</param>
    /// <param name="echo">Gets the echo of the coming <see cref="Block"/>.</param>
    public void Predict(ReadOnlySpan<float> reference, Span<float> echo)
    {
        var newest = reference[^Block..];
        silentBlocks = Dsp.Dot(newest, newest) > AudiblePower * Block ? 0 : silentBlocks + (IsActive ? 1 : 0);
        if (IsActive)
        {
            playedEnergy += Dsp.Dot(reference[..Block], reference[..Block]);
            var played = analysis.PartsOf(reference);
            Spread(played.Re, played.Im);
            for (var i = 0; i < bands.Length; i++)
            {
                var predicted = bands[i].Predict(Complexes.At(played, i * EchoBands.Width));
                (Dsp.Lanes(synthesis.Re)[i], Dsp.Lanes(synthesis.Im)[i]) = (predicted.Re, predicted.Im);
            }
            synthesis.Inverse(piece);
            Dsp.Product(window, piece, piece);
            Dsp.Add(piece, overlap, SynthesisGain);
        }
        overlap.AsSpan(0, Block).CopyTo(echo);
        overlap.AsSpan(Block).CopyTo(overlap);
        overlap.AsSpan(Window - Block).Clear();
    }

    /// <param name="microphone">The last <see cref="Window"/>, which ends with the block that was predicted last.</param>
    public void Learn(ReadOnlySpan<float> microphone)
    {
        if (!IsActive)
            return;
        var newest = microphone[^Block..];
        heardEnergy = EnergyMemory * heardEnergy + Dsp.Dot(newest, newest);
        playedEnergy *= EnergyMemory;

        // The echo cannot be louder than all that the microphone hears; that is only known once it has had time to arrive.
        var loudest = Math.Min(MostGain, heardEnergy / (playedEnergy + 1e-9f));
        var isLearning = audibleBlocks == BlocksBeforeLearning;
        audibleBlocks += !isLearning && playedEnergy > AudiblePower * Block ? 1 : 0;
        var heard = analysis.PartsOf(microphone);
        var missed = Dsp.Lanes(Missed);
        var nearby = Dsp.Lanes(playedNearby);
        for (var i = 0; i < bands.Length; i++)
        {
            missed[i] = isLearning
                ? bands[i].Learn(Complexes.At(heard, i * EchoBands.Width), loudest, nearby[i])
                : bands[i].Restart(loudest);
        }
    }

    void Spread(float[] re, float[] im)
    {
        var everywhere = 1e-20f + SpillEverywhere * (Dsp.Dot(re, re) + Dsp.Dot(im, im));
        for (var bin = 0; bin < Bins; bin++)
        {
            var power = re[bin] * re[bin] + im[bin] * im[bin];
            playedNearby[bin] = float.MaxNative(power + everywhere, SpillPerFrame * playedNearby[bin]);
        }
        for (var bin = 1; bin < Bins; bin++)
            playedNearby[bin] = float.MaxNative(playedNearby[bin], SpillPerBin * playedNearby[bin - 1]);
        for (var bin = Bins - 2; bin >= 0; bin--)
            playedNearby[bin] = float.MaxNative(playedNearby[bin], SpillPerBin * playedNearby[bin + 1]);
    }
}
