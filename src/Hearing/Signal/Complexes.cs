/*
 * Does complex arithmetic on several numbers at once, with real and imaginary parts in separate
 * vectors, so that each operator works lane by lane without shuffling. At loads one vector's worth
 * from a bin on, so both arrays must reach that far. AddConjugate accumulates products, whose last
 * bits may differ between processors because the multiply-add is an estimate.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Floats = System.Numerics.Vector<float>;

namespace Vesk.Hearing;

/// <summary>As many complex numbers as a vector has lanes.</summary>
readonly struct Complexes(Floats re, Floats im)
{
    const MethodImplOptions Inline = MethodImplOptions.AggressiveInlining;

    public readonly Floats Re = re;
    public readonly Floats Im = im;

    /// <summary>
    /// The squared magnitude in each lane, which spares a square root.
    /// </summary>
    public Floats Power => Re * Re + Im * Im;

    public Complexes Conjugate => new(Re, -Im);

    [MethodImpl(Inline)]
    public static Complexes operator +(Complexes a, Complexes b) => new(a.Re + b.Re, a.Im + b.Im);

    [MethodImpl(Inline)]
    public static Complexes operator -(Complexes a, Complexes b) => new(a.Re - b.Re, a.Im - b.Im);

    [MethodImpl(Inline)]
    public static Complexes operator *(Complexes a, Floats b) => new(a.Re * b, a.Im * b);

    /// <summary>
    /// In each lane, (1 + 2i) * (3 + 4i) gives 3 - 8 = -5 and 4 + 6 = 10.
    /// </summary>
    [MethodImpl(Inline)]
    public static Complexes operator *(Complexes a, Complexes b) => new(a.Re * b.Re - a.Im * b.Im, a.Re * b.Im + a.Im * b.Re);

    /// <summary>The numbers in a spectrum from a bin on.</summary>
    public static Complexes At((float[] Re, float[] Im) spectrum, int bin) => new(new(spectrum.Re, bin), new(spectrum.Im, bin));

    /// <summary>These numbers plus a times the conjugate of b.</summary>
    [MethodImpl(Inline)]
    public Complexes AddConjugate(Complexes a, Complexes b) => new(
        Vector.MultiplyAddEstimate(a.Re, b.Re, Vector.MultiplyAddEstimate(a.Im, b.Im, Re)),
        Vector.MultiplyAddEstimate(a.Im, b.Re, Vector.MultiplyAddEstimate(-a.Re, b.Im, Im)));
}
