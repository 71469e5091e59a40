namespace Vesk.Hearing;

/// <summary>
/// All that is played in one run, wherever in the song. Pauses are left out, and so is the time for which the band waits for a
/// note, but not the beginning of the note that ends the wait.
/// </summary>
/// <param name="lastOrder">What the learner still hears of this order to the player, or of earlier ones, is no part of the run.</param>
sealed class RecordingOfRun(int lastOrder) : Recording
{
    // What the speaker still had when the song was stopped is heard again when it goes on.
    const double LongestRepeat = 1;
    const int NoteLead = Sound.DeviceRate / 100;
    const int LongestNote = Sound.DeviceRate / 2;
    const float SpliceDecay = 0.99f;

    readonly (float Left, float Right)[] wait = new (float, float)[1 << 16];
    (float Left, float Right) last;
    (float Left, float Right) splice;
    long waited;
    bool isCut;
    double recordedUntil;

    /// <summary>It goes on after the engine has played something else.</summary>
    public void GoOnAfter(int order)
    {
        lastOrder = order;
        isCut = true;
    }

    protected override void Add((float Left, float Right) frame, in Moment song, long sinceNote)
    {
        if (song.Order <= lastOrder)
            return;
        if (song.State != PlayState.Playing)
        {
            isCut = true;
            if (song.State == PlayState.Held)
                wait[waited++ % wait.Length] = frame;
            return;
        }
        if (waited > 0)
        {
            EndWait(sinceNote);
            recordedUntil = song.SongTime;
        }

        // A song that jumps back goes on there, but what is heard twice around a pause is recorded once.
        if (recordedUntil - song.SongTime > LongestRepeat)
        {
            recordedUntil = song.SongTime;
            isCut = true;
        }
        if (song.SongTime < recordedUntil)
            return;
        recordedUntil = song.SongTime;
        Post(frame);
    }

    void EndWait(long sinceNote)
    {
        var beginning = sinceNote <= waited + LongestNote ? Math.Min(Math.Min(sinceNote + NoteLead, waited), wait.Length) : 0;
        for (var i = waited - beginning; i < waited; i++)
            Post(wait[i % wait.Length]);
        waited = 0;
    }

    // The step between two stretches would click.
    void Post((float Left, float Right) frame)
    {
        if (isCut)
            splice = (last.Left - frame.Left, last.Right - frame.Right);
        isCut = false;
        last = (frame.Left + splice.Left, frame.Right + splice.Right);
        splice = (splice.Left * SpliceDecay, splice.Right * SpliceDecay);
        Frames.TryPost(last);
    }
}
