using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Vesk.Hear;

/// <summary>The one product that training spends its time in.</summary>
static class Matrix
{
    public const int RowMultiple = 4;
    public const int ColumnMultiple = 32;

    /// <summary>result = a × b, where a's element (row, k) lies at row × rowStep + k × innerStep.</summary>
    public static void Multiply(
        float[] a, int rowStep, int innerStep, float[] b, float[] result, int rows, int inner, int columns)
    {
        for (var column = 0; column < columns; column += ColumnMultiple)
            for (var row = 0; row < rows; row += RowMultiple)
            {
                Vector512<float> left0 = default, left1 = default, left2 = default, left3 = default;
                Vector512<float> right0 = default, right1 = default, right2 = default, right3 = default;
                for (int k = 0, at = row * rowStep; k < inner; k++, at += innerStep)
                {
                    var left = Vector512.LoadUnsafe(ref b[k * columns + column]);
                    var right = Vector512.LoadUnsafe(ref b[k * columns + column], 16);
                    Add(a[at], left, right, ref left0, ref right0);
                    Add(a[at + rowStep], left, right, ref left1, ref right1);
                    Add(a[at + 2 * rowStep], left, right, ref left2, ref right2);
                    Add(a[at + 3 * rowStep], left, right, ref left3, ref right3);
                }
                Store(result, row * columns + column, left0, right0);
                Store(result, (row + 1) * columns + column, left1, right1);
                Store(result, (row + 2) * columns + column, left2, right2);
                Store(result, (row + 3) * columns + column, left3, right3);
            }
    }

    public static float[] Transpose(float[] matrix, int rows, int columns, int stride)
    {
        var turned = new float[rows * columns];
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
                turned[column * rows + row] = matrix[row * stride + column];
        return turned;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void Add(
        float factor, Vector512<float> left, Vector512<float> right, ref Vector512<float> leftSum, ref Vector512<float> rightSum)
    {
        leftSum = Vector512.MultiplyAddEstimate(Vector512.Create(factor), left, leftSum);
        rightSum = Vector512.MultiplyAddEstimate(Vector512.Create(factor), right, rightSum);
    }

    static void Store(float[] result, int at, Vector512<float> left, Vector512<float> right)
    {
        left.CopyTo(result, at);
        right.CopyTo(result, at + 16);
    }
}
