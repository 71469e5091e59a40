using System.Collections.Concurrent;

namespace Vesk.Pack;

/// <summary>Everything that one content build has read, shared by the threads that pack.</summary>
sealed class Workshop
{
    readonly ConcurrentDictionary<string, Element> documents = new();
    readonly Task<ComponentTypes> types;
    readonly Task<TextTable> texts;

    public Workshop(PackOptions options, Problems problems)
    {
        Problems = problems;
        types = Task.Run(() => new ComponentTypes(options.Assemblies));
        texts = Task.Run(() => new TextTable(Path.Combine(options.Content, "texts"), problems));
        var look = Task.Run(() => new Look(Path.Combine(options.Content, "look"), problems));
        Sources = new SourceTree(options, problems);
        Look = look.Result;
        Pictures = new Pictures(Sources, Look, new Rasteriser(options.CacheFolder));
    }

    public Problems Problems { get; }

    public SourceTree Sources { get; }

    public Look Look { get; }

    public Pictures Pictures { get; }

    public ComponentTypes Types => types.Result;

    public TextTable Texts => texts.Result;

    /// <summary>A template file as it was written; it must not be changed.</summary>
    public Element Load(string file) => documents.GetOrAdd(file, Element.Load);
}
