namespace Vesk.Scene;

/// <summary>The system's dialog for choosing a file.</summary>
public interface IFilePicker
{
    /// <summary>
    /// Asks for a file with one of the extensions ("png"). In a later frame gives its path, unless the dialog was cancelled or
    /// another one has been opened since, or says that this system shows none.
    /// </summary>
    void Pick(string title, IReadOnlyList<string> extensions, Action<string> onChosen, Action onFailure);
}
