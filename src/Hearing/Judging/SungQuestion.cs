namespace Vesk.Hearing;

/// <summary>Looks for a sung note: the right pitch in any octave, held long enough. It begins where that pitch begins.</summary>
sealed class SungQuestion : Question
{
    const int Step = 2 * Listener.Hop;
    const double ShareHeld = 0.4;
    const double LeastSeconds = 0.06;
    const double MostSemitones = 0.75;
    const int LongestGap = 10 * Step;
    const float Certain = 10;

    // Steps of one pitch that are enough to tell what was sung in place of the note.
    const int LeastSteps = 4;

    // Before the note may count it is enough to listen now and then.
    const int StepsBetweenLooks = 4;

    long sample;
    long lastRight;
    Attack? run;
    bool heardWindowOpen;
    bool carriedOver;
    int heldSamples;
    double sung;
    int sungSteps;
    int soundingSteps;

    public int Midi { get; private set; }

    /// <summary>The semitones, from -6 to 6, by which most of what was sung lay above the note; null when unclear.</summary>
    public double? Off => sungSteps >= LeastSteps ? sung : null;

    /// <summary>Whether any pitch was sung around the note, be it long before it.</summary>
    public bool WasSungAround => soundingSteps >= LeastSteps;

    /// <summary>How loud the microphone was while the note was due, without what the speaker played.</summary>
    public double VoicePower { get; private set; }

    /// <summary>How loud that was which the speaker played, as far as it could be removed.</summary>
    public double BandPower { get; private set; }

    public override void Listen(Ear ear)
    {
        for (; !IsOver && sample + ear.Voice.Length / 2 <= ear.Listener.Count; sample += Step)
        {
            var lateness = Lateness(ear, sample);
            var isBefore = !IsUnlimited && lateness < -Request.Window;
            if (double.IsNaN(lateness) || isBefore && sample / Step % StepsBetweenLooks != 0)
                continue;
            var isRight = IsRight(ear, isDue: lateness >= 0);
            if (isBefore)
                continue;
            if (isRight)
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
        Midi = first < 0 ? 0 : asked[first];
        run = null;
        heardWindowOpen = false;
        sungSteps = 0;
        soundingSteps = 0;
        VoicePower = 0;
        BandPower = 0;
    }

    protected override void BeginAt(long frame) => sample = frame * Listener.Hop;

    bool IsRight(Ear ear, bool isDue)
    {
        var start = sample - ear.Voice.Length / 2;
        var samples = ear.Listener.Clean.Slice(start, ear.Voice.Length);
        var heard = ear.Voice.Detect(samples);
        var removed = Dsp.Rms(ear.Listener.Removed.Slice(start, samples.Length));
        var echo = 3 * ear.Listener.LeakPower(start, samples.Length) + 4 * Listener.RemainingShare * removed * removed;
        if (isDue)
        {
            VoicePower += heard.Volume * heard.Volume;
            BandPower += removed * removed;
        }
        if (Midi == 0 || heard.Midi <= 0 || heard.Volume * heard.Volume <= echo)
            return false;
        soundingSteps++;
        var off = Math.IEEERemainder(heard.Midi - Midi, 12);
        if (isDue)
            Remember(off);
        return Math.Abs(off) <= MostSemitones;
    }

    /// <summary>Each other pitch takes one step from the one that leads, until it leads itself.</summary>
    void Remember(double off)
    {
        var beside = Math.IEEERemainder(off - sung, 12);
        if (sungSteps == 0)
        {
            sung = off;
            sungSteps = 1;
        }
        else if (Math.Abs(beside) > MostSemitones)
        {
            sungSteps--;
        }
        else
        {
            sung = Math.IEEERemainder(sung + beside / ++sungSteps, 12);
        }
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
