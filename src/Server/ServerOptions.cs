namespace Vesk.Server;

/// <summary>Where a server listens, what it serves and which time it believes.</summary>
public sealed record ServerOptions
{
    public required string DataFolder { get; init; }

    /// <summary>Zero takes a free port.</summary>
    public int Port { get; init; }

    /// <summary>Whether the next free port will do if that one is taken.</summary>
    public bool MayMove { get; init; }

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    public string WorldsFolder { get; init; } = Path.Combine(Checkout.Content, "worlds");

    /// <summary>The packed content that installations update themselves from.</summary>
    public string ContentFolder { get; init; } = Checkout.Packed;

    /// <summary>Songs, videos and pictures. They may still be in the making while the server runs.</summary>
    public string MediaFolder { get; init; } = Checkout.Media;

    /// <summary>Asked once in the life of a data folder.</summary>
    public Func<string> MakePrivateKey { get; init; } = PrivateKeys.Make;
}
