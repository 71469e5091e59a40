namespace Vesk.Scene;

/// <summary>A named movement of several objects.</summary>
public sealed class Clip
{
    float? length;

    public string Name { get; set; } = "";

    /// <summary>In seconds; up to the last key unless set.</summary>
    public float Length { get => length ??= Tracks.Max(track => (float?)track.End) ?? 0; set => length = value; }

    public bool Loop { get; set; }

    /// <summary>The word that starts this clip through <see cref="Animator.SetTrigger"/>.</summary>
    public string? Trigger { get; set; }

    /// <summary>The clip that follows this one.</summary>
    public string? Next { get; set; }

    public List<Track> Tracks { get; set; } = [];
}
