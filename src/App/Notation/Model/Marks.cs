namespace Vesk.App.Notation;

/// <summary>A hammer-on or pull-off that starts, stops or continues at a note.</summary>
public sealed class Hammer_Node
{
    public string? type;
    public readonly string?[] types = new string?[2];

    /// <summary>"H" or "P"; null where the slur starts or no note leads into it.</summary>
    public string? hammer_On;
    public int fret = -1;
}

/// <summary>A slide that starts, stops or continues at a note.</summary>
public sealed class Slide_Node
{
    public string? type;
    public readonly string?[] types = new string?[2];
    public bool isUpSlide;
    public bool isDownSlide;
}

/// <summary>A tone that a chord symbol adds or alters, as written.</summary>
public sealed record Degree(string degree_value = "", string degree_alter = "", string degree_type = "");
