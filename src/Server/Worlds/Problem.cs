namespace Vesk.Server;

/// <summary>Something wrong with the world data, and where it stands.</summary>
public sealed record Problem(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}

/// <summary>A line of a world file.</summary>
public sealed record Place(string File, int Line)
{
    public Problem Problem(string message) => new(File, Line, message);
}
