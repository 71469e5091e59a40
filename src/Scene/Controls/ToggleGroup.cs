namespace Vesk.Scene;

/// <summary>Lets at most one of its shown toggles be on.</summary>
public class ToggleGroup : Component
{
    /// <summary>Whether the toggle that is on can be turned off without another taking its place.</summary>
    public bool AllowAllOff { get; set; }

    public Toggle? Chosen => Members.Find(toggle => toggle.IsOn);

    internal List<Toggle> Members { get; } = [];

    public void SetAllOff()
    {
        var allowed = AllowAllOff;
        AllowAllOff = true;
        Chosen?.IsOn = false;
        AllowAllOff = allowed;
    }
}
