/*
 * Picks a random instrument at each call of Any: 27% come from the made ones, the rest from the
 * library's samples.
 */
namespace Vesk.Hear;

/// <summary>The instruments that nets learn from.</summary>
sealed class Players(InstrumentLibrary library)
{
    const int Made = 128;

    readonly List<Instrument> sampled = library.Load("train");
    readonly Instrument[] made = [.. Enumerable.Range(0, Made).AsParallel().AsOrdered().Select(MadeStrings.Make)];

    public Instrument Any(Random random)
    {
        if (random.Sometimes(0.27))
            return random.OneOf(made).Vary(random);
        var instrument = random.OneOf(random.Sometimes(0.17) ? sampled.FindAll(one => one.IsRaw) : sampled);
        // The change is made to a copy, so the library's guitar stays a guitar.
        if (instrument.Family == Family.Guitar && random.Sometimes(0.15))
            instrument = instrument with { Family = Family.Ukulele };
        return random.Sometimes(0.7) ? instrument.Vary(random) : instrument;
    }
}
