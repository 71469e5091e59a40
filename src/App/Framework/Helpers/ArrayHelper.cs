namespace Vesk.App.Framework;

/// <summary>Searching and sorting arrays by a caller's test.</summary>
public static class ArrayHelper
{
    public delegate bool SelectHandler<in T>(T element);

    /// <summary>Whether the first element may stay before the second.</summary>
    public delegate bool SortHandler<in T>(T first, T second);

    public static T? SelectOne<T>(T[] array, SelectHandler<T> handler) => Array.Find(array, element => handler(element));

    public static void ClearArray<T>(T[]? array) => array.AsSpan().Clear();

    /// <summary>An exchange sort in place; equal elements may change places.</summary>
    public static void Sort<T>(T[] array, SortHandler<T> handler)
    {
        for (var i = 0; i < array.Length; i++)
        {
            for (var j = i + 1; j < array.Length; j++)
            {
                if (!handler(array[i], array[j]))
                    (array[i], array[j]) = (array[j], array[i]);
            }
        }
    }
}
