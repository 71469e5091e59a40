namespace Vesk.Drive;

/// <summary>The system's services as the driver offers them: they remember what the app asked of them.</summary>
public sealed class StandInDevices : IClipboard, IDisplayPower, IFilePicker, IUrlOpener
{
    /// <summary>The clipboard.</summary>
    public string Text { get; set; } = "";

    public bool KeepAwake { get; set; }

    public List<string> OpenedUrls { get; } = [];

    /// <summary>What the next file dialog answers; null cancels it.</summary>
    public string? NextFile { get; set; }

    public void Pick(string title, IReadOnlyList<string> extensions, Action<string> onChosen, Action onFailure)
    {
        if (NextFile is { } chosen)
            Stage.Current.Post(() => onChosen(chosen));
        NextFile = null;
    }

    public bool Open(string url)
    {
        OpenedUrls.Add(url);
        return true;
    }

    internal void OfferTo(Stage stage)
    {
        stage.Provide<IClipboard>(this);
        stage.Provide<IDisplayPower>(this);
        stage.Provide<IFilePicker>(this);
        stage.Provide<IUrlOpener>(this);
        stage.Provide<IAudioDecoder>(new SoundFileDecoder());
    }
}
