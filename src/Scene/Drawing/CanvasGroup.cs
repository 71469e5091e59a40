namespace Vesk.Scene;

/// <summary>Fades, disables or lets the pointer through its object and all below it.</summary>
public class CanvasGroup : Component
{
    public float Alpha { get; set => field = Math.Clamp(value, 0, 1); } = 1;

    public bool Interactable { get; set; } = true;

    public bool BlocksPointer { get; set; } = true;

    /// <summary>Whether every group on and above an object lets its controls work.</summary>
    public static bool Allows(Node node)
    {
        for (var above = node; above is not null; above = above.Parent)
        {
            if (above.Get<CanvasGroup>() is { Enabled: true, Interactable: false })
                return false;
        }
        return true;
    }
}
