using System.Text.RegularExpressions;

namespace Vesk.App.Notation;

/// <summary>Turns quarter notes from the start of a song into seconds and back. The first tempo holds from the start.</summary>
public sealed partial class TempoMap
{
    const double UsualTempo = 120;

    readonly List<double> startQuarters = [0];
    readonly List<double> startSeconds = [0];
    readonly List<double> tempi = [UsualTempo];
    bool isMarked;

    /// <summary>Quarter notes a minute at the start.</summary>
    public double First => tempi[0];

    public double SecondsAt(double quarters)
    {
        var stretch = StretchAt(startQuarters, quarters);
        return startSeconds[stretch] + (quarters - startQuarters[stretch]) * 60 / tempi[stretch];
    }

    public double QuartersAt(double seconds)
    {
        var stretch = StretchAt(startSeconds, seconds);
        return startQuarters[stretch] + (seconds - startSeconds[stretch]) * tempi[stretch] / 60;
    }

    /// <summary>Takes the tempo of a direction or sound. Marks come in time order; of two at once the first holds.</summary>
    internal void Follow(ScoreElement mark, double quarters)
    {
        if (TempoOf(mark) is not (>= 1 and var tempo) || isMarked && quarters <= startQuarters[^1])
            return;
        if (!isMarked)
        {
            tempi[0] = tempo;
            isMarked = true;
        }
        startSeconds.Add(SecondsAt(quarters));
        startQuarters.Add(quarters);
        tempi.Add(tempo);
    }

    static int StretchAt(List<double> starts, double moment)
    {
        var found = starts.BinarySearch(moment);
        return found >= 0 ? found : Math.Max(~found - 1, 0);
    }

    static double? TempoOf(ScoreElement mark)
    {
        // A metronome mark is free text, such as "c. 96" or "96-104".
        if (mark.Text("per-minute") is not { } text || ScoreElement.TryNumber(FirstNumber().Match(text).Value) is not { } written)
            return ScoreElement.TryNumber(mark.Find("sound")?.Attribute("tempo"));
        var unit = NoteValue.Quarters(mark.Text("beat-unit")) ?? 1;
        return written * NoteValue.Dotted(unit, mark.Find("metronome")?.ChildrenNamed("beat-unit-dot").Count ?? 0);
    }

    [GeneratedRegex(@"[0-9]+(\.[0-9]+)?")]
    private static partial Regex FirstNumber();
}
