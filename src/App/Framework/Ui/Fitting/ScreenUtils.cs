namespace Vesk.App.Framework;

/// <summary>Tells the shapes of screens apart.</summary>
public static class ScreenUtils
{
    public const int Normal = 0;
    public const int Tablet = 1;
    public const int Long = 2;

    /// <summary>From this ratio on a screen is a long one.</summary>
    public const float LongRatio = 2.16f;

    public static float GetScreenRatio() => Screen.Current.Ratio;

    public static int GetScreenType() => GetScreenRatio() switch
    {
        >= LongRatio => Long,
        <= AppConst.PadAspect => Tablet,
        _ => Normal,
    };
}
