using System.Numerics;

namespace Vesk.Scene;

/// <summary>
/// Spreads its object over the screen and says how many units the screen has. The scaler that was last set holds.
/// </summary>
public class CanvasScaler : Component
{
    public Vector2 ReferenceResolution { get; set => Change(ref field, value); } = new(1920, 1080);

    /// <summary>0 keeps the reference's width, 1 its height; the canvas grows or shrinks the other way.</summary>
    public float Match { get; set => Change(ref field, Math.Clamp(value, 0, 1)); }

    protected override void OnEnable()
    {
        Node.Stretch();
        Stage.Screen.SetScaling(ReferenceResolution, Match);
    }

    void Change<T>(ref T setting, T value)
    {
        setting = value;
        if (IsRunning)
            Stage.Screen.SetScaling(ReferenceResolution, Match);
    }
}
