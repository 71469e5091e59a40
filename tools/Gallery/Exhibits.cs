using Vesk.Pack;

namespace Vesk.Gallery;

/// <summary>The gallery's scenes, packed together with the app's content so that they can use its kit and parts.</summary>
public sealed class Exhibits
{
    const string SceneFolder = "base/gallery";

    readonly PackOptions options;

    public Exhibits()
    {
        var app = PackOptions.OfCheckout();
        var own = Path.GetFullPath(Path.Combine(app.Content, "../tools/Gallery/content"));
        options = app with
        {
            Output = Path.Combine(Path.GetDirectoryName(app.Output)!, "gallery"),
            Additions = [own],
            Assemblies = [.. app.Assemblies, typeof(Exhibits).Assembly],
        };
        var files = Directory.GetFiles(Path.Combine(own, SceneFolder), "*.xml");
        Scenes = [.. files.Select(file => Path.GetFileNameWithoutExtension(file)).Order()];
    }

    public IReadOnlyList<string> Scenes { get; }

    /// <summary>Where the packed content lies.</summary>
    public string Folder => options.Output;

    /// <summary>Returns the mistakes that were found.</summary>
    public IReadOnlyList<string> Pack() => ContentPacker.Pack(options).Errors;

    /// <summary>A stage that can load the packed content, on which the app has not been started.</summary>
    public Stage OpenStage(string dataFolder)
    {
        var stage = new Stage(random: new Random(1));
        VeskApp.Prepare(new LaunchOptions(options.Output, dataFolder));
        stage.Provide<IAudioDecoder>(new SoundFileDecoder());
        stage.Provide(this);
        return stage;
    }

    /// <summary>One of the scenes, or any packed template by its name or by its archive's.</summary>
    public Template? Find(string name)
    {
        var wanted = "/" + ArchiveManifest.Normalise(name);
        var platform = Path.Combine(options.Output, UConfig.BundlesPlatform);
        return Directory.EnumerateFiles(platform, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(platform, file).Replace('\\', '/'))
            .Where(archive => $"/{archive}".EndsWith(wanted, StringComparison.Ordinal))
            .OrderBy(archive => !archive.StartsWith(SceneFolder, StringComparison.Ordinal))
            .Select(archive => ResLoader.LoadSync(archive) as Template)
            .FirstOrDefault(template => template is not null) ?? Resources.Load<Template>(name);
    }

    /// <summary>Shows a scene or template.</summary>
    public Node Show(string name, Node parent)
    {
        var template = Find(name) ?? throw new KeyNotFoundException($"There is no scene or template named {name}.");
        return template.Instantiate(parent, Scenes.Contains(name, StringComparer.OrdinalIgnoreCase) ? null : RemoveScreens);
    }

    // Panels and widgets expect a running app with a user; without them the template shows as it was drawn.
    static void RemoveScreens(Node root) => root.GetAllBelow<VeskMono>().ForEach(component => component.Remove());
}
