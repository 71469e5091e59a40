namespace Vesk.Hear;

/// <summary>
/// Reads rows of "seconds,midi[ midi...],duration"; a heading, blank lines and lines starting with # are passed over.
/// </summary>
static class NotesFile
{
    public static List<ScoreNote> Read(string path)
    {
        var notes = new List<ScoreNote>();
        foreach (var (index, line) in File.ReadLines(path).Select(line => line.Replace("\"", "").Trim()).Index())
        {
            if (line.Length == 0 || line[0] == '#' || notes.Count == 0 && char.IsLetter(line[0]))
                continue;
            notes.Add(Parse(line.Split(',')) ?? throw new FormatException($"{path}:{index + 1}: expected seconds,midi,duration"));
        }
        return notes;
    }

    static ScoreNote? Parse(string[] cells)
    {
        if (cells.Length < 2 || Number(cells[0]) is not { } time || (cells.Length > 2 ? Number(cells[2]) : 0) is not { } duration)
            return null;
        var pitches = cells[1].Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Number).ToArray();
        if (pitches.Contains(null) || pitches.Length > NoteRequest.MostPitches)
            return null;
        return new ScoreNote(time, [.. pitches.Select(midi => (int)Math.Round(midi!.Value))], duration);
    }

    static double? Number(string text) => double.TryParse(text, out var number) && double.IsFinite(number) ? number : null;
}
