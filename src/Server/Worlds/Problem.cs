namespace Vesk.Server;

/// <summary>Something wrong with the world data, and where it stands.</summary>
public sealed record Problem(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}

/// <summary>A line of a file of the content.</summary>
public sealed record Place(string File, int Line = 1)
{
    public Problem Problem(string message) => new(File, Line, message);

    public override string ToString() => $"{Path.GetRelativePath(Environment.CurrentDirectory, File)}:{Line}";
}
