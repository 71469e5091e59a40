/*
 * Turns the content folder into archives, a manifest and a list of files. Run lets the worlds,
 * scripts and configuration go on in tasks of their own while it packs the source archives on
 * several threads; both ways lead through PutArchive, which also notes what each archive depends
 * on. Those notes choose the kit archives and then fill the manifest, so the order in Run matters:
 * kit after the rest, manifest after all archives, file list after the manifest. Problems.Try
 * stands around single assets as well as whole archives, to keep the loss from a mistake small.
 */
using System.Collections.Concurrent;
using System.Text;
using Vesk.App.Framework;
using Vesk.Songs;

namespace Vesk.Pack;

/// <summary>What a content build found and did.</summary>
public sealed record PackResult(IReadOnlyList<string> Errors, IReadOnlyList<string> Warnings, int Files, int Written);

/// <summary>Packs the content folder. What has a mistake is reported and left out; all the rest is packed.</summary>
public sealed class ContentPacker
{
    const string Platform = UConfig.BundlesPlatform + "/";
    const string DataArchive = "base/data/config";

    static readonly string[] Instruments = ["guitar", "ukulele", "musicality", "keyboard"];

    readonly PackOptions options;
    readonly Problems problems = new();
    readonly Workshop shop;
    readonly OutputFolder output;
    /// <summary>
    /// What each archive needs directly, by archive name. Several threads write to it through
    /// PutArchive; PackManifest reads it once they are done.
    /// </summary>
    readonly ConcurrentDictionary<string, HashSet<string>> dependencies = new();

    ContentPacker(PackOptions options)
    {
        this.options = options;
        shop = new Workshop(options, problems);
        output = new OutputFolder(options.Output);
    }

    public static PackResult Pack(PackOptions options) => new ContentPacker(options).Run();

    PackResult Run()
    {
        var others = Task.WhenAll(
            Task.Run(new WorldStep(options, shop, PutArchive).Run), Task.Run(PackScripts),
            Task.Run(() => problems.Try(CopyConfiguration)));
        var archives = shop.Sources.Assets.Where(asset => !asset.IsPart).ToLookup(asset => asset.Archive);
        // The data archive is added by hand because it gets generated data even when no source
        // asset lies in it; the lookup then gives an empty sequence for it. The set drops the name
        // if it is there twice.
        var names = WithoutClashes([.. archives.Select(archive => archive.Key).Append(DataArchive)], archives);
        var areInKit = names.ToLookup(name => name.StartsWith("kit/", StringComparison.Ordinal));
        using (var bar = new ProgressBar("archives", names.Count))
        {
            // Has to end before the kit is packed, since the kit archives are picked by the
            // dependencies that this call records.
            PackAll(areInKit[false]);
            // Only the build itself draws with the rest of the kit.
            PackAll(areInKit[true].Intersect(dependencies.Values.SelectMany(needed => needed)));
            // The manifest and the file list need what these tasks put, so they must have ended; a
            // failure that got past them is thrown again here.
            others.GetAwaiter().GetResult();

            // Without buffering a thread takes one name at a time, so no small archives wait in a
            // batch behind a big one.
            void PackAll(IEnumerable<string> some) =>
                Parallel.ForEach(Partitioner.Create(some, EnumerablePartitionerOptions.NoBuffering), name =>
                {
                    problems.Try(() => PackArchive(name, [.. archives[name]]));
                    bar.Advance();
                });
        }
        PackManifest();
        // ContentList is worked out before Put is called, so the list holds the manifest but not
        // itself.
        output.Put(Platform + UConfig.FileList, ContentList());
        output.Finish();
        return new PackResult(problems.Errors, problems.Warnings, output.Files.Count, output.Written);
    }

    /// <summary>An archive is a file, so none can lie below another.</summary>
    List<string> WithoutClashes(HashSet<string> names, ILookup<string, SourceAsset> archives) =>
    [
        .. names.Where(name => problems.Try(() =>
        {
            // Tries each folder above the name: for a/b/c first a, then a/b. On a clash the lower
            // archive is the one left out, and the upper stays.
            for (var slash = name.IndexOf('/'); slash > 0; slash = name.IndexOf('/', slash + 1))
            {
                if (names.Contains(name[..slash]))
                {
                    throw new ContentException(new Place(archives[name].First().File),
                        $"it lies below the archive '{name[..slash]}'");
                }
            }
        })),
    ];

    /// <summary>
    /// Sorting by a bool puts false first, so the asset whose path matches the archive's name
    /// leads; the sort is stable, and the others keep their order.
    /// </summary>
    void PackArchive(string name, List<SourceAsset> assets)
    {
        var draft = new ArchiveDraft();
        // The loader takes an archive's first asset as the one that the archive is named after.
        var ordered = assets.OrderBy(asset => ArchiveManifest.Normalise(asset.Path) != name);
        // Sprites of an atlas are passed over here because Add packs them inside their atlas,
        // which it can only do if it gets the full list of assets.
        foreach (var asset in ordered.Where(asset => !asset.IsInAtlas))
            problems.Try(() => Add(draft, asset, assets));
        if (name == DataArchive)
            AddGeneratedData(draft);
        PutArchive(name, draft);
    }

    /// <summary>
    /// Also handed to WorldStep, so it may run on several threads at once. A built-in archive goes
    /// out under its bare name and leaves no dependencies, so the manifest has no entry for it.
    /// </summary>
    void PutArchive(string name, ArchiveDraft draft)
    {
        var isBuiltIn = name.StartsWith(SourceAsset.BuiltInFolder, StringComparison.Ordinal);
        output.Put(isBuiltIn ? name : Platform + name, draft.Key, draft.ToBytes);
        if (!isBuiltIn)
            dependencies[name] = draft.Dependencies;
    }

    void Add(ArchiveDraft draft, SourceAsset asset, List<SourceAsset> neighbours)
    {
        switch (asset.Kind)
        {
            case AssetKind.Template:
                var compiler = new TemplateCompiler(shop, asset);
                draft.Add(asset.Name, asset.Kind, TemplateCodec.Encode(compiler.Compile()));
                // Read only after Compile has run, in the line above.
                draft.Dependencies.UnionWith(compiler.Dependencies);
                break;
            case AssetKind.Picture:
                var picture = shop.Pictures.Of(asset);
                draft.Add(asset.Name.Split('/')[^1], asset.Kind, picture.Key, () => picture.Pack().Encode());
                break;
            case AssetKind.Atlas:
                var atlas = new ArchiveDraft();
                // The slash keeps an atlas called ab from taking the sprites of abc.
                var prefix = asset.Name + "/";
                foreach (var sprite in neighbours.Where(other => other.Name.StartsWith(prefix, StringComparison.Ordinal)))
                    problems.Try(() => Add(atlas, sprite, neighbours));
                draft.Add(asset.Name, asset.Kind, atlas.Key, atlas.ToBytes);
                break;
            case AssetKind.Sound:
                var file = new FileInfo(asset.File);
                // Path, length and time of writing stand in for the contents, so the sound need
                // not be read to get its key.
                var stamp = $"{file} {file.Length} {file.LastWriteTimeUtc.Ticks}";
                draft.Add(asset.Name, asset.Kind, stamp, () => File.ReadAllBytes(asset.File));
                break;
            default:
                draft.Add(asset.Name, asset.Kind, ReadText(asset.File));
                break;
        }
    }

    /// <summary>
    /// A folder becomes one merged document, from the JSON files directly in it. A single JSON file
    /// is read only so that a broken one can fail; its bytes are packed as they are.
    /// </summary>
    static byte[] ReadText(string path)
    {
        if (Directory.Exists(path))
            return JsonFiles.Merge(Directory.GetFiles(path, "*.json"));
        if (Path.GetExtension(path) == ".json")
            JsonFiles.Read(path);
        return File.ReadAllBytes(path);
    }

    void AddGeneratedData(ArchiveDraft draft)
    {
        foreach (var (name, json) in shop.Texts.LanguageFiles())
            draft.Add(name, AssetKind.Text, json);
        // Has a Try of its own, so that a mistake in the theme does not cost the archive its
        // language files.
        problems.Try(() => draft.Add(ThemeDocument.AssetName, AssetKind.Text, ThemeDocument.Build(options.Content)));
    }

    void CopyConfiguration()
    {
        const string name = "Config.json";
        var file = Path.Combine(options.Content, name);
        if (File.Exists(file))
            output.Put(name, ReadText(file));
    }

    void PackScripts()
    {
        var modules = ScriptPackage.ListModules(Path.Combine(options.Content, "scripts"), problems);
        output.Put($"{Platform}bin/{UConfig.LuaScriptFileName}", Digest.Of(modules), () => ScriptPackage.Seal(modules));
    }

    /// <summary>
    /// Lists for each archive all that it needs, directly or through others: if a needs b and b
    /// needs c, a gets b and c. Ordinal sorting keeps the bytes the same from build to build for
    /// the same dependencies.
    /// </summary>
    void PackManifest()
    {
        var closures = new SortedDictionary<string, string[]>(StringComparer.Ordinal);
        foreach (var name in dependencies.Keys)
        {
            var reached = new SortedSet<string>(StringComparer.Ordinal);
            Reach(name, reached);
            closures[name] = [.. reached.Where(other => other != name)];
        }
        var draft = new ArchiveDraft();
        draft.Add(ArchiveManifest.AssetName, AssetKind.Text, Encoding.UTF8.GetBytes(new ArchiveManifest(closures).ToString()));
        output.Put(Platform + UConfig.BundlesPlatform, draft.Key, draft.ToBytes);
    }

    /// <summary>
    /// Add returns false for a name already reached, which ends circles such as a to b to a. Names
    /// without an entry are passed over, so the manifest names only archives that were put.
    /// </summary>
    void Reach(string name, SortedSet<string> reached)
    {
        if (!dependencies.TryGetValue(name, out var direct) || !reached.Add(name))
            return;
        foreach (var other in direct)
            Reach(other, reached);
    }

    byte[] ContentList()
    {
        var files = output.Files.Where(file => file.Key.StartsWith(Platform, StringComparison.Ordinal));
        return JsonFiles.WriteList("files", files.OrderBy(file => file.Key, StringComparer.Ordinal), (writer, file) =>
        {
            var path = file.Key[Platform.Length..];
            writer.WriteString("path", "/" + path);
            writer.WriteString("hash", BundleDes.DigestMark + file.Value.Hash);
            writer.WriteNumber("size", file.Value.Size);
            writer.WriteStartArray("modules");
            writer.WriteStringValue(ModuleOf(path));
            writer.WriteEndArray();
            writer.WriteBoolean("isOptional", false);
        });
    }

    /// <summary>
    /// For res/atlases/guitar/x the third part decides, otherwise the first: keyboard/x gives
    /// keyboard, while res/x is no instrument and gives base.
    /// </summary>
    static string ModuleOf(string path)
    {
        var folder = path.Split('/') is ["res", "atlases", var owner, ..] ? owner : path.Split('/')[0];
        return Instruments.Contains(folder) ? folder : "base";
    }
}
