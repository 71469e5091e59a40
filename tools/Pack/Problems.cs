/*
 * Gathers mistakes from many steps into sorted lists of messages. A step throws a ContentException
 * with the place of the mistake; Try catches it, notes it and lets the caller go on with the next
 * step. Warnings are noted directly and stop nothing. The collections are concurrent, so steps may
 * report from several threads.
 */
using System.Collections.Concurrent;

namespace Vesk.Pack;

/// <summary>A mistake in the content.</summary>
public sealed class ContentException(Place place, string message) : Exception(message)
{
    public Place Place => place;

    public static ContentException Unknown(Place place, string what, string name, IEnumerable<string> known) =>
        new(place, Spelling.Nearest(name, known) is { } nearest
            ? $"unknown {what} '{name}'; did you mean '{nearest}'?"
            : $"unknown {what} '{name}'");
}

/// <summary>Collects what is wrong, so that one run reports all of it.</summary>
public sealed class Problems
{
    /// <summary>
    /// Used as a set, with a value that means nothing: the same text at the same place is reported
    /// once, however often it is found.
    /// </summary>
    readonly ConcurrentDictionary<(Place Place, string Text), bool> errors = new();
    readonly ConcurrentDictionary<(Place Place, string Text), bool> warnings = new();

    public IReadOnlyList<string> Errors => Sorted(errors.Keys, "error");

    public IReadOnlyList<string> Warnings => Sorted(warnings.Keys, "warning");

    public void Add(ContentException error) => errors.TryAdd((error.Place, error.Message), true);

    public void Warn(Place place, string message) => warnings.TryAdd((place, message), true);

    /// <summary>Runs a step and notes its mistake instead of passing it on.</summary>
    public bool Try(Action step)
    {
        // Other exceptions, such as an IOException, pass through and end the run.
        try
        {
            step();
            return true;
        }
        catch (ContentException error)
        {
            Add(error);
            return false;
        }
    }

    static List<string> Sorted(IEnumerable<(Place Place, string Text)> found, string kind) =>
    [
        .. found.OrderBy(problem => problem.Place.File, StringComparer.Ordinal).ThenBy(problem => problem.Place.Line)
            .Select(problem => $"{problem.Place}: {kind}: {problem.Text}"),
    ];
}
