using System.Text.RegularExpressions;

namespace Vesk.Songs;

/// <summary>Some bars of a tune, written "jasmine+5 2-3" or, from beat to beat, "birthday 2.3-4.2".</summary>
public sealed partial record Excerpt(Tune Tune, Tune Traditional, BandStyle Style, int From, int To)
{
    public Phrase Melody => new Phrase(Tune.Length, [.. Tune.Notes.Select(AttackOf)])
    {
        Sharps = Tune.Sharps, Tempo = Tune.Tempo,
    }.Slice(From, To);

    /// <summary>Without bars it runs from the first note to the end.</summary>
    public static Excerpt Read(string text, SongSources sources)
    {
        if (Heading().Match(text) is not { Success: true, Groups: var words })
            throw new ContentException($"\"{text}\" names no tune");
        var name = words["name"].Value;
        var tune = sources.Tune(name).Transposed(words["up"].Success ? int.Parse(words["up"].Value) : 0);
        var style = BandStyle.All[sources.Arrangement(name).Band];
        var whole = new Excerpt(tune, sources.Wordings().Traditional(tune), style, tune.Notes[0].Start, tune.Length);
        return words["bars"].Success ? whole.Bars(words["bars"].Value) : whole;
    }

    public Excerpt Bars(string range)
    {
        if (Range().Match(range) is not { Success: true, Groups: var numbers })
            throw new ContentException($"\"{range}\" is no range of bars");
        int Number(int group, int fallback = 0) => numbers[group].Success ? int.Parse(numbers[group].Value) : fallback;
        var from = (Number(1) - 1) * Tune.Bar + (Number(2, 1) - 1) * Tune.Beat;
        var to = (Number(3) - 1) * Tune.Bar + Number(4, Tune.Beats) * Tune.Beat;
        return from >= 0 && from < to && to <= Tune.Length
            ? this with { From = from, To = to }
            : throw new ContentException($"{Tune.Title} has no bars {range}");
    }

    /// <summary>What the tune's band plays in these bars, moved to begin at a tick, without its own count-in.</summary>
    public List<Part> Band(double melodyLevel, int at = 0) =>
    [
        .. new Band(Tune, Style, Tune.Notes.Select(note => note.Top), learnerHasChords: false).Arrange(melodyLevel)
            .Select(part => part with { Hits = [.. part.Hits.Where(hit => Holds(part, hit)).Select(hit => Moved(hit, at))] })
            .Where(part => part.Hits.Count > 0),
    ];

    bool Holds(Part part, Hit hit) => hit.Start < To && hit.Start >= (part.IsDrums ? Math.Max(From, Tune.CountIn) : From);

    Hit Moved(Hit hit, int at) => hit with { Start = hit.Start - From + at, Length = Math.Min(hit.Length, To - hit.Start) };

    Attack AttackOf(Note note) => Attack.Of(note.Start, note.Length, [note.Top], Tune.Sharps) with
    {
        Wordings = [.. WordOf(note, Tune), .. WordOf(note, Traditional)],
    };

    static IEnumerable<string> WordOf(Note note, Tune tune) =>
        tune.Lyrics.SelectMany(line => line).Where(word => word.Start == note.Start).Take(1).Select(word => word.Text.TrimEnd());

    [GeneratedRegex(@"^(?<name>[a-z0-9-]+)(\+(?<up>\d+))?( (?<bars>\S+))?$")]
    private static partial Regex Heading();

    [GeneratedRegex(@"^(\d+)(?:\.(\d))?-(\d+)(?:\.(\d))?$")]
    private static partial Regex Range();
}
