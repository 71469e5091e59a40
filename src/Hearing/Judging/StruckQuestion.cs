using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>
/// Looks for plucked or struck notes. A quick look answers within 60 ms; what it would leave to become a miss gets a careful
/// look, which hears 70 ms more.
/// </summary>
sealed class StruckQuestion : Question
{
    const int StrumFrames = 24;
    const int PatientStrumFrames = 44;

    // Two hands on a keyboard that are further apart than this are no chord for the nets.
    const int HandsApartFrames = 12;
    const int FramesToSettle = 2;
    const double Slack = 0.012;
    const float WorthAnotherLook = -5;
    const float WorthAnotherLookIfWide = -12;
    const int UsualStrings = 6;
    const int Kept = 128;

    // The log-odds that are asked for. Chords get off more lightly, for the nets have met far more fumbled ones than there are.
    const float NoteBar = 0.5f;
    const float ChordBar = 0;

    // Before the attack's own frame less of it has been heard than there is time for.
    const float DoubtWhenEarly = 2;
    const float DoubtWhenStopped = 4;

    // Log-odds by which the chord net's answer about a finger that slipped lies lower than the one about a single wrong note.
    const float SlipBonus = 4.5f;

    // A strum may end with a wrong string after all that are asked for. So a quick answer to a chord waits until no finger can
    // have slipped or the strum seems over, which is taken for true the sooner the surer the chord is. A careful one can afford
    // to look at what sounds after the strum.
    const float NoSlip = -3;
    const float PerhapsSlip = 2;

    // Log-odds from which on a finger counts as slipped after the longest wait, when another string may still follow.
    const float PerhapsSlipAtLength = 0.7f;
    const float LeastSure = 1;
    const float SurePerFrame = 3.3f;
    const int LongestWait = 4;
    const int FramesInDoubt = 10;
    const int FramesToFinish = 5;

    // Frames before that of a careful look. The new tones cover a string that began then by the end of the look: enough to
    // doubt the lowest one.
    const int FramesBeforeCovered = 9;

    // A lower note's level against the right one's.
    const float PerhapsLower = 0.7f;
    const float SurelyLower = 2;

    readonly List<ExpectedNote> room = [.. Enumerable.Range(0, UsualStrings).Select(_ => new ExpectedNote())];
    readonly bool[] chances = new bool[Kept];
    readonly RolledChord roll = new();
    readonly LooseStrum loose = new();
    int noteCount;
    long quickFrame;
    long carefulFrame;
    long slipFrame;
    long spoiltFrame;
    float mostSlip;
    (long Frame, Opinion Opinion)? peak;
    (long Frame, Opinion Opinion)? early;
    (long Frame, Opinion Opinion, int? Louder)? waiting;
    (long Frame, Opinion Opinion)? doubtful;

    ReadOnlySpan<ExpectedNote> Notes => CollectionsMarshal.AsSpan(room)[..noteCount];

    bool AnyStroke => Request.Technique is Technique.Percussive or Technique.Muted;

    bool IsRolled => Request.Rolled && Notes.Length > 1;

    double Deadline => Request.Window + Slack + Listener.FrameSeconds * (
        IsRolled ? RolledChord.MostFrames : Notes.Length > 1 ? StrumFrames : 0);

    public override void Listen(Ear ear)
    {
        while (ear.Spectra.Cover(quickFrame, careful: false))
        {
            ListenQuickly(ear, quickFrame++);
            while (carefulFrame < quickFrame && (!HasChance(carefulFrame) || ear.Spectra.Cover(carefulFrame, careful: true)))
                ListenCarefully(ear, carefulFrame++);
        }
        if (IsRolled && roll.Listen(ear, quickFrame, Notes) is (var first, var last))
            Find(ear, first, new Opinion(1, 0, last - first));
    }

    protected override void Prepare(ReadOnlySpan<int> asked)
    {
        Span<int> chord = stackalloc int[asked.Length];
        roll.Forget();
        loose.Expect(asked, Request.OpenStrings);
        noteCount = 0;
        peak = null;
        early = null;
        waiting = null;
        doubtful = null;
        PitchClasses = AnyStroke ? -1 : 0;
        slipFrame = -FramesInDoubt;
        spoiltFrame = -StrumFrames;
        foreach (var midi in asked)
        {
            if (!AnyStroke && midi is > 0 and <= Pitch.HighestMidi && !chord.Contains(midi))
                chord[noteCount++] = midi;
        }
        while (room.Count < noteCount)
            room.Add(new ExpectedNote());
        for (var i = 0; i < noteCount; i++)
        {
            var slips = Request.OpenStrings is { } open ? Slips.Of(chord[i], asked, open) : Slips.Usual;
            room[i].Expect(chord[i], chord[..noteCount], slips);
            PitchClasses |= 1 << chord[i] % 12;
        }
    }

    protected override void BeginAt(long frame) => quickFrame = carefulFrame = frame;

    protected override PitchVerdict Judge(int midi, float onsetMs)
    {
        foreach (var note in Notes)
        {
            if (Answer is null && Notes.Length > 1 && note.Target.Midi == midi && note.HeardLateness is { } lateness)
                return new PitchVerdict(midi, true, (float)(1000 * lateness));
        }
        return base.Judge(midi, onsetMs);
    }

    ref bool HasChance(long frame) => ref chances[frame & (Kept - 1)];

    void ListenQuickly(Ear ear, long frame)
    {
        var lateness = Lateness(ear, frame * Listener.Hop);
        var counts = IsUnlimited ? !double.IsNaN(lateness) : lateness >= -Request.Window - Slack && lateness <= Deadline;
        if (counts && Request.Technique == Technique.Plain)
            ear.Tuning.Learn(frame, Notes);
        var opinion = counts ? ear.Weigh(frame, Notes, careful: false, lateness) : Opinion.None;
        HasChance(frame) = opinion.Score > (loose.MayBeWide ? WorthAnotherLookIfWide : WorthAnotherLook);
        if (counts && AnyStroke)
        {
            var rise = ear.Stroke(frame);
            if (rise > 0 && rise >= ear.Stroke(frame + 1))
                Report(ear, frame + 1, new Opinion(rise, 0, 0));
        }
        var doubt = opinion.Last > 1 ? DoubtWhenEarly : 0;
        Consider(ear, frame, opinion with { Score = opinion.Score - doubt }, careful: false);
        AnswerEarly(ear, frame, opinion);
        if (counts && Notes.Length > 1 && IsWaiting(ear, frame * Listener.Hop)
            && StrumUpTo(frame) is (var first, var last, Missing: 0)
            && last - first > (Request.Accompanied ? HandsApartFrames : StrumFrames))
        {
            Report(ear, frame, new Opinion(1, first - frame, last - frame));
        }
    }

    void ListenCarefully(Ear ear, long frame)
    {
        var lateness = Lateness(ear, frame * Listener.Hop);
        var opinion = HasChance(frame) ? ear.Weigh(frame, Notes, careful: true, lateness) : Opinion.None;
        if (loose.MayBeWide && HasChance(frame))
            opinion = loose.Widen(ear, frame, Notes, opinion);
        if (opinion.Score > (peak?.Opinion.Score ?? WorthAnotherLook))
        {
            peak = (frame, opinion);
        }
        else if (peak is { } top && frame >= top.Frame + FramesToSettle
            && ear.Spectra.Cover(top.Frame + FramesToSettle, careful: true))
        {
            Settle(ear, top.Frame, top.Opinion);
            peak = null;
        }
        if (waiting is (var start, var heard, var louder) && ear.OtherStrings.CoverGraze(start))
        {
            if (!IsSwept(ear, start, isLastLook: true)
                && !(louder is { } other && ear.OtherStrings.IsGrazed(start, Notes[0].Target.Midi, other)))
            {
                Report(ear, start, heard);
            }
            waiting = null;
        }
        if (doubtful is (var last, var chord) && ear.NewTones.Cover(last))
        {
            var first = last + (long)chord.First;
            if (ear.HasSlipped(first, last, Notes) || IsLower(ear, first, last, SurelyLower))
                spoiltFrame = last;
            else
                Report(ear, last, chord);
            doubtful = null;
        }
        IsOver |= !IsUnlimited && lateness > Deadline && peak is null && waiting is null && doubtful is null;
    }

    /// <summary>
    /// While the song waits, a beginner may take longer over the strings than any strum that the nets know, so each pitch class
    /// has to be heard, but for one that a quick strum has left out. A keyboard's keys all have to.
    /// </summary>
    bool IsWhole(Ear ear, long frame, bool careful)
    {
        if (Notes.Length < 2 || !Request.Accompanied && !IsWaiting(ear, frame * Listener.Hop))
            return true;
        var (first, last, missing) = StrumUpTo(frame);
        return missing == 0 || careful && !Request.Accompanied && Notes.Length > 2
            && BitOperations.IsPow2(missing) && last - first <= FramesToSettle;
    }

    /// <summary>When the strings were heard lately, and which pitch classes were not.</summary>
    (long First, long Last, int Missing) StrumUpTo(long frame)
    {
        var first = long.MaxValue;
        var last = long.MinValue;
        var missing = PitchClasses;
        foreach (var note in Notes)
        {
            var heard = Request.Accompanied ? note.LastHeard : note.LastSurelyHeard;
            if (heard < frame - PatientStrumFrames)
                continue;
            first = Math.Min(first, heard);
            last = Math.Max(last, heard);
            missing &= ~(1 << note.Target.Midi % 12);
        }
        return (first, last, missing);
    }

    /// <summary>What a careful look leaves of a chord may still be a strum that isn't played to the letter.</summary>
    void Settle(Ear ear, long frame, Opinion opinion)
    {
        var mayLackOne = Notes.Length > 2 && opinion.Score <= ChordBar && !Request.Accompanied && !IsWaiting(ear, frame * Listener.Hop);
        if ((mayLackOne ? loose.LeaveOneOut(ear, frame, Notes, opinion) : opinion) is { } settled)
            Consider(ear, frame, settled, careful: true);
        else
            spoiltFrame = frame;
    }

    void Consider(Ear ear, long frame, Opinion opinion, bool careful)
    {
        var margin = opinion.Score - (Notes.Length > 1 ? ChordBar : NoteBar);
        for (var i = 0; i < Notes.Length && margin > 0; i++)
        {
            var doubt = ear.EchoDoubt(frame, Notes[i].Target) + (ear.IsStopped(frame, Notes[i].Target) ? DoubtWhenStopped : 0);
            margin -= doubt / Notes.Length;
        }
        if (margin <= 0 || !IsWhole(ear, frame, careful))
            return;
        var answer = opinion with { Score = margin };
        if (Notes.Length > 1)
            AnswerChord(ear, frame, answer, careful);
        else
            AnswerNote(ear, frame, answer, careful);
    }

    /// <summary>
    /// A quick look leaves a note to a careful one when others begin beside it, and that waits for what may still follow.
    /// </summary>
    void AnswerNote(Ear ear, long frame, Opinion answer, bool careful)
    {
        var midi = Notes[0].Target.Midi;
        var others = ear.OtherStrings;
        var isAlone = Request.Accompanied ? others.IsFreeKey(frame, midi, Company) : others.IsAlone(frame);
        if (!careful && !isAlone || careful && IsSwept(ear, frame, isLastLook: Request.Accompanied))
            return;
        if (isAlone || Request.Accompanied)
            Report(ear, frame, answer);
        else
            waiting = (frame, answer, others.Louder(frame, midi));
    }

    bool IsSwept(Ear ear, long frame, bool isLastLook) => Request.Accompanied
        ? ear.OtherStrings.AreUnderHand(frame, Notes[0].Target.Midi, Company)
        : ear.OtherStrings.AreSwept(frame, isLastLook);

    /// <summary>A string that was wrong may no longer be heard well at the strum's end, but has spoilt it.</summary>
    void AnswerChord(Ear ear, long frame, Opinion answer, bool careful)
    {
        if (frame < spoiltFrame + StrumFrames)
            return;
        if (!careful)
            early ??= frame < slipFrame + FramesInDoubt ? null : (frame, answer);
        else if (answer.IsDoubtful || MayHaveSlipped(ear, frame) || frame < slipFrame + FramesInDoubt && MayBeLower(ear, frame, answer))
            doubtful ??= (frame, answer);
        else
            Report(ear, frame, answer);
    }

    bool MayBeLower(Ear ear, long frame, Opinion answer) =>
        IsLower(ear, frame + (long)answer.First, frame - FramesBeforeCovered, PerhapsLower);

    /// <summary>Only of all strings of a guitar can the lowest be told so: below fewer ones others may sound as well.</summary>
    bool IsLower(Ear ear, long first, long last, float least) =>
        !Request.Accompanied && Notes.Length == UsualStrings && ear.IsLower(first, last, Notes, least);

    bool MayHaveSlipped(Ear ear, long frame) =>
        ear.SlipOdds(frame + FramesToSettle, Notes, careful: true) > Ear.PerhapsSlip
        || ear.SlipOdds(frame + FramesToFinish, Notes, careful: false) > Ear.PerhapsSlip;

    /// <summary>Answers to a chord that a quick look has heard, or leaves it to a careful one.</summary>
    void AnswerEarly(Ear ear, long frame, Opinion now)
    {
        if (early is not { } chord)
            return;
        var slip = Math.Max(now.Slip + SlipBonus, ear.SlipOdds(frame, Notes, careful: false));
        mostSlip = frame == chord.Frame ? slip : Math.Max(mostSlip, slip);
        if (slip > NoSlip && now.Last > (now.Score - LeastSure) / SurePerFrame && frame < chord.Frame + LongestWait)
            return;
        if (mostSlip > (frame < chord.Frame + LongestWait ? PerhapsSlip : PerhapsSlipAtLength))
            slipFrame = frame;
        else
            Report(ear, chord.Frame, chord.Opinion);
        early = null;
    }

    void Report(Ear ear, long frame, Opinion opinion)
    {
        if (IsRolled)
            roll.Strum = (frame + (long)opinion.First, frame + (long)opinion.Last);
        else
            Find(ear, frame, opinion);
    }

    /// <summary>The treble tells an onset more exactly than the nets, if it is the same one.</summary>
    void Find(Ear ear, long frame, Opinion opinion)
    {
        var first = frame * Listener.Hop + (long)(opinion.First * Listener.Hop);
        var last = frame * Listener.Hop + (long)(opinion.Last * Listener.Hop);
        var exact = ear.Onset(frame + (long)MathF.Round(opinion.First)) ?? first;
        var onset = AnyStroke || Math.Abs(exact - first) < Listener.Hop ? exact : first;
        var lateness = Lateness(ear, onset);

        // A note right at the start of a song may be placed a sample before it.
        if (double.IsNaN(lateness))
            lateness = Lateness(ear, frame * Listener.Hop);
        if (IsWithinWindow(lateness))
            Found(new Attack(onset, Math.Max(onset, last), lateness, opinion.Score));
    }
}
