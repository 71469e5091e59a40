namespace Vesk.Server;

/// <summary>The server's local time, which tests move ahead.</summary>
sealed class ServerClock(TimeProvider source)
{
    long ticksAhead;

    public DateTimeOffset Now => Local(source.GetUtcNow().AddTicks(Interlocked.Read(ref ticksAhead)));

    public DateOnly Today => DateOnly.FromDateTime(Now.DateTime);

    public DateTimeOffset Local(DateTimeOffset time) => TimeZoneInfo.ConvertTime(time, source.LocalTimeZone);

    /// <summary>The last moment of a local day.</summary>
    public DateTimeOffset EndOf(DateOnly day)
    {
        var end = day.ToDateTime(TimeOnly.MaxValue);
        return new DateTimeOffset(end, source.LocalTimeZone.GetUtcOffset(end));
    }

    public void Advance(TimeSpan span) => Interlocked.Add(ref ticksAhead, span.Ticks);
}
