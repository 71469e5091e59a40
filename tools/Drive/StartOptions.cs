namespace Vesk.Drive;

/// <summary>How the driver starts the app.</summary>
public sealed record StartOptions
{
    /// <summary>Holds the folders of app and server. Without one, that of the last start, or a temporary one.</summary>
    public string? DataFolder { get; init; }

    /// <summary>The app's own folder in there. Another name is another installation, on the same device and server.</summary>
    public string Installation { get; init; } = "app";

    public string Region { get; init; } = VeskRegion.CN;

    public string? Channel { get; init; }

    /// <summary>The type text of a notification that opens the app.</summary>
    public string PushMessage { get; init; } = "";

    /// <summary>An empty canvas with content, texts and settings in place of the app: for looking at a template.</summary>
    public bool Bare { get; init; }
}
