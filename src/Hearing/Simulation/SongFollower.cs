/*
 * Turns the heard position of the song into calls of SynthPlayer.Play, once for each stretch that
 * SteppedRoom is about to mix. While the song plays, next walks through the notes, which must be
 * sorted by time. While it is held, the nearest awaited note is played instead.
 */
namespace Vesk.Hearing;

/// <summary>Plays a song's notes to what is heard of it, at any speed and across seeks and holds.</summary>
sealed class SongFollower(SteppedRoom room, Timbre timbre, ScoreNote[] notes, ScoreNote[] awaitable)
{
    const double LookAhead = 0.02;
    const double Jump = 0.04;
    const double Hesitation = 0.4;

    readonly MusicEngine engine = room.Engine;
    readonly SynthPlayer player = room.Player;
    double lastPosition = double.NegativeInfinity;
    double heldFor;
    int next;

    public void Step(double seconds)
    {
        var position = room.HeardPosition;
        // The first step counts as a jump too, since lastPosition starts at negative infinity.
        if (Math.Abs(position - lastPosition) > Jump)
            next = notes.Count(note => note.Time < position - LookAhead);
        var isMoving = position > lastPosition && position - lastPosition <= Jump;
        lastPosition = position;
        heldFor = engine.State == PlayState.Held ? heldFor + seconds : 0;

        if (heldFor > Hesitation && awaitable.Length > 0)
        {
            var awaited = awaitable.MinBy(note => Math.Abs(note.Time - position))!;
            player.Play(timbre, awaited.Pitches, Math.Min(awaited.Duration, Hesitation));
            next = notes.Count(note => note.Time <= awaited.Time);
            // Starting below zero, another try takes more than 0.8 s of further holding.
            heldFor = -Hesitation;
        }
        if (engine.State != PlayState.Playing || !isMoving)
            return;
        for (; next < notes.Length && notes[next].Time < position + LookAhead; next++)
        {
            // Song seconds become real ones: 0.01 s ahead at half speed is a delay of 0.02 s.
            var delay = Math.Max(0, notes[next].Time - position) / engine.Speed;
            player.Play(timbre, notes[next].Pitches, notes[next].Duration / engine.Speed, delay);
        }
    }
}
