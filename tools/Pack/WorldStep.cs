/*
 * Loads the worlds folder, checks it, and then hands the worlds to the two steps that make
 * pictures. Mistakes found here are added to shop.Problems and the run goes on, so one build can
 * report many of them. Without the folder nothing is done.
 */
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
        var reading = new Reading(folder);
        var worlds = Worlds.Load(reading);
        foreach (var problem in WorldCheck.Run(worlds, options.Content))
            shop.Problems.Add(new ContentException(new Place(problem.File, problem.Line), problem.Message));
        // Can be asked only after Load, which is given the reading to fill. Unknown fields and
        // progress names are passed over when the reading is not whole.
        if (reading.IsWhole)
        {
            foreach (var field in reading.UnknownFields)
                shop.Problems.Add(ContentException.Unknown(field.Place, "field", field.Name, field.Known));
            new ProgressCheck(shop.Problems, folder).Run(reading.ProgressNames, canAdd: worlds.ReadingProblems.Count == 0);
        }
        new StationCheck(shop).Run(worlds);
        new NameCheck(shop).Run(worlds);
        var panels = Enum.GetNames<VeskPanel>();
        foreach (var exercise in worlds.All.SelectMany(world => world.Lessons).OfType<Exercise>())
        {
            if (!panels.Contains(exercise.Panel))
                shop.Problems.Add(ContentException.Unknown(exercise.Place, "panel", exercise.Panel, panels));
        }

        // Find is called only so that a picture it cannot supply is reported; its result is
        // dropped. A Try for each tip keeps one failure from hiding the next.
        foreach (var tip in worlds.All.SelectMany(world => world.Lessons).OfType<SongLesson>().SelectMany(song => song.Tips))
            shop.Problems.Try(() => shop.Sources.Find($"resources/LoadingTips/{tip.Picture}", AssetKind.Picture, tip.Place));
        new MapPictures(shop, folder, put).Run(worlds);
        new ServedPictureStep(shop, folder, new OutputFolder(Path.Combine(options.Media, ServedPictures.Folder))).Run(worlds);
    }
}
