namespace Vesk.Pack.Tests;

/// <summary>A small content folder of a test's own, and a stage that reads what was packed from it.</summary>
sealed class Bench : IDisposable
{
    public const string Square =
        """<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><rect width="40" height="20" fill="#FF0000"/></svg>""";

    readonly string folder = Directory.CreateTempSubdirectory("vesk-pack").FullName;
    Stage? stage;

    public Bench()
    {
        Options = new PackOptions(In("content"), In("packed"), In("media")) { CacheFolder = In("cache") };
        Options = Options with { Assemblies = [.. Options.Assemblies, typeof(Bench).Assembly] };
        Write("look/tokens.json",
            """{"type":{"body":[28,"medium"],"button":[36,"heavy"]},"color":{"ink":"#1E2452","key":{"face":"#F3C641"}}}""");
        Write("look/slices.json", """{"card":{"left":4,"top":5,"right":6,"bottom":7}}""");
        Write("texts/texts.tsv", "id\tcn\ttw\thk\n000010\t乐感\t樂感\t樂感\n");
        Write("kit/card.svg", Square);
    }

    public PackOptions Options { get; }

    public List<string> Warnings { get; } = [];

    public string In(string path) => Path.Combine(folder, path);

    public Bench Write(string path, string text)
    {
        AtomicFile.Write(Path.Combine(Options.Content, path), text);
        return this;
    }

    public PackResult Pack(string output = "packed") => ContentPacker.Pack(Options with { Output = In(output) });

    /// <summary>Packs, and begins a new run on the same data folder.</summary>
    public Stage Start(string configuration = """{"EnableUpdate":true}""")
    {
        Assert.Empty(Pack().Errors);
        stage?.Dispose();
        stage = new Stage(random: new Random(1));
        stage.Warned += Warnings.Add;
        stage.Failed += (path, failure) => throw new InvalidOperationException(path, failure);
        VeskApp.Prepare(new LaunchOptions(Options.Output, In("data")));
        UConfig.SetConfig(configuration);
        return stage;
    }

    public Node Instantiate(string xml)
    {
        var root = Write("base/Page.xml", xml).Start().Root;
        return ((Template)ResLoader.LoadSync("base/page")!).Instantiate(root);
    }

    public void Dispose()
    {
        stage?.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}
