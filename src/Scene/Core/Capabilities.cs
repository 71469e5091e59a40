namespace Vesk.Scene;

/// <summary>A component that knows how large it would like to be; a negative value is no wish.</summary>
public interface ILayoutElement
{
    float PreferredWidth { get; }
    float PreferredHeight { get; }
}

/// <summary>Something a routine can wait for by yielding it.</summary>
public interface IWaitable
{
    bool IsDone { get; }
}
