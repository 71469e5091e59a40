namespace Vesk.Scene;

/// <summary>What the run must not end without. It needs no frame to get done.</summary>
public interface ILastWork
{
    bool IsDone { get; }

    /// <summary>The screen says that the run ends as soon as this is done, or no longer says so.</summary>
    void SetAwaited(bool isAwaited);
}
