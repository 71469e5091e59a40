namespace Vesk.App.Worlds;

/// <summary>Tells the dial beside a long map which of its sections is in view. It sits on the content that scrolls.</summary>
public sealed class DragAndNotifyStep : Component
{
    /// <summary>How far before its end the map can still be told to have passed a section.</summary>
    const float LastStep = 2;

    public MapLevelDisplay levelGo = null!;

    SnapParam[] locations = [];
    int currentLvIndex;

    /// <summary>From top to bottom.</summary>
    public IReadOnlyList<SnapParam> GetLocations() => locations;

    public int GetCurrentLvIndex() => currentLvIndex;

    /// <summary>To be called when the content has its height.</summary>
    public void SetLocations(IEnumerable<SnapParam> snaps)
    {
        var end = Math.Max(Node.Height - Node.Parent!.Height - LastStep, 0);
        locations = [.. snaps.Select((snap, index) => snap with { pos = index == 0 ? 0 : Math.Clamp(snap.pos, 0, end) })];
        currentLvIndex = FindLevel();
        levelGo.Init(this);
    }

    protected override void Update()
    {
        var level = FindLevel();
        if (level == currentLvIndex)
            return;
        currentLvIndex = level;
        levelGo.OnSnap(level);
    }

    int FindLevel()
    {
        var level = locations.Length - 1;
        while (level > 0 && Node.Y <= locations[level].pos)
            level--;
        return Math.Max(level, 0);
    }

    /// <summary>A section of the map.</summary>
    /// <param name="pos">How far the content has then been scrolled.</param>
    public sealed record SnapParam(float pos, string text);
}
