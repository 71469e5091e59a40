/*
 * Plays a track slower at its own pitch by adding up overlapping windowed spectra. Start must come
 * first: it sets track, song frame and speed and fills the overlap. Next then hands out one output
 * frame a call, and has Advance make more when a Hop is used up. Advance asks SourceFrame where to
 * read, and FindTurns how to fit the phases to what was played last.
 */
using System.Numerics;

namespace Vesk.Hearing;

/// <summary>
/// Slows a track down at its pitch: a phase vocoder that passes each attack at full speed, centred on its moment,
/// and makes up for that between the attacks.
/// </summary>
sealed class Stretcher
{
    /// <summary>
    /// Size / 2 source frames on either side of an attack pass at full speed, so this distance
    /// leaves at least Hop / 2 between two attacks to make up the time.
    /// </summary>
    public const int LeastAttackDistance = Size + Hop / 2;

    const int Size = 4096;
    const int Hop = Size / 4;
    const int Bins = Size / 2;
    /// <summary>
    /// The Hann window is applied before and after the transform. Its square averages 3/8 and four
    /// windows overlap, so they add up to 4 * 3/8 = 1.5.
    /// </summary>
    const float OverlapGain = 1.5f;
    const float NewSoundRatio = 1.5f;

    readonly float[] window = Dsp.Hann(Size);
    readonly float[] buffer = new float[Size];
    readonly float[][] output = [new float[Size], new float[Size]];
    readonly Fft[] spectra = [new(Size), new(Size)];

    // These are of both channels added up.
    readonly Fft earlier = new(Size);
    readonly float[] lastRe = new float[Bins], lastIm = new float[Bins], power = new float[Bins];

    readonly float[] turnRe = new float[Bins], turnIm = new float[Bins];
    Track track = Track.Silent(0);
    double speed;
    double nextCentre;
    int used;

    public void Start(Track source, double frame, double newSpeed)
    {
        track = source;
        speed = newSpeed;
        Array.Clear(lastRe);
        Array.Clear(lastIm);
        // The first of the four windows ends up centred one Hop before the output's start, so that
        // Next begins at the given frame.
        nextCentre = frame - Hop * speed;
        foreach (var channel in output)
            Array.Clear(channel);
        for (var i = 0; i < Size / Hop; i++)
            Advance();
    }

    public (float Left, float Right) Next()
    {
        if (used == Hop)
            Advance();
        return (output[0][used], output[1][used++]);
    }

    void Advance()
    {
        var start = (int)Math.Round(SourceFrame(nextCentre, out var nearAttack)) - Size / 2;
        nextCentre += Hop * speed;
        used = 0;
        Analyse(spectra[0], start, track.Left);
        Analyse(spectra[1], start, track.Right);
        // Output windows lie one Hop apart, so the phase gained over one Hop of source is what the
        // output must gain, at any speed.
        Analyse(earlier, start - Hop, track.Left, track.Right);
        FindTurns(nearAttack);
        // FindTurns still needed the last output; from here Turn adds up both channels anew.
        Array.Clear(lastRe);
        Array.Clear(lastIm);
        for (var channel = 0; channel < 2; channel++)
        {
            Turn(spectra[channel]);
            Overlap(spectra[channel], output[channel]);
        }
    }

    /// <summary>Where the track is read when the song clock shows the given frame.</summary>
    double SourceFrame(double frame, out bool nearAttack)
    {
        var attacks = track.Attacks;
        var next = attacks.AsSpan().BinarySearch((int)frame);
        next = next < 0 ? ~next : next + 1;
        var before = next > 0 ? attacks[next - 1] : -(double)LeastAttackDistance;
        var after = next < attacks.Length ? attacks[next] : Math.Max(frame, track.Left.Length) + LeastAttackDistance;
        var nearest = frame - before < after - frame ? before : after;
        // At speed 0.5 this is 1024 song frames: with an attack at 10000, frame 11024 reads 12048
        // by either formula below, so the reading place does not jump.
        var spared = Size / 2 * speed;
        nearAttack = Math.Abs(frame - nearest) <= spared;
        return nearAttack
            ? nearest + (frame - nearest) / speed
            : double.Lerp(before + Size / 2, after - Size / 2, (frame - before - spared) / (after - before - 2 * spared));
    }

    void Analyse(Fft spectrum, int start, params ReadOnlySpan<float[]> channels)
    {
        Array.Clear(buffer);
        var first = Math.Max(0, start);
        var end = Math.Min(track.Left.Length, start + Size);
        if (first < end)
        {
            foreach (var channel in channels)
                Dsp.Add(channel.AsSpan(first..end), buffer.AsSpan(first - start));
        }
        Dsp.Product(window, buffer, buffer);
        spectrum.Forward(buffer);
    }

    /// <summary>Finds the turn by which each peak, with its skirts, continues what was played last.</summary>
    void FindTurns(bool nearAttack)
    {
        var (left, right) = (spectra[0], spectra[1]);
        for (var bin = 0; bin < Bins; bin += Vector<float>.Count)
        {
            var re = new Vector<float>(left.Re, bin) + new Vector<float>(right.Re, bin);
            var im = new Vector<float>(left.Im, bin) + new Vector<float>(right.Im, bin);
            (re * re + im * im).CopyTo(power, bin);
        }
        for (var bin = 0; bin < Bins;)
        {
            var peak = bin;
            while (peak + 1 < Bins && power[peak + 1] >= power[peak])
                peak++;
            var end = peak + 1;
            while (end < Bins && power[end] < power[end - 1])
                end++;

            var before = new Complex(earlier.Re[peak], earlier.Im[peak]);
            // Its angle is the last output's phase less that of the earlier input. Both channels
            // and all bins of a peak share it, which keeps their phases relative to each other.
            var turn = new Complex(lastRe[peak], lastIm[peak]) * Complex.Conjugate(before);
            var isNew = nearAttack && power[peak] > NewSoundRatio * NewSoundRatio * Dsp.Power(before);
            var size = Math.Sqrt(Dsp.Power(turn));
            // A new sound keeps the phases of its attack. So does the first window after Start,
            // where nothing was played yet and the division would be by zero.
            turn = isNew || size < 1e-20 ? Complex.One : turn * (1 / size);
            for (; bin < end; bin++)
                (turnRe[bin], turnIm[bin]) = ((float)turn.Real, (float)turn.Imaginary);
        }
    }

    void Turn(Fft spectrum)
    {
        Dsp.Turn(spectrum.Re, spectrum.Im, turnRe, turnIm);
        Dsp.Add(spectrum.Re, lastRe);
        Dsp.Add(spectrum.Im, lastIm);
    }

    void Overlap(Fft spectrum, float[] sum)
    {
        // Only the first Hop is complete; the rest waits for later windows.
        Array.Copy(sum, Hop, sum, 0, Size - Hop);
        Array.Clear(sum, Size - Hop, Hop);
        spectrum.Inverse(buffer);
        Dsp.Product(window, buffer, buffer);
        Dsp.Add(buffer, sum, 1 / OverlapGain);
    }
}
