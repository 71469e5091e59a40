namespace Vesk.App.Store;

/// <summary>The picture of an event, which is kept until the instrument has another one.</summary>
static class PromotionPicture
{
    /// <param name="isAfterPurchase">Those who own a course see another picture.</param>
    public static void Load(string address, bool isAfterPurchase, Action<Texture?> show)
    {
        var folder = Path.Combine(UConfig.DataFolder, "Promotion",
            $"{(isAfterPurchase ? "AP" : "BP")}{GlobalData.CurrentInstrument}");
        // Without a plain name there is nothing to keep it under.
        var name = Uri.TryCreate(address, UriKind.Absolute, out var uri) ? Path.GetFileName(uri.LocalPath) : "";
        var file = name == "" ? null : IOTools.CombineWithin(folder, name);
        // A file that is damaged gives way to the server's.
        if (file is not null && Texture.Decode(AtomicFile.TryReadBytes(file)) is { } kept)
        {
            show(kept);
        }
        else if (address != "")
        {
            VeskApplication.instance.resourceManager.LoadRes(address, ResourceManager.Origin.Server, picture =>
            {
                show(Texture.Decode(picture.Bytes));
                if (file is not null)
                    Keep(picture.Bytes, folder, file);
            });
        }
    }

    static void Keep(byte[] picture, string folder, string file)
    {
        if (Directory.Exists(folder))
            Directory.Delete(folder, recursive: true);
        AtomicFile.TryWrite(file, picture);
    }
}
