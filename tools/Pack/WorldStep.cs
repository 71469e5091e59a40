using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Checks the worlds against their rules, and draws the pictures that the server hands out.</summary>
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
        foreach (var tip in worlds.All.SelectMany(world => world.Lessons).OfType<SongLesson>().SelectMany(song => song.Tips))
            shop.Problems.Try(() => shop.Sources.Find($"resources/LoadingTips/{tip.Picture}", AssetKind.Picture, tip.Place));
        new MapPictures(shop, folder, put).Run(worlds);

        var pictures = new OutputFolder(Path.Combine(options.Media, ServedPictures.Folder));
        foreach (var name in ServedPictures.Of(worlds))
            Put(name, () => shop.Pictures.Of(shop.Sources.Find(name, AssetKind.Picture, new Place(folder))!));
        var covers = worlds.All.SelectMany(world => world.Lessons).OfType<SongLesson>().Select(song => song.Song.Cover);
        foreach (var cover in covers.OfType<Cover>().Where(cover => cover.Ground != "").DistinctBy(cover => cover.Name))
            Put(cover.Name, () => DrawCover(cover));
        foreach (var show in worlds.All.SelectMany(world => world.SongBook.Shows).DistinctBy(show => show.Backdrop))
        {
            Put(ServedPictures.StageOf(show), () => shop.Pictures.Fill(
                Path.Combine(folder, "show-stage.svg"), new Dictionary<string, string> { ["backdrop"] = $"#{show.Backdrop}" }));
        }
        foreach (var promotion in worlds.Rewards.Shop.Promotions)
        {
            foreach (var region in (string[])["CN", "TW"])
            {
                foreach (var isAfterPurchase in (bool[])[false, true])
                {
                    Put(
                        ServedPictures.PromotionOf(promotion.Instrument, isAfterPurchase, region),
                        () => Draw(promotion.Picture, isAfterPurchase ? promotion.After : promotion.Before, region));
                }
            }
        }
        pictures.Finish();

        void Put(string name, Func<Picture> read) => shop.Problems.Try(() =>
        {
            var picture = read();
            pictures.Put($"{name}.png", picture.Key, () => [.. picture.Pack().Image]);
        });

        Picture DrawCover(Cover cover)
        {
            shop.Sources.Find($"kit/{cover.Picture}", AssetKind.Picture, cover.Place);
            return shop.Pictures.Fill(
                Path.Combine(folder, "tune-cover.svg"),
                new Dictionary<string, string> { ["picture"] = cover.Picture, ["ground"] = $"#{cover.Ground}" });
        }

        Picture Draw(string player, Placard placard, string region) => shop.Pictures.Fill(
            Path.Combine(folder, "promotion.svg"),
            new Dictionary<string, string>
            {
                ["picture"] = player,
                ["script"] = region == "CN" ? "SC" : "TC",
                ["title"] = placard.Title.In(region),
                ["text"] = placard.Text.In(region),
                ["point0"] = placard.Points[0].In(region),
                ["point1"] = placard.Points[1].In(region),
            });
    }
}
