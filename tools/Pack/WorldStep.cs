using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Checks the worlds against their rules, and draws the pictures that the server hands out.</summary>
sealed class WorldStep(PackOptions options, Workshop shop)
{
    public void Run()
    {
        var folder = Path.Combine(options.Content, "worlds");
        if (!Directory.Exists(folder))
            return;
        var worlds = Worlds.Load(folder);
        foreach (var problem in WorldCheck.Run(worlds, options.Content))
            shop.Problems.Add(new ContentException(new Place(problem.File, problem.Line), problem.Message));
        new StationCheck(shop).Run(worlds);
        new NameCheck(shop).Run(worlds);

        var pictures = new OutputFolder(Path.Combine(options.Media, ServedPictures.Folder));
        foreach (var name in ServedPictures.Of(worlds))
        {
            shop.Problems.Try(() =>
            {
                var picture = shop.Pictures.Of(shop.Sources.Find(name, AssetKind.Picture, new Place(folder))!);
                pictures.Put($"{name}.png", picture.Key, () => [.. picture.Pack().Image]);
            });
        }
        pictures.Finish();
    }
}
