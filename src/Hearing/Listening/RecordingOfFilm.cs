namespace Vesk.Hearing;

/// <summary>Second n of the take is second n of the song: pauses are left out.</summary>
sealed class RecordingOfFilm : Recording
{
    long count;

    protected override void Add((float Left, float Right) frame, in Moment song, long sinceNote)
    {
        if (CatchUpWith(song))
            Post(frame);
    }

    /// <summary>Fills what the song skipped with silence. False while it stands or plays again what is recorded.</summary>
    bool CatchUpWith(in Moment song)
    {
        var due = (long)Math.Round(song.SongTime * Sound.DeviceRate);
        if (song.State != PlayState.Playing || due < count - 1)
            return false;
        while (count < due - 1)
            Post(default);
        return true;
    }

    void Post((float, float) frame)
    {
        Frames.TryPost(frame);
        count++;
    }
}
