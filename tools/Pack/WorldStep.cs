using Vesk.App.Framework;
using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Checks the worlds against their rules, and draws the pictures that are made from them.</summary>
/// <param name="put">Takes an archive that is made from the worlds.</param>
sealed class WorldStep(PackOptions options, Workshop shop, Action<string, ArchiveDraft> put)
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
        var panels = Enum.GetNames<VeskPanel>();
        foreach (var exercise in worlds.All.SelectMany(world => world.Lessons).OfType<Exercise>())
        {
            if (!panels.Contains(exercise.Panel))
                shop.Problems.Add(ContentException.Unknown(exercise.Place, "panel", exercise.Panel, panels));
        }

        foreach (var tip in worlds.All.SelectMany(world => world.Lessons).OfType<SongLesson>().SelectMany(song => song.Tips))
            shop.Problems.Try(() => shop.Sources.Find($"resources/LoadingTips/{tip.Picture}", AssetKind.Picture, tip.Place));
        new MapPictures(shop, folder, put).Run(worlds);
        new ServedPictureStep(shop, folder, new OutputFolder(Path.Combine(options.Media, ServedPictures.Folder))).Run(worlds);
    }
}
