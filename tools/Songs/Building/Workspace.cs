namespace Vesk.Songs;

/// <summary>The folders that the tool reads from and writes to.</summary>
public sealed record Workspace(string Root, BuildCache Cache)
{
    public string Content => Path.Combine(Root, "content");

    public string Media => Path.Combine(Root, "build", "media");

    /// <summary>The checkout that this program was built in, with the user's cache.</summary>
    public static Workspace Locate()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
            if (File.Exists(Path.Combine(folder.FullName, "Vesk.slnx")))
                return new Workspace(folder.FullName, BuildCache.OfUser());
        throw new ContentException("Vesk.slnx was not found above " + AppContext.BaseDirectory);
    }

    /// <summary>The text of a file, named by its path from the root as in messages.</summary>
    public string Read(string file) => File.Exists(Path.Combine(Root, file))
        ? File.ReadAllText(Path.Combine(Root, file))
        : throw new ContentException($"{file} is missing");
}
