namespace Vesk.App.Framework;

/// <summary>A share panel that opens by itself and tells whoever opened it when the learner leaves.</summary>
public interface ISharingPanel
{
    /// <summary>Adds a further listener to the back button.</summary>
    void AddlisterbackBtn(Action action);
}
