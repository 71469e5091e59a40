namespace Vesk.Scene;

/// <summary>The system's clipboard, as far as it holds text.</summary>
public interface IClipboard
{
    string Text { get; set; }
}

/// <summary>The clipboard of a run without a window.</summary>
public sealed class MemoryClipboard : IClipboard
{
    public string Text { get; set; } = "";
}
