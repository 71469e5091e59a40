namespace Vesk.Scene;

/// <summary>The system's dialog for choosing a file.</summary>
public interface IFilePicker
{
    /// <summary>
    /// Asks for a file with one of the extensions ("png"); in a later frame gives its path, or null if none was chosen.
    /// </summary>
    void Pick(IReadOnlyList<string> extensions, Action<string?> done);
}
