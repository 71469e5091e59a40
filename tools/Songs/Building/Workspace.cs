using Vesk.Server;

namespace Vesk.Songs;

/// <summary>The folders that the tool reads from and writes to.</summary>
public sealed record Workspace(string Root, BuildCache Cache)
{
    public string Content => Path.Combine(Root, "content");

    public string Media => Path.Combine(Root, "build", "media");

    /// <summary>The checkout that this program was built in, with the user's cache.</summary>
    public static Workspace Locate() => new(Checkout.Root, new BuildCache(Checkout.Cache));

    /// <summary>Reads them as the server does, so that just what it hands out is made.</summary>
    public Worlds ReadWorlds() => Worlds.Load(Path.Combine(Content, "worlds")) switch
    {
        { ReadingProblems: [_, ..] problems } => throw new ContentException(string.Join('\n', problems)),
        var worlds => worlds,
    };

    /// <summary>The text of a file, named by its path from the root as in messages.</summary>
    public string Read(string file) => File.Exists(Path.Combine(Root, file))
        ? File.ReadAllText(Path.Combine(Root, file))
        : throw new ContentException($"{file} is missing");
}
