namespace Vesk.Scene;

/// <summary>
/// Marks a component whose object is drawn as a whole, like a panel: no canvas inside it rises above what comes later.
/// </summary>
public interface IDrawScope;
