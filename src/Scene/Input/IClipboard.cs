namespace Vesk.Scene;

/// <summary>The system's clipboard, as far as it holds text.</summary>
public interface IClipboard
{
    /// <summary>The host's, or without one a clipboard that only this run sees.</summary>
    static IClipboard Current => Stage.Current.TryGet<IClipboard>() ?? Stage.Current.Shared<MemoryClipboard>();

    string Text { get; set; }
}

/// <summary>The clipboard of a run without a window.</summary>
public sealed class MemoryClipboard : IClipboard
{
    public string Text { get; set; } = "";
}
