namespace Vesk.App.Worlds;

/// <summary>Shows a song's picture by its address. Without one, and until it has arrived, a plain cover shows.</summary>
public sealed class SongCover : Component
{
    public Texture? defaultTexture;

    string wanted = "";

    /// <summary>The picture has arrived.</summary>
    public bool IsShown { get; private set; }

    public void Show(string address)
    {
        var image = Node.Require<RawImage>();
        wanted = address;
        image.Texture = defaultTexture;
        IsShown = false;
        WebPictures.Load(address, picture =>
        {
            if (picture is not null && wanted == address && !IsDestroyed)
            {
                image.Texture = picture;
                IsShown = true;
            }
        });
    }
}
