using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Floats = System.Numerics.Vector<float>;

namespace Vesk.Hearing;

/// <summary>The Fourier transform of real samples, in single precision and a whole vector at a time.</summary>
/// <remarks>
/// Even and odd samples become the two parts of a complex signal of half the size. That is seen as a table with one column for
/// each lane of a vector: its columns are transformed, then its rows, so that lanes never have to be mixed.
/// No package serves the audio thread: the quickest, FftFlat, takes four times as long, and others make garbage as well.
/// </remarks>
sealed class Fft
{
    // The audio thread can't wait for the runtime to notice what is worth optimising.
    const MethodImplOptions Hot = MethodImplOptions.AggressiveOptimization;

    readonly int half;
    readonly Table spectrum, paired, spare;
    readonly Table circle, betweenPasses, unpacking;

    /// <param name="size">A power of two, at least 512.</param>
    public Fft(int size)
    {
        half = size / 2;
        spectrum = new(half);
        paired = new(half);
        spare = new(half);
        circle = Turns(i => (double)i / half);
        betweenPasses = Turns(i => (double)(i / Lanes) * (i % Lanes) / half);
        unpacking = Turns(i => (double)i / size);
    }

    /// <summary>The real parts of the spectrum. The bin at half the sample rate is left out.</summary>
    public float[] Re => spectrum.Re;

    public float[] Im => spectrum.Im;

    static int Lanes => Floats.Count;

    [MethodImpl(Hot)]
    public void Forward(ReadOnlySpan<float> samples)
    {
        var pairs = MemoryMarshal.Cast<float, Vector<ulong>>(samples);
        Span<Floats> even = Dsp.Lanes(paired.Re), odd = Dsp.Lanes(paired.Im);
        for (var i = 0; i < even.Length; i++)
        {
            even[i] = Vector.Narrow(pairs[2 * i], pairs[2 * i + 1]).As<uint, float>();
            odd[i] = Vector.Narrow(pairs[2 * i] >>> 32, pairs[2 * i + 1] >>> 32).As<uint, float>();
        }
        Transform(paired);
        Untangle(paired, spectrum, direction: 1);
    }

    /// <summary>The samples whose spectrum <see cref="Re"/> and <see cref="Im"/> hold.</summary>
    [MethodImpl(Hot)]
    public void Inverse(Span<float> samples)
    {
        Untangle(spectrum, paired, direction: -1);
        paired.Re[0] = paired.Im[0] = Re[0] / 2;

        // Read from the other end, the transform runs backwards.
        Transform(paired);
        Span<Floats> even = Mirror(paired.Re, spare.Re), odd = Mirror(paired.Im, spare.Im);
        var pairs = MemoryMarshal.Cast<float, Vector<ulong>>(samples);
        for (var i = 0; i < even.Length; i++)
        {
            Vector.Widen((even[i] * (1f / half)).As<float, uint>(), out var evenLow, out var evenHigh);
            Vector.Widen((odd[i] * (1f / half)).As<float, uint>(), out var oddLow, out var oddHigh);
            pairs[2 * i] = evenLow | oddLow << 32;
            pairs[2 * i + 1] = evenHigh | oddHigh << 32;
        }
    }

    Table Turns(Func<int, double> share)
    {
        var turns = new Table(half);
        for (var i = 0; i < half; i++)
            (turns.Im[i], turns.Re[i]) = ((float, float))Math.SinCos(-Math.Tau * share(i));
        return turns;
    }

    [MethodImpl(Hot)]
    void Transform(Table signal)
    {
        var rows = half / Lanes;
        var (from, to) = Columns(signal, spare, rows, width: 1);
        Dsp.Turn(from.Re, from.Im, betweenPasses.Re, betweenPasses.Im);
        Transpose(from.Re, to.Re);
        Transpose(from.Im, to.Im);
        var (result, _) = Columns(to, from, Lanes, width: rows / Lanes);
        if (result == signal)
            return;
        result.Re.CopyTo(signal.Re, 0);
        result.Im.CopyTo(signal.Im, 0);
    }

    /// <summary>Stockham's passes down a table that is some vectors wide.</summary>
    (Table Result, Table Free) Columns(Table from, Table to, int length, int width)
    {
        for (; length > 2; length /= 4, width *= 4, (from, to) = (to, from))
            PassOfFour(from, to, length, width);
        if (length == 1)
            return (from, to);
        PassOfTwo(Dsp.Lanes(from.Re), width);
        PassOfTwo(Dsp.Lanes(from.Im), width);
        return (from, to);
    }

    [MethodImpl(Hot)]
    void PassOfFour(Table from, Table to, int length, int width)
    {
        Span<Floats> re = Dsp.Lanes(from.Re), im = Dsp.Lanes(from.Im), toRe = Dsp.Lanes(to.Re), toIm = Dsp.Lanes(to.Im);
        var quarter = length / 4 * width;
        for (int row = 0, turn = 0; row < length / 4; row++, turn += half / length)
        {
            Floats cos1 = new(circle.Re[turn]), cos2 = new(circle.Re[2 * turn]), cos3 = new(circle.Re[3 * turn]);
            Floats sin1 = new(circle.Im[turn]), sin2 = new(circle.Im[2 * turn]), sin3 = new(circle.Im[3 * turn]);
            for (int a = row * width, at = 4 * a, end = a + width; a < end; a++, at++)
            {
                int b = a + quarter, c = b + quarter, d = c + quarter;
                Floats evenRe = re[a] + re[c], evenIm = im[a] + im[c], oddRe = re[b] + re[d], oddIm = im[b] + im[d];
                Floats restRe = re[a] - re[c], restIm = im[a] - im[c], crossRe = im[b] - im[d], crossIm = re[d] - re[b];
                Floats re1 = restRe + crossRe, re2 = evenRe - oddRe, re3 = restRe - crossRe;
                Floats im1 = restIm + crossIm, im2 = evenIm - oddIm, im3 = restIm - crossIm;
                (toRe[at], toIm[at]) = (evenRe + oddRe, evenIm + oddIm);
                (toRe[at + width], toIm[at + width]) = (re1 * cos1 - im1 * sin1, re1 * sin1 + im1 * cos1);
                (toRe[at + 2 * width], toIm[at + 2 * width]) = (re2 * cos2 - im2 * sin2, re2 * sin2 + im2 * cos2);
                (toRe[at + 3 * width], toIm[at + 3 * width]) = (re3 * cos3 - im3 * sin3, re3 * sin3 + im3 * cos3);
            }
        }
    }

    [MethodImpl(Hot)]
    static void PassOfTwo(Span<Floats> parts, int width)
    {
        for (var i = 0; i < width; i++)
            (parts[i], parts[i + width]) = (parts[i] + parts[i + width], parts[i] - parts[i + width]);
    }

    [MethodImpl(Hot)]
    static void Transpose(float[] from, float[] to)
    {
        var rows = from.Length / Lanes;
        for (var lane = 0; lane < Lanes; lane += 2)
        {
            var pairs = MemoryMarshal.Cast<float, Vector2>(from.AsSpan(lane));
            Span<float> one = to.AsSpan(lane * rows, rows), other = to.AsSpan((lane + 1) * rows, rows);
            for (var row = 0; row < one.Length; row++)
            {
                one[row] = pairs[row * (Lanes / 2)].X;
                other[row] = pairs[row * (Lanes / 2)].Y;
            }
        }
    }

    /// <summary>Goes between the spectrum of the real samples and that of their pairs; each bin meets its mirror image.</summary>
    [MethodImpl(Hot)]
    void Untangle(Table from, Table to, float direction)
    {
        Span<Floats> re = Dsp.Lanes(from.Re), im = Dsp.Lanes(from.Im);
        Span<Floats> toRe = Mirror(from.Re, to.Re), toIm = Mirror(from.Im, to.Im);
        Span<Floats> cos = Dsp.Lanes(unpacking.Re), sin = Dsp.Lanes(unpacking.Im);
        for (var i = 0; i < re.Length; i++)
        {
            Floats restRe = re[i] - toRe[i], restIm = im[i] + toIm[i], across = cos[i] * direction;
            toRe[i] = (re[i] + toRe[i] + restRe * sin[i] + restIm * across) * 0.5f;
            toIm[i] = (im[i] - toIm[i] + restIm * sin[i] - restRe * across) * 0.5f;
        }
    }

    static Span<Floats> Mirror(float[] from, float[] to)
    {
        from.CopyTo(to, 0);
        to.AsSpan(1).Reverse();
        return Dsp.Lanes(to);
    }

    sealed class Table(int length)
    {
        public float[] Re { get; } = new float[length];

        public float[] Im { get; } = new float[length];
    }
}
