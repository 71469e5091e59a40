using System.Numerics;

namespace Vesk.Hearing;

/// <summary>Finds the reason that most missed notes of a run share, from all that was heard around them.</summary>
sealed class RunReview(Ear ear)
{
    const double SilentSeconds = 3;

    // Frames within which a string that seems to begin again is the same stroke, heard more clearly.
    const int FramesOfOne = 20;

    // Strings struck for each that is asked for. Whoever strikes more always strikes the right one a little late, or early. Only
    // those count that the run has asked for: most that the band plays are others.
    const double TooMany = 1.5;

    // Strings struck for each that is asked for. Whoever strikes fewer has left out some strokes.
    const double NearlyAll = 0.75;

    readonly MissedNotes missed = new();
    readonly SungNotes sung = new();
    readonly (int Midi, double Time)[] begun = new (int, double)[128];
    readonly long[] latest = new long[Pitch.HighestMidi + 1];
    int begunCount;
    long asked;
    int askedCount;
    int struckCount;
    bool isNewRun = true;
    bool isSilent;
    bool areKeys;
    long switchedOn;
    long lastHeard;
    long firstQuestion = long.MaxValue;

    /// <summary>Why the notes of the last run were missed.</summary>
    public MissReason Reason { get; private set; }

    /// <summary>A note has been waited for, and the microphone has brought none since it was switched on.</summary>
    public bool HearsNothing => ear.Listener.Count - firstQuestion > SilentSeconds * Listener.Rate
        && LatestSound <= switchedOn;

    /// <summary>For how many seconds nothing has begun to sound.</summary>
    public double Silence => (double)(ear.Listener.Count - LatestSound) / Listener.Rate;

    bool AreAllStruck => struckCount > NearlyAll * askedCount;

    long LatestSound => Math.Max(lastHeard, ear.OtherStrings.Beginnings.Latest * Listener.Hop);

    /// <summary>The microphone was switched on.</summary>
    public void Begin()
    {
        switchedOn = ear.Listener.Count;
        firstQuestion = long.MaxValue;
    }

    public void Forget()
    {
        isNewRun = true;
        Reason = MissReason.Various;
        asked = 0;
        askedCount = 0;
        struckCount = 0;
        missed.Clear();
        sung.Clear();
    }

    /// <summary>The next question will belong to another run; until then this one can be asked about.</summary>
    public void EndRun() => isNewRun = true;

    /// <summary>From now on some note is waited for.</summary>
    public void Await() => firstQuestion = Math.Min(firstQuestion, ear.Listener.Count);

    public void Ask()
    {
        Await();
        if (!isNewRun)
            return;
        Forget();
        isNewRun = false;
        isSilent = true;
    }

    public void Ask(Question question)
    {
        Ask();
        asked |= question.Company;
    }

    /// <summary>Takes note of a question that the judge hands back.</summary>
    public void Add(Question question)
    {
        var now = ear.Listener.Count;
        askedCount += BitOperations.PopCount((ulong)question.Company);
        if (question.Answer is not null)
        {
            lastHeard = now;
            isSilent = false;
        }
        if (question is SungQuestion note)
        {
            AddSung(note);
        }
        else if (question.Answer is { } answer && Math.Abs(answer.Lateness) <= MissedNotes.LeastOff)
        {
            missed.AddRight();
        }
        else if (question.Answer is not null || question.IsOver)
        {
            var late = question.Lateness(ear, now);
            if (!double.IsNaN(late))
                AddMissed(question, (double)now / Listener.Rate - late);
        }
    }

    /// <summary>Takes in what has begun since the last call.</summary>
    public void Listen()
    {
        var hasNew = false;
        for (var midi = 0; midi < latest.Length; midi++)
        {
            if (ear.OtherStrings.Beginnings.Within(latest[midi] + 1, long.MaxValue, midi) is not (var frame, _))
                continue;
            if (frame - latest[midi] > FramesOfOne)
                AddBeginning(midi, frame);
            latest[midi] = frame;
            hasNew = true;
            isSilent = false;
        }
        if (hasNew)
            Reason = Conclude();
    }

    void AddSung(SungQuestion note)
    {
        if (note.Answer is null && !note.IsOver)
            return;
        if (note.Off is not null)
        {
            lastHeard = ear.Listener.Count;
            isSilent = false;
        }
        sung.Add(note);
        Reason = Conclude();
    }

    void AddMissed(Question question, double due)
    {
        areKeys = question.Request.Accompanied;
        missed.Add(question.Request.Pitches, due, begun.AsSpan(..Math.Min(begunCount, begun.Length)));
        Reason = Conclude();
    }

    void AddBeginning(int midi, long frame)
    {
        var time = frame * Listener.FrameSeconds;
        var counts = (asked & Beginnings.BitOf(midi)) != 0 && ear.Timeline.AtHeard(frame * Listener.Hop).State != PlayState.Stopped;
        struckCount += counts ? 1 : 0;
        begun[begunCount++ % begun.Length] = (midi, time);
        missed.Hear(midi, time);
    }

    MissReason Conclude() => !missed.AreEnough && !sung.AreEnough ? MissReason.Various
        : isSilent ? MissReason.NothingHeard
        : sung.AreEnough ? sung.Conclude()
        : areKeys || struckCount <= TooMany * askedCount ? missed.Conclude(areKeys, areAllStruck: AreAllStruck)
        : MissReason.Various;
}
