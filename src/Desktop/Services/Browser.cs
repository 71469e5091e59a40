namespace Vesk.Desktop;

/// <summary>Opens addresses with the desktop's own programs.</summary>
sealed class Browser : IUrlOpener
{
    public bool Open(string url) => Uri.TryCreate(url, UriKind.Absolute, out var address) && SDL_OpenURL(address.AbsoluteUri);
}
