namespace Vesk.App.Worlds;

/// <summary>What the drag of a section needs to know of its strip.</summary>
public interface IPooledStrip
{
    int RecordCount { get; }

    /// <summary>Brings the cards to where the strip is now in view.</summary>
    void CheckLimitSetItemRect();

    /// <summary>Lets all records follow once more after the last one.</summary>
    void ExtensionContentSize();

    void ResetContentSize();
}
