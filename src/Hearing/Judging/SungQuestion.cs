namespace Vesk.Hearing;

/// <summary>Looks for a sung note: the right pitch in any octave, held long enough. It begins where that pitch begins.</summary>
sealed class SungQuestion : Question
{
    const int Step = 2 * Listener.Hop;
    const double ShareHeld = 0.4;
    const double LeastSeconds = 0.06;
    const double MostSemitones = 0.75;

    // Octaves don't matter, so that what lies further off is as near from the other side.
    const double MostOff = 4;
    const int LongestGap = 5 * Step;
    const float Certain = 10;

    int midi;
    long sample;
    long lastRight;
    Attack? run;
    bool heardWindowOpen;
    bool carriedOver;
    int heldSamples;
    int side;

    /// <summary>1 when what was sung was mostly higher than the note, -1 when it was mostly lower.</summary>
    public int Side => Math.Sign(side);

    public override void Listen(Ear ear)
    {
        for (; !IsOver && sample + ear.Voice.Length / 2 <= ear.Listener.Count; sample += Step)
        {
            var lateness = Lateness(ear, sample);
            if (double.IsNaN(lateness) || !IsUnlimited && lateness < -Request.Window)
                continue;
            if (IsRight(ear))
                Extend(ear, lateness);
            else if (sample - lastRight > LongestGap)
                run = null;
            heardWindowOpen = true;
            IsOver |= run is null && !IsWithinWindow(lateness);
        }
    }

    protected override void Prepare(ReadOnlySpan<int> asked)
    {
        var first = asked.IndexOfAnyInRange(1, Pitch.HighestMidi);
        (midi, run, heardWindowOpen, side) = (first < 0 ? 0 : asked[first], null, false, 0);
    }

    protected override void BeginAt(long frame) => sample = frame * Listener.Hop;

    bool IsRight(Ear ear)
    {
        var start = sample - ear.Voice.Length / 2;
        var samples = ear.Listener.Clean.Slice(start, ear.Voice.Length);
        var sung = ear.Voice.Detect(samples);
        var removed = Dsp.Rms(ear.Listener.Removed.Slice(start, samples.Length));
        var echo = 3 * ear.Listener.LeakPower(start, samples.Length) + 4 * Listener.RemainingShare * removed * removed;
        if (midi == 0 || sung.Midi <= 0 || sung.Volume * sung.Volume <= echo)
            return false;
        var off = Math.IEEERemainder(sung.Midi - midi, 12);
        var isRight = Math.Abs(off) <= MostSemitones;
        side += isRight || Math.Abs(off) > MostOff ? 0 : Math.Sign(off);
        return isRight;
    }

    void Extend(Ear ear, double lateness)
    {
        lastRight = sample;
        if (run is null)
        {
            if (!IsWithinWindow(lateness))
                return;

            // A singer who is already on the pitch, from the note before, is on time if still there when this one is due.
            carriedOver = !heardWindowOpen;
            run = new Attack(sample, sample, carriedOver ? 0 : lateness, Certain);
            heldSamples = 0;
        }
        heldSamples += carriedOver && lateness < 0 ? 0 : Step;
        var speed = ear.Timeline.AtHeard(sample).Speed;
        if (heldSamples < Listener.Rate * Math.Max(LeastSeconds, ShareHeld * Request.Duration / (speed > 0 ? speed : 1)))
            return;
        Found(run.Value);
        IsOver = true;
    }
}
