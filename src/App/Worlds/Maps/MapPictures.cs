/*
 * Tries the given archive first; if that is null or lacks the name, it logs the miss and loads the
 * default picture, so the result is null when neither is found.
 */
namespace Vesk.App.Worlds;

/// <summary>Finds the picture of a course or an album.</summary>
static class MapPictures
{
    const string DefaultArchive = "base/defaultimgs";

    public static Texture? Find(Archive? archive, string name, string defaultName)
    {
        if (archive?.Load<Texture>(name) is { } own)
            return own;
        Logger.Log("debug", $"No tex Found:{name}");
        var picture = ResLoader.LoadABWithDependencies(DefaultArchive)?.Load<Texture>(defaultName);
        ResLoader.UnloadABLater(DefaultArchive);
        return picture;
    }
}
