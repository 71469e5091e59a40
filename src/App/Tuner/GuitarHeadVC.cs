namespace Vesk.App.Tuner;

/// <summary>
/// Decides which string is played. It searches until a few readings agree, then stays locked on that string, and lets its peg
/// count the readings that can be trusted. Pitches are MIDI numbers, 0 being none; distances are semitones.
/// </summary>
public sealed class GuitarHeadVC : Component
{
    const float accuracy = 0.15f;
    const float deltaMidi = 0.3f;
    const float Steady = 0.2f;
    const float Reach = 2.5f;
    const float SmallestFold = 5;
    const int minCounterSteps = 3;
    const int maxOutLoopNum = 6;
    const int LongestSlip = 8;
    const float Twelfth = 19.02f;
    const float LowG = 55;

    // What is added to a reading that has slipped to an overtone or below the note, in the order of trying.
    static readonly float[] Folds = [24, Twelfth, 12, -12, -Twelfth];

    Note? lastNote;
    int matchCounter;
    int loopNum;
    int outLoopNum;
    int slipsToOtherString;
    bool inLoop;
    float lastmidiPitch;

    /// <summary>The strings' notes, from the first string on.</summary>
    public IReadOnlyList<Note> notes => field ??= Node.GetAllBelow<Note>();

    public int notesCount => notes.Count;

    /// <summary>A ukulele's fourth string may be made for the G an octave below.</summary>
    public static bool IsLowG(float midiPitch) => !TunerManager.TunesGuitar && Math.Abs(midiPitch - LowG) < 0.5f;

    public bool GetTunerResult() => notes.All(note => note.isMatched);

    /// <summary>Takes a reading for whichever string it belongs to, and answers the string to show.</summary>
    public Note? MatchNotes(float midiPitch, float salience)
    {
        if (!inLoop)
            return JudgeMatchStatus(midiPitch, salience);
        var pitch = Fold(midiPitch);
        if (getCurrentPitch(pitch) is not { } candidate)
            return null;
        if (candidate != lastNote)
        {
            Log("error pitch", pitch, salience);
            lastNote?.getPitch = lastmidiPitch;
            return Reject() ? null : lastNote;
        }

        loopNum++;
        return Count(candidate, pitch, salience);
    }

    /// <summary>Takes a reading that counts only for the selected string, and answers the string that is played.</summary>
    public Note? MatchNotes(Note? note, float midiPitch, float salience)
    {
        if (note == null)
            return null;
        if (!inLoop)
            return JudgeMatchStatus(midiPitch, salience);
        var pitch = Fold(midiPitch);
        if (getCurrentPitch(pitch) is not { } candidate || candidate != lastNote)
            return Reject() ? null : lastNote;
        loopNum++;
        if (candidate == note)
            return Count(note, pitch, salience);

        MobileLogUtils.Log($"error pitch match targetMidi={note.midiPitch}&&match getPitch = {pitch}&& loopnum = {loopNum}");
        note.Select();
        candidate.getPitch = lastmidiPitch;
        Reject();
        return candidate;
    }

    /// <summary>The nearest string. Beyond the highest and the lowest string any distance will do.</summary>
    public Note? getCurrentPitch(float midiPitch)
    {
        if (midiPitch == 0)
            return null;
        var nearest = IsLowG(midiPitch) ? notes[^1] : Nearest(midiPitch);
        var isOuter = nearest == notes[0] || nearest == notes[^1] || !TunerManager.TunesGuitar && nearest == notes[2];
        if (!isOuter && Math.Abs(nearest.midiPitch - midiPitch) >= Reach)
            return null;
        nearest.getPitch = midiPitch;
        return nearest;
    }

    /// <summary>Ends the lock: what was played before belongs to no string any more.</summary>
    public void LetGo()
    {
        inLoop = false;
        lastNote = null;
        matchCounter = 0;
    }

    /// <summary>A lock outlives this, without its string, until its rejections end it.</summary>
    public void Reset()
    {
        lastNote = null;
        matchCounter = 0;
        foreach (var note in notes)
            note.ResetNote();
    }

    Note Nearest(float pitch)
    {
        var nearest = notes[0];
        for (var i = 1; i < notes.Count; i++)
        {
            if (Math.Abs(notes[i].midiPitch - pitch) < Math.Abs(nearest.midiPitch - pitch))
                nearest = notes[i];
        }
        return nearest;
    }

    Note? JudgeMatchStatus(float midiPitch, float salience)
    {
        var candidate = getCurrentPitch(midiPitch);
        matchCounter = midiPitch != 0 && Math.Abs(lastmidiPitch - midiPitch) < Steady ? matchCounter + 1 : 0;
        lastmidiPitch = midiPitch;
        if (matchCounter < minCounterSteps)
            return null;
        inLoop = true;
        lastNote = candidate;
        matchCounter = 0;
        loopNum = 0;
        outLoopNum = 0;
        slipsToOtherString = 0;
        MobileLogUtils.Log(
            $"judge success midiPitch = {midiPitch}&& single midiPitch = {candidate?.midiPitch}"
            + $"&& salience = {salience}&& matchcounter = 0");
        return candidate;
    }

    float Fold(float reading)
    {
        var pitch = reading;
        if (Math.Abs(lastmidiPitch - reading) > SmallestFold)
        {
            foreach (var fold in Folds)
                pitch += Math.Abs(lastmidiPitch - fold - pitch) < deltaMidi ? fold : 0;
        }

        // The guitar's B and high E are overtones of its low E and A. A slip that lasts is that other string being played.
        var isOtherString = pitch != reading && Math.Abs(Nearest(reading).midiPitch - reading) < Reach / 2;
        slipsToOtherString = isOtherString ? slipsToOtherString + 1 : 0;
        return slipsToOtherString > LongestSlip ? reading : pitch;
    }

    Note Count(Note note, float pitch, float salience)
    {
        if (Math.Abs(pitch - lastmidiPitch) > deltaMidi)
        {
            Log("out of bounds ", pitch, salience);
            note.getPitch = lastmidiPitch;
            Reject();
            return note;
        }

        Log("", pitch, salience);
        if (!note.IsLit)
            DimAll();
        note.EvalMatch(pitch, accuracy, loopNum);
        lastmidiPitch = pitch;
        return note;
    }

    void DimAll()
    {
        foreach (var lit in notes.Where(note => note.IsLit))
            lit.ResetNote();
    }

    /// <summary>True when this rejection has ended the lock.</summary>
    bool Reject()
    {
        if (++outLoopNum >= maxOutLoopNum)
        {
            inLoop = false;
            loopNum = 0;
        }
        return !inLoop;
    }

    void Log(string verdict, float pitch, float salience) => MobileLogUtils.Log(
        $"{verdict} match getPitch = {pitch}&& lastgetpitch = {lastmidiPitch}&& loopnum = {loopNum}&&salience = {salience}"
        + $"&& deltapitch = {Math.Abs(pitch - lastmidiPitch)}");
}
