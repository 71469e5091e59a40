namespace Vesk.App.Worlds;

/// <summary>What the drag of a section needs to know of its strip.</summary>
public interface IPooledStrip
{
    int RecordCount { get; }

    /// <summary>Places all cards anew, as after a change of the window's shape.</summary>
    void SetLayout();

    /// <summary>Brings the cards to where the strip is now in view.</summary>
    void CheckLimitSetItemRect();

    /// <summary>Lets all records follow once more after the last one.</summary>
    void ExtensionContentSize();

    void ResetContentSize();
}
