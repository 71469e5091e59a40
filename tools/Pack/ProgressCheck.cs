using Vesk.App.Framework;

namespace Vesk.Pack;

/// <summary>
/// Compares the names under which learners' progress is stored with the list of those that there were, so that none gets lost
/// unseen, and adds new ones to it.
/// </summary>
sealed class ProgressCheck(Problems problems, string folder)
{
    readonly string list = Path.Combine(folder, "lessons.tsv");

    /// <param name="canAdd">Not while something can't be read: a name that is missing or misspelt would stay in the list.</param>
    public void Run(IReadOnlySet<string> names, bool canAdd)
    {
        var listed = File.Exists(list) ? File.ReadAllLines(list) : [];
        var lost = listed.Index().Where(line => !names.Contains(line.Item)).ToList();
        foreach (var (index, line) in lost)
            problems.Add(new ContentException(new Place(list, index + 1), Explain(line)));

        // A name that is new beside a lost one may be a mistake that is about to be mended.
        if (canAdd && lost.Count == 0 && names.Except(listed).Any())
            Write(listed.Union(names).Order(StringComparer.Ordinal));
    }

    static string Explain(string line)
    {
        if (line.Split('\t') is not [var kind, var name])
            return "a line holds a kind, a tab and a name; in a merge conflict, keep the lines of both sides";
        var remedy = kind == "song" || kind.StartsWith("clip/", StringComparison.Ordinal)
            ? $"\"NEW NAME\": \"{name}\" to \"formerly\" in library.json"
            : $"\"formerly\": \"{name}\" beside its new name";
        var place = kind.Split('/') is [_, var map] ? $" from {map}" : "";
        return $"\"{name}\" is gone{place}, and with it all that learners have there: if it was renamed, add {remedy}; "
            + "if it was removed on purpose, or no learner had it yet, delete this line";
    }

    void Write(IEnumerable<string> names)
    {
        try
        {
            AtomicFile.Write(list, string.Concat(names.Select(name => $"{name}\n")));
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            problems.Warn(new Place(list), $"new lessons can't be noted here: {failure.Message}");
        }
    }
}
