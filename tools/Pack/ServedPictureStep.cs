/*
 * Collects the pictures that the worlds, lessons, shows and promotions call for, and puts each as
 * a PNG into the output folder. Run goes through the sources one after another and passes a
 * function that yields the Picture to Put, which runs it inside Problems.Try. So a drawing that is
 * missing or broken is noted, and the rest are still made. Fill replaces the placeholders of a
 * template drawing with values.
 */
using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Draws the pictures that the server hands out: covers, stages of shows, promotions, and some of the kit as it is.</summary>
/// <param name="folder">Has the drawings that are filled in.</param>
sealed class ServedPictureStep(Workshop shop, string folder, OutputFolder output)
{
    public void Run(Worlds worlds)
    {
        foreach (var name in ServedPictures.Of(worlds))
            Put(name, () => shop.Pictures.Of(shop.Sources.Find(name, AssetKind.Picture, new Place(folder))!));
        var covers = worlds.All.SelectMany(world => world.Lessons).OfType<SongLesson>().Select(song => song.Song.Cover);
        foreach (var cover in covers.OfType<Cover>().Where(cover => cover.Ground != "").DistinctBy(cover => cover.Name))
            Put(cover.Name, () => Draw(cover));
        foreach (var show in worlds.All.SelectMany(world => world.SongBook.Shows).DistinctBy(show => show.Backdrop))
            Put(ServedPictures.StageOf(show), () => Fill("show-stage", new() { ["backdrop"] = $"#{show.Backdrop}" }));
        foreach (var promotion in worlds.Rewards.Shop.Promotions)
        {
            // Two regions, each before and after the purchase, make four pictures for a promotion.
            foreach (var region in new[] { "CN", "TW" })
            {
                Put(promotion, isAfterPurchase: false, promotion.Before, region);
                Put(promotion, isAfterPurchase: true, promotion.After, region);
            }
        }
        // Has to come last: it deletes the files of earlier runs that were not put in this one.
        output.Finish();
    }

    /// <summary>
    /// A placard needs at least two points, since both are read by index.
    /// </summary>
    void Put(Promotion promotion, bool isAfterPurchase, Placard placard, string region) =>
        Put(ServedPictures.PromotionOf(promotion.Instrument, isAfterPurchase, region), () => Fill("promotion", new()
        {
            ["picture"] = promotion.Picture,
            ["script"] = region == "CN" ? "SC" : "TC",
            ["title"] = placard.Title.In(region),
            ["text"] = placard.Text.In(region),
            ["point0"] = placard.Points[0].In(region),
            ["point1"] = placard.Points[1].In(region),
        }));

    void Put(string name, Func<Picture> read) => shop.Problems.Try(() =>
    {
        var picture = read();
        // The picture is only packed when its key or the file on disk differs from the last run.
        output.Put($"{name}.png", picture.Key, () => [.. picture.Pack().Image]);
    });

    Picture Draw(Cover cover)
    {
        // Called only for its exception, which names the cover's own place when the kit lacks the
        // picture.
        shop.Sources.Find($"kit/{cover.Picture}", AssetKind.Picture, cover.Place);
        return Fill("tune-cover", new() { ["picture"] = cover.Picture, ["ground"] = $"#{cover.Ground}" });
    }

    Picture Fill(string drawing, Dictionary<string, string> values) =>
        shop.Pictures.Fill(Path.Combine(folder, $"{drawing}.svg"), values);
}
