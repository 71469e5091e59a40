using Vesk.App.Notation;

namespace Vesk.Songs;

/// <summary>A note head or, without a stroke, a rest; a long stroke is written as several tied ones.</summary>
public sealed record Sign(int Start, int Length, Stroke? Stroke)
{
    public int End => Start + Length;

    public bool IsTriplet => Length % (Ticks.Sixteenth / 2) != 0;

    /// <summary>The plain note value that is drawn, without dot or triplet.</summary>
    public int Value => Engraver.PlainValues.First(value => value <= (IsTriplet ? Length * 3 / 2 : Length));

    public bool IsDotted => !IsTriplet && Length == Value * 3 / 2;

    public bool EndsTie => Stroke != null && Start > Stroke.Start;

    public bool StartsTie => Stroke != null && End < Stroke.End;

    /// <summary>How many flags or beams it has.</summary>
    public int Flags => Stroke == null ? 0 : Math.Max(0, Array.IndexOf(Engraver.PlainValues, Value) - 2);

    public Beam[] Beams { get; } = new Beam[3];
}

/// <summary>Lays strokes out as bars of note values, rests, ties and beams.</summary>
public static class Engraver
{
    internal static readonly int[] PlainValues =
        [Ticks.Whole, Ticks.Half, Ticks.Quarter, Ticks.Eighth, Ticks.Sixteenth, Ticks.Sixteenth / 2];

    static readonly int[] NoteLengths =
        [.. PlainValues[1..^1].Select(value => value * 3 / 2).Concat(PlainValues).OrderDescending()];

    public static Sign[][] Bars(Tune tune, IReadOnlyList<Stroke> strokes)
    {
        var signs = new List<Sign>();
        var now = 0;
        foreach (var stroke in strokes)
        {
            signs.AddRange(Fill(tune, now, stroke.Start, null));
            signs.AddRange(Fill(tune, stroke.Start, stroke.End, stroke));
            now = stroke.End;
        }
        signs.AddRange(Fill(tune, now, tune.Length, null));

        foreach (var pulse in signs.GroupBy(sign => sign.Start / tune.Pulse))
            JoinWithBeams([.. pulse]);
        return [.. signs.GroupBy(sign => sign.Start / tune.Bar, (_, bar) => bar.ToArray())];
    }

    static IEnumerable<Sign> Fill(Tune tune, int start, int end, Stroke? stroke)
    {
        while (start < end)
        {
            var inBar = start % tune.Bar;
            var room = Math.Min(end - start, tune.Bar - inBar);
            var length = room % PlainValues[^1] != 0 || stroke == null && room == tune.Bar ? room
                : stroke != null ? NoteLengths.First(value => value <= room)
                : PlainValues.FirstOrDefault(value => value <= room && inBar % value == 0, room);
            yield return new Sign(start, length, stroke);
            start += length;
        }
    }

    static void JoinWithBeams(Sign[] pulse)
    {
        for (var index = 0; index < pulse.Length; index++)
        {
            for (var level = 0; level < pulse[index].Flags; level++)
            {
                var fromBefore = index > 0 && pulse[index - 1].Flags > level;
                var toNext = index + 1 < pulse.Length && pulse[index + 1].Flags > level;
                pulse[index].Beams[level] = (fromBefore, toNext) switch
                {
                    (true, true) => Beam.Beam_continue,
                    (true, false) => Beam.Beam_end,
                    (false, true) => Beam.Beam_begin,
                    _ => Beam.Beam_none,
                };
            }
        }
    }
}
