/*
 * Builds an index of assets by path and answers lookups by name. The constructor scans the asset
 * folders of each root, where the suffix of a folder decides whether it is an archive, an atlas or
 * a merged text, and then reads the alias files, which refer to what the scan found. Find tries a
 * name near the asking file first, then as a full path, then in the shared folders. Mistakes in
 * the tree are noted in Problems, but a failed lookup throws, so its caller needs a Try around it.
 */
namespace Vesk.Pack;

/// <summary>Finds the assets in the content folders and gives each its archive.</summary>
sealed class SourceTree
{
    const string SoundFolder = "sounds";

    static readonly string[] AssetFolders =
        ["base", "res", "kit", "guitar", "ukulele", "musicality", "keyboard", "resources", "parts"];

    /// <summary>
    /// Assets in here can be named without their folder from anywhere, as 'star' for 'kit/star'.
    /// </summary>
    static readonly string[] SharedFolders = ["kit", "parts", SoundFolder];

    static readonly Dictionary<string, AssetKind> Kinds = new()
    {
        [".xml"] = AssetKind.Template,
        [".svg"] = AssetKind.Picture, [".png"] = AssetKind.Picture, [".jpg"] = AssetKind.Picture,
        [".wav"] = AssetKind.Sound, [".mp3"] = AssetKind.Sound, [".ogg"] = AssetKind.Sound,
        [".json"] = AssetKind.Text, [".txt"] = AssetKind.Text,
    };

    /// <summary>
    /// The key has no extension, so 'menu.png' and 'menu.xml' in one folder claim the same path and
    /// the second is reported.
    /// </summary>
    readonly Dictionary<string, SourceAsset> assets = [];
    /// <summary>
    /// Tells where a source file lies in the tree. A lookup starts near a file only if its Place
    /// spells the file as the scan did.
    /// </summary>
    readonly Dictionary<string, string> pathsOfFiles = [];
    readonly List<(string File, Folder Folder)> aliasFiles = [];
    /// <summary>
    /// Paths of the sound sources in the content folder; null without such a folder, and then a
    /// misspelt sound can't be told from an unrendered one.
    /// </summary>
    readonly HashSet<string>? soundSources;
    readonly Problems problems;

    /// <summary>A folder on the way down: its path without suffixes, and the archive and atlas that it lies in.</summary>
    sealed record Folder(string Path, string? Archive = null, string? Atlas = null);

    public SourceTree(PackOptions options, Problems problems)
    {
        this.problems = problems;
        // The roots share one set of paths, so an addition can add assets but can't replace one of
        // the content's.
        foreach (var root in options.Roots)
        {
            foreach (var name in AssetFolders)
                Scan(Path.Combine(root, name), new Folder(name));
        }
        Scan(options.RenderedSounds, new Folder(SoundFolder));
        var sounds = Path.Combine(options.Content, SoundFolder);
        if (Directory.Exists(sounds))
            soundSources = [.. Directory.EnumerateFiles(sounds, "*", SearchOption.AllDirectories).Select(SoundPath)];
        // Aliases come after the whole scan because their targets must be in the index. An alias
        // of an alias works only if the other was read before it.
        foreach (var (file, folder) in aliasFiles)
            ReadAliases(file, folder);

        // 'sounds/bell/low.wav' becomes 'sounds/bell/low', the form that asset paths have.
        string SoundPath(string file) =>
            Path.ChangeExtension(Path.GetRelativePath(options.Content, file), null).Replace('\\', '/');
    }

    public IEnumerable<SourceAsset> Assets => assets.Values;

    /// <summary>The asset of a name, looked for around the given files and in the shared folders.</summary>
    /// <returns>Null, with a warning, for a sound that is yet to be rendered.</returns>
    public SourceAsset? Find(string name, AssetKind? kind, Place place, string? alsoNear = null)
    {
        var prefixes = Prefixes(place.File, alsoNear).ToList();
        foreach (var prefix in prefixes)
        {
            // An asset of another kind doesn't end the search; the next prefix is tried.
            if (assets.TryGetValue(prefix + name, out var asset) && (kind is null || asset.Kind == kind))
                return asset;
        }
        if (kind is null or AssetKind.Sound && IsUnrenderedSound(name, kind))
        {
            problems.Warn(place, $"the sound '{name}' has not been rendered");
            return null;
        }
        var paths = assets.Values.Where(asset => kind is null || asset.Kind == kind).Select(asset => asset.Path);
        // Suggestions are cut to what could be written at this place: 'kit/star' is offered both
        // as 'kit/star' and as 'star'.
        var known = paths.Concat(kind == AssetKind.Sound ? soundSources ?? [] : []).SelectMany(path =>
            prefixes.Where(prefix => path.StartsWith(prefix, StringComparison.Ordinal)).Select(prefix => path[prefix.Length..]));
        throw ContentException.Unknown(place, kind?.ToString().ToLowerInvariant() ?? "asset", name, known);
    }

    /// <summary>
    /// Looks in the same places as Find but takes any kind, and neither warns nor throws.
    /// </summary>
    public bool Has(string name, Place place, string alsoNear) =>
        Prefixes(place.File, alsoNear).Any(prefix => assets.ContainsKey(prefix + name));

    bool IsUnrenderedSound(string name, AssetKind? kind)
    {
        var hasFolder = name.StartsWith(SoundFolder + "/", StringComparison.Ordinal);
        // With sources to compare with, the name must be one of them. Without, a name under
        // 'sounds/' counts as unrendered, and so does any other when a sound is asked for.
        return soundSources?.Contains(hasFolder ? name : $"{SoundFolder}/{name}") ?? (hasFolder || kind == AssetKind.Sound);
    }

    /// <summary>
    /// The order is the precedence. For a file with the path 'base/menu/main' it is
    /// 'base/menu/main/', 'base/menu/', the bare name, and then 'kit/', 'parts/' and 'sounds/'.
    /// </summary>
    IEnumerable<string> Prefixes(params string?[] files)
    {
        foreach (var file in files)
        {
            if (file is null || !pathsOfFiles.TryGetValue(file, out var path))
                continue;
            yield return path + "/";
            yield return path[..(path.LastIndexOf('/') + 1)];
        }
        yield return "";
        foreach (var folder in SharedFolders)
            yield return folder + "/";
    }

    void Scan(string directory, Folder folder)
    {
        if (!Directory.Exists(directory))
            return;
        // Sorted, so that of two files with the same path the same one wins on each run.
        foreach (var file in Directory.GetFiles(directory).Order(StringComparer.Ordinal))
            ScanFile(file, folder);
        foreach (var child in Directory.GetDirectories(directory).Order(StringComparer.Ordinal))
            ScanFolder(child, folder);
    }

    void ScanFile(string file, Folder folder)
    {
        var extension = Path.GetExtension(file);
        var name = Path.GetFileNameWithoutExtension(file);
        // The name is empty for files such as '.gitignore'.
        if (name.Length == 0 || extension == ".md" || ThemeDocument.IsFragment(file))
            return;
        // Noted before the kind is looked at, so that names in an alias file are also looked up
        // near that file.
        pathsOfFiles[file] = $"{folder.Path}/{name}";
        if (extension == ".aliases")
            aliasFiles.Add((file, folder));
        else if (Kinds.TryGetValue(extension, out var kind))
            Add(folder, name, kind, file, new Place(file));
        else if (folder.Path != SoundFolder)
            problems.Add(ContentException.Unknown(new Place(file), "kind of file", extension, Kinds.Keys.Append(".aliases")));
    }

    /// <summary>
    /// The suffix is dropped from the path. 'base/shop.archive/icons.atlas/star.svg' gets the path
    /// 'base/shop/icons/star', the archive made from 'base/shop' and the name 'icons/star'.
    /// </summary>
    void ScanFolder(string directory, Folder parent)
    {
        var name = Path.GetFileNameWithoutExtension(directory);
        var path = $"{parent.Path}/{name}";
        // The outermost archive wins: an archive folder inside another adds to the outer one.
        var archive = parent.Archive ?? ArchiveManifest.Normalise(path);
        switch (Path.GetExtension(directory))
        {
            case ".archive":
                Scan(directory, new Folder(path, archive));
                break;
            case ".atlas":
                Add(parent, name, AssetKind.Atlas, directory, new Place(directory));
                Scan(directory, new Folder(path, archive, name));
                break;
            case ".merge":
                // The folder is one asset and is not scanned, so its files have no paths of their
                // own.
                Add(parent, name, AssetKind.Text, directory, new Place(directory));
                break;
            default:
                // A folder 'shop' beside 'shop.xml' shares that template's archive. Under parts/
                // this doesn't apply, and files there get archives by their own paths.
                var belongsToTemplate = File.Exists(directory + ".xml") && !path.StartsWith("parts/", StringComparison.Ordinal);
                Scan(directory, parent with { Path = path, Archive = belongsToTemplate ? archive : parent.Archive });
                break;
        }
    }

    void ReadAliases(string file, Folder folder)
    {
        foreach (var (index, line) in File.ReadLines(file).Index())
        {
            if (string.IsNullOrWhiteSpace(line) || line.StartsWith('#'))
                continue;
            var place = new Place(file, index + 1);
            // Each line has its own Try, so a wrong alias doesn't stop those after it.
            problems.Try(() =>
            {
                if (line.Split('=', StringSplitOptions.TrimEntries) is not [{ Length: > 0 } name, var target])
                    throw new ContentException(place, "an alias is written 'name = kit/sprite'");
                // The alias is a second asset made of the same file, in the archive of its own
                // folder. For an unrendered sound there is only Find's warning.
                if (Find(target, null, place) is { } asset)
                    Add(folder, name, asset.Kind, asset.File, place);
            });
        }
    }

    void Add(Folder folder, string name, AssetKind kind, string file, Place place)
    {
        var path = $"{folder.Path}/{name}";
        // Outside an archive folder an asset gets an archive of its own, named after its path.
        var archive = folder.Archive ?? ArchiveManifest.Normalise(path);
        // The pictures of a part need an archive, which the part itself lacks.
        if (kind != AssetKind.Template && archive.StartsWith("parts/", StringComparison.Ordinal))
            archive = "base/" + archive;
        var asset = new SourceAsset(path, archive, folder.Atlas is null ? name : $"{folder.Atlas}/{name}", kind, file);
        // Either mistake leaves the index as it was, so the first asset keeps a disputed path.
        if (folder.Atlas is not null && kind != AssetKind.Picture)
            problems.Add(new ContentException(place, "an atlas holds nothing but pictures"));
        else if (!assets.TryAdd(path, asset))
            problems.Add(new ContentException(place, $"'{path}' is already the name of {new Place(assets[path].File)}"));
    }
}
