using System.Globalization;

namespace Vesk.Drive;

/// <summary>
/// The date that app and server share. It begins on the same Monday morning in every run and moves only with the steps.
/// </summary>
sealed class SteppedCalendar : TimeProvider
{
    const string FileName = "date.txt";

    static readonly DateTime FirstMorning = new(2027, 3, 1, 10, 0, 0, DateTimeKind.Local);

    long ticks = FirstMorning.ToUniversalTime().Ticks;

    public override DateTimeOffset GetUtcNow() => new(Interlocked.Read(ref ticks), TimeSpan.Zero);

    public void Advance(TimeSpan span) => Interlocked.Add(ref ticks, span.Ticks);

    /// <summary>Goes on from where the last run on this data ended, so that time never runs backward.</summary>
    public void Resume(string folder)
    {
        var file = Path.Combine(folder, FileName);
        if (File.Exists(file))
            ticks = Math.Max(ticks, DateTimeOffset.Parse(File.ReadAllText(file), CultureInfo.InvariantCulture).UtcTicks);
    }

    public void Save(string folder) => AtomicFile.Write(Path.Combine(folder, FileName), $"{GetUtcNow():O}");
}
