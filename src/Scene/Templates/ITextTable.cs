namespace Vesk.Scene;

/// <summary>Gives the texts that templates name by id, in the language of the moment.</summary>
public interface ITextTable
{
    string GetText(string id);
}
