/*
 * Multiplies and transposes matrices that lie row by row in flat arrays. Multiply goes through the
 * columns in strips of 32 and, for each, hands eight rows at a time to MultiplyRows, which keeps
 * their sums in Strip values. Rows and columns must therefore come in multiples of RowMultiple and
 * ColumnMultiple; nothing is padded here. The result is overwritten, not added to.
 */
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Vesk.Hear;

/// <summary>The one product that training spends its time in.</summary>
static class Matrix
{
    public const int RowMultiple = 8;
    public const int ColumnMultiple = 32;

    /// <summary>result = a × b, where a's element (row, k) lies at row × rowStep + k × innerStep.</summary>
    [SkipLocalsInit]
    public static void Multiply(
        float[] a, int rowStep, int innerStep, float[] b, float[] result, int rows, int inner, int columns)
    {
        // MultiplyRows reads a without bounds checks. This test fits the steps (inner, 1) and (1,
        // rows), whose last index is rows × inner − 1; the second pair reads a as if it were
        // transposed.
        ArgumentOutOfRangeException.ThrowIfLessThan(a.Length, rows * inner);

        // Side by side, the columns in work stay in the cache.
        Span<Strip> strips = stackalloc Strip[inner];
        for (var column = 0; column < columns; column += ColumnMultiple)
        {
            // The stack space is not cleared beforehand, so each strip, 128 bytes long, has to be
            // loaded before a row is summed.
            for (var k = 0; k < inner; k++)
                strips[k] = new Strip(b.AsSpan(k * columns + column));
            for (var row = 0; row < rows; row += RowMultiple)
                MultiplyRows(ref a[row * rowStep], rowStep, innerStep, strips, result.AsSpan(row * columns + column), columns);
        }
    }

    public static void Transpose(float[] matrix, int rows, int columns, float[] turned)
    {
        // Element (1, 2) of an 8 × 32 matrix moves from 34 to 2 × 8 + 1 = 17. Rows must be a
        // multiple of eight; what lies behind them, like a layer's biases, is left alone.
        for (var first = 0; first < rows; first += RowMultiple)
        {
            for (var column = 0; column < columns; column++)
            {
                for (var row = first; row < first + RowMultiple; row++)
                    turned[column * rows + row] = matrix[row * columns + column];
            }
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void MultiplyRows(ref float a, nint step, nint innerStep, ReadOnlySpan<Strip> strips, Span<float> result, int columns)
    {
        Strip sum0 = default, sum1 = default, sum2 = default, sum3 = default;
        Strip sum4 = default, sum5 = default, sum6 = default, sum7 = default;
        nint at = 0;
        foreach (var strip in strips)
        {
            // The element for the first of the eight rows, and below it the one for the fifth; at
            // moves both to the next inner index.
            ref var upper = ref Unsafe.Add(ref a, at);
            ref var lower = ref Unsafe.Add(ref upper, 4 * step);
            sum0.Add(upper, strip);
            sum1.Add(Unsafe.Add(ref upper, step), strip);
            sum2.Add(Unsafe.Add(ref upper, 2 * step), strip);
            sum3.Add(Unsafe.Add(ref upper, 3 * step), strip);
            sum4.Add(lower, strip);
            sum5.Add(Unsafe.Add(ref lower, step), strip);
            sum6.Add(Unsafe.Add(ref lower, 2 * step), strip);
            sum7.Add(Unsafe.Add(ref lower, 3 * step), strip);
            at += innerStep;
        }
        sum0.CopyTo(result);
        sum1.CopyTo(result[columns..]);
        sum2.CopyTo(result[(2 * columns)..]);
        sum3.CopyTo(result[(3 * columns)..]);
        sum4.CopyTo(result[(4 * columns)..]);
        sum5.CopyTo(result[(5 * columns)..]);
        sum6.CopyTo(result[(6 * columns)..]);
        sum7.CopyTo(result[(7 * columns)..]);
    }

    /// <summary><see cref="ColumnMultiple"/> neighbours in a row; in this form they stay in registers.</summary>
    struct Strip(ReadOnlySpan<float> row)
    {
        Vector512<float> left = Vector512.Create(row);
        Vector512<float> right = Vector512.Create(row[16..]);

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public void Add(float factor, in Strip other)
        {
            var factors = Vector512.Create(factor);
            // Whether the product is rounded before the sum depends on the processor, so the last
            // digits can differ between machines.
            left = Vector512.MultiplyAddEstimate(factors, other.left, left);
            right = Vector512.MultiplyAddEstimate(factors, other.right, right);
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public readonly void CopyTo(Span<float> row)
        {
            left.CopyTo(row);
            right.CopyTo(row[16..]);
        }
    }
}
