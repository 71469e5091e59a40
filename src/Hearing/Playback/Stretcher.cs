using System.Numerics;
using FftFlat;

namespace Vesk.Hearing;

/// <summary>
/// Slows a track down at its pitch: a phase vocoder that passes each attack at full speed, centred on its moment,
/// and makes up for that between the attacks.
/// </summary>
sealed class Stretcher
{
    public const int LeastAttackDistance = Size + Hop / 2;

    const int Size = 4096;
    const int Hop = Size / 4;
    const int Bins = Size / 2 + 1;
    const float OverlapGain = 1.5f;
    const double NewSoundRatio = 1.5;

    readonly RealFourierTransform fft = new(Size);
    readonly float[] window = Dsp.Hann(Size);
    readonly double[] buffer = new double[Size + 2];
    readonly Complex[][] spectra = [new Complex[Bins], new Complex[Bins]];
    readonly float[][] output = [new float[Size], new float[Size]];
    readonly Complex[] earlier = new Complex[Bins];
    readonly Complex[] lastPlayed = new Complex[Bins];
    readonly double[] power = new double[Bins];
    Track track = Track.Silent(0);
    double speed;
    double nextCentre;
    int used;

    public void Start(Track source, double frame, double newSpeed)
    {
        (track, speed) = (source, newSpeed);
        Array.Clear(lastPlayed);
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
        Analyse(track.Left, track.Left, start, spectra[0]);
        Analyse(track.Right, track.Right, start, spectra[1]);
        Analyse(track.Left, track.Right, start - Hop, earlier);
        TurnPhases(nearAttack);
        for (var channel = 0; channel < 2; channel++)
        {
            var sum = output[channel];
            Array.Copy(sum, Hop, sum, 0, Size - Hop);
            Array.Clear(sum, Size - Hop, Hop);
            var samples = fft.Inverse(spectra[channel]);
            for (var i = 0; i < Size; i++)
                sum[i] += (float)samples[i] * window[i] / OverlapGain;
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
        var spared = Size / 2 * speed;
        nearAttack = Math.Abs(frame - nearest) <= spared;
        return nearAttack
            ? nearest + (frame - nearest) / speed
            : double.Lerp(before + Size / 2, after - Size / 2, (frame - before - spared) / (after - before - 2 * spared));
    }

    void Analyse(float[] one, float[] other, int start, Complex[] spectrum)
    {
        for (var i = 0; i < Size; i++)
            buffer[i] = (uint)(start + i) < one.Length ? (one[start + i] + other[start + i]) * 0.5f * window[i] : 0;
        fft.Forward(buffer).CopyTo(spectrum);
    }

    /// <summary>Turns each peak with its skirts so that it continues what was played last; both channels alike.</summary>
    void TurnPhases(bool nearAttack)
    {
        for (var bin = 0; bin < Bins; bin++)
            power[bin] = Dsp.Power((spectra[0][bin] + spectra[1][bin]) / 2);
        for (var bin = 0; bin < Bins;)
        {
            var peak = bin;
            while (peak + 1 < Bins && power[peak + 1] >= power[peak])
                peak++;
            var end = peak + 1;
            while (end < Bins && power[end] < power[end - 1])
                end++;

            var turn = lastPlayed[peak] * Complex.Conjugate(earlier[peak]);
            var isNew = nearAttack && power[peak] > NewSoundRatio * NewSoundRatio * Dsp.Power(earlier[peak]);
            var size = Math.Sqrt(Dsp.Power(turn));
            turn = isNew || size < 1e-20 ? Complex.One : turn / size;
            for (; bin < end; bin++)
            {
                spectra[0][bin] *= turn;
                spectra[1][bin] *= turn;
                lastPlayed[bin] = (spectra[0][bin] + spectra[1][bin]) / 2;
            }
        }
    }
}
