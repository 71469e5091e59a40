namespace Vesk.Songs;

/// <summary>The words of a show as labels: its title, then each line, coloured as far as it is sung.</summary>
public static class LyricCues
{
    const double Ahead = 0.5;
    const string SungColor = "#F3C641";

    static readonly CuePlace Place = CuePlace.At(640, 596, 44);

    /// <param name="start">The second of the film at which the song begins.</param>
    public static IEnumerable<Cue> Of(Tune tune, Wordings wordings, double start)
    {
        List<Cue> cues = [new Cue(0, 0, White(tune.Title), White(wordings.Traditional(tune.Title)), Place)];
        foreach (var (line, traditional) in wordings.Simplified(tune).Lyrics.Zip(wordings.Traditional(tune).Lyrics))
        {
            for (var sung = 0; sung <= line.Length; sung++)
            {
                var time = start + (sung == 0 ? tune.SecondsAt(line[0].Start) - Ahead : tune.SecondsAt(line[sung - 1].Start));
                cues.Add(new Cue(Math.Max(time, cues[^1].From), 0, Coloured(line, sung), Coloured(traditional, sung), Place));
            }
        }
        var ends = cues.Skip(1).Select(next => next.From).Append(start + tune.Seconds);
        return cues.Zip(ends, (cue, end) => cue with { To = end }).Where(cue => cue.To > cue.From);
    }

    static string Coloured(Word[] line, int sung) =>
        White($"<color={SungColor}>{Joined(line[..sung])}</color>{Joined(line[sung..])}");

    // Labels are in ink by themselves, and the stage is dark.
    static string White(string words) => $"<color=#FFFFFF>{words}</color>";

    static string Joined(Word[] words) => string.Concat(words.Select(word => word.Text));
}
