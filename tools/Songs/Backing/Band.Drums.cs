namespace Vesk.Songs;

public sealed partial class Band
{
    IEnumerable<Hit> CountIn()
    {
        // A trainer's single note begins at once.
        var end = tune.Notes[0].Start == 0 ? 0 : tune.CountIn;
        for (var tick = 0; tick < end; tick += tune.Beat)
        {
            yield return tick % tune.Bar == 0
                ? Hit.On(Drum.HighBlock, tick, 105)
                : Hit.On(Drum.LowBlock, tick, tick % tune.Pulse == 0 ? 85 : 62);
        }
    }

    IEnumerable<Hit> Drums()
    {
        var hits = new List<Hit>();
        for (var bar = tune.CountIn; bar < tune.LastBar; bar += tune.Bar)
        {
            var end = bar + tune.Bar;
            var endsPhrase = (end - tune.CountIn) % (4 * tune.LongBar) == 0;
            if (endsPhrase && style.Fill.Length > 0 && ThirdOfSong(bar) > 0)
            {
                end -= tune.Pulse;
                hits.AddRange(Fill(end));
            }
            hits.AddRange(Groove(bar, end));
        }
        if (style.LastHit is { } last)
            hits.Add(Hit.On(last, tune.LastBar, 60) with { Length = Ticks.Quarter });
        return hits;
    }

    IEnumerable<Hit> Groove(int start, int end) =>
        from row in style.Drums
        where row.From <= ThirdOfSong(start)
        from tick in Ticks.Steps(start, end, Ticks.Eighth)
        let sign = SignAt(ForMetre(row.InFour, row.InThree, row.InSix), tick)
        where sign != '.'
        select Hit.On(row.Drum, tick, sign switch { 'X' => 100, 'x' => 80, _ => 52 });

    IEnumerable<Hit> Fill(int start)
    {
        var step = tune.BeatType == 4 && ThirdOfSong(start) == 2 ? Ticks.Sixteenth : Ticks.Eighth;
        return style.Fill.Take(tune.Pulse / step).Select((drum, index) => Hit.On(drum, start + index * step, 62 + 7 * index));
    }
}
