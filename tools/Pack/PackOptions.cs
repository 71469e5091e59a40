using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Where the content build reads and writes.</summary>
/// <param name="Media">What tools/Songs has rendered.</param>
public sealed record PackOptions(string Content, string Output, string Media)
{
    public string CacheFolder { get; init; } = Path.Combine(Checkout.Cache, "pictures");

    /// <summary>The assemblies whose components templates may use.</summary>
    public IReadOnlyList<System.Reflection.Assembly> Assemblies { get; init; } =
        [typeof(Node).Assembly, typeof(App.Framework.ResLoader).Assembly];

    /// <summary>Further folders that are laid out like the content folder, such as the gallery's scenes.</summary>
    public IReadOnlyList<string> Additions { get; init; } = [];

    internal string[] Roots => [Content, Path.Combine(Media, "content"), .. Additions];

    internal string RenderedSounds => Path.Combine(Media, "sounds");

    /// <summary>The folders of the checkout that this program was built in.</summary>
    public static PackOptions OfCheckout() => new(Checkout.Content, Checkout.Packed, Checkout.Media);
}
