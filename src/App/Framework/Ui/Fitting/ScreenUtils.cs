namespace Vesk.App.Framework;

/// <summary>Tells the shapes of screens apart.</summary>
public static class ScreenUtils
{
    public const int Normal = 0;
    public const int Tablet = 1;
    public const int Long = 2;

    public static float GetScreenRatio() => Screen.Current.Ratio;

    public static int GetScreenType() => GetScreenRatio() switch
    {
        >= 2.16f => Long,
        <= 1.7f => Tablet,
        _ => Normal,
    };
}
