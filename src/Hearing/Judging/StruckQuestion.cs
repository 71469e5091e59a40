using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>
/// Looks for plucked or struck notes. The quick net reports what is beyond doubt at once; the careful net, which hears
/// 70 ms more, looks again wherever the quick one saw a chance.
/// </summary>
sealed class StruckQuestion : Question
{
    const int StrumFrames = 16;
    const int PatientStrumFrames = 44;
    const int FramesToSettle = 2;
    const double Slack = 0.012;
    const int RivalStep = 3;
    const float BeyondDoubt = 2.5f;
    const float DoubtWithoutPick = 2.5f;
    const float WorthNoting = -2;
    const float Cap = 9;
    const int UsualStrings = 6;

    readonly List<ExpectedNote> room = [.. Enumerable.Range(0, UsualStrings).Select(_ => new ExpectedNote())];
    int noteCount;
    long quickFrame;
    long carefulFrame;
    long lastChance;
    (long Frame, float Score)? peak;

    ReadOnlySpan<ExpectedNote> Notes => CollectionsMarshal.AsSpan(room)[..noteCount];

    bool AnyStroke => Request.Technique is Technique.Percussive or Technique.Muted;

    double Deadline => Request.Window + Slack + (Notes.Length < 2 ? 0 : StrumFrames * Listener.FrameSeconds);

    public override void Listen(Ear ear)
    {
        while (ear.Features.CanDescribeQuickly(quickFrame))
            ListenQuickly(ear, quickFrame++);
        while (carefulFrame < quickFrame && (carefulFrame > lastChance || ear.Features.CanDescribeCarefully(carefulFrame)))
            ListenCarefully(ear, carefulFrame++);
    }

    public override void LearnFromAnswer(Ear ear, Attack answer)
    {
        var frame = answer.LastSample / Listener.Hop;
        if (Notes.Length > 0 && Request.Technique == Technique.Plain && ear.Features.CanDescribeQuickly(frame - 1))
            ear.Tuning.Learn(frame - 1, Notes[^1].Target);
    }

    protected override void Prepare(ReadOnlySpan<int> asked)
    {
        Span<int> chord = stackalloc int[asked.Length];
        (noteCount, lastChance, peak, PitchClasses) = (0, long.MinValue, null, AnyStroke ? -1 : 0);
        foreach (var midi in asked)
            if (!AnyStroke && midi is > 0 and <= Pitch.HighestMidi && !chord.Contains(midi))
                chord[noteCount++] = midi;
        while (room.Count < noteCount)
            room.Add(new ExpectedNote());
        for (var i = 0; i < noteCount; i++)
        {
            room[i].Expect(chord[i], chord[..noteCount], Request.Technique);
            PitchClasses |= 1 << chord[i] % 12;
        }
    }

    protected override void BeginAt(long frame) => quickFrame = carefulFrame = frame;

    protected override PitchVerdict Judge(int midi, float onsetMs)
    {
        foreach (var note in Notes)
            if (Answer is null && Notes.Length > 1 && note.Target.Midi == midi && note.HeardLateness is { } lateness)
                return new PitchVerdict(midi, true, (float)(1000 * lateness));
        return base.Judge(midi, onsetMs);
    }

    int Spread(Ear ear, long frame) =>
        Notes.Length < 2 ? 0 : IsWaiting(ear, frame * Listener.Hop) ? PatientStrumFrames : StrumFrames;

    void ListenQuickly(Ear ear, long frame)
    {
        var lateness = Lateness(ear, frame * Listener.Hop);
        var counts = IsUnlimited ? !double.IsNaN(lateness) : lateness >= -Request.Window - Slack && lateness <= Deadline;
        foreach (var note in Notes)
        {
            note.Quick[frame] = counts ? ear.Quickly(frame, note.Target) : Curve.Never;
            if (note.Quick[frame] > Ear.Hopeless)
                lastChance = frame;
        }
        if (!counts)
            return;
        if (AnyStroke && ear.Stroke(frame) is > 0 and var rise && rise >= ear.Stroke(frame + 1))
            Report(ear, frame + 1, frame + 1, rise);
        else if (Score(ear, frame, careful: false) > BeyondDoubt)
            Examine(ear, frame, careful: false);
    }

    void ListenCarefully(Ear ear, long frame)
    {
        var lateness = Lateness(ear, frame * Listener.Hop);
        foreach (var note in Notes)
        {
            note.Careful[frame] = note.Quick[frame] > Ear.Hopeless ? ear.Carefully(frame, note.Target) : Curve.Never;
            note.Remember(frame, lateness);
        }

        var score = Score(ear, frame, careful: true);
        if (score > (peak?.Score ?? WorthNoting))
            peak = (frame, score);
        else if (peak is { } top && frame >= top.Frame + FramesToSettle)
        {
            Examine(ear, top.Frame, careful: true);
            peak = null;
        }
        IsOver |= !IsUnlimited && lateness > Deadline && peak is null;
    }

    /// <summary>
    /// A chord is as good as its weakest pitch class: a string that doubles another cannot be told from it, and may be missed
    /// by the strum. Once all is heard, strong strings make up a little for a weak one.
    /// </summary>
    float Score(Ear ear, long frame, bool careful)
    {
        if (Notes.Length == 0)
            return Curve.Never;
        Span<float> classes = stackalloc float[12];
        classes.Fill(Curve.Never);
        var spread = Spread(ear, frame);
        var sum = 0f;
        foreach (var note in Notes)
        {
            var curve = note.CurveOf(careful);
            var best = Math.Clamp(curve[curve.Best(frame - spread, frame)], -Cap, Cap);
            classes[note.Target.Midi % 12] = Math.Max(classes[note.Target.Midi % 12], best);
            sum += best;
        }
        var weakest = Cap;
        foreach (var note in Notes)
            weakest = Math.Min(weakest, classes[note.Target.Midi % 12]);
        return Math.Min(weakest + (careful ? 1 : 0), (sum / Notes.Length + weakest) / 2);
    }

    /// <summary>
    /// Finds the first and last string of what ends at a frame, and asks whether other notes explain it better.
    /// </summary>
    void Examine(Ear ear, long frame, bool careful)
    {
        var spread = Spread(ear, frame);
        var (first, last, echoDoubt) = (frame, long.MinValue, 0f);
        foreach (var note in Notes)
        {
            var curve = note.CurveOf(careful);
            var best = curve.Best(frame - spread, frame);
            if (curve[best] > 0 || Notes.Length == 1)
                (first, last) = (Math.Min(first, best), Math.Max(last, best));
            echoDoubt += ear.EchoDoubt(best, note.Target) / Notes.Length;
        }
        var score = Score(ear, frame, careful) - RivalDoubt(ear, first, frame, careful) - echoDoubt;

        // Without the pick's noise it may be a bend or a slide on its way to another fret.
        if (Notes.Length == 1 && ear.Onset(first) is null)
            score -= DoubtWithoutPick;
        if (careful || score > BeyondDoubt)
            Report(ear, first, Math.Max(first, last), score);
    }

    /// <summary>A chord's wrong string may come at any moment of the strum, also after all the right ones.</summary>
    float RivalDoubt(Ear ear, long first, long frame, bool careful)
    {
        var (from, to) = Notes.Length == 1 ? (frame, frame) : (first - RivalStep, quickFrame - 1);
        var doubt = 0f;
        for (var at = to; at >= from; at -= RivalStep)
            foreach (var note in Notes)
                doubt = Math.Max(doubt, note.Doubt(ear, at, careful && at <= frame + FramesToSettle));
        return doubt;
    }

    void Report(Ear ear, long firstFrame, long lastFrame, float score)
    {
        var onset = ear.Onset(firstFrame) ?? firstFrame * Listener.Hop;
        var lateness = Lateness(ear, onset);

        // A note right at the start of a song may be placed a sample before it.
        if (double.IsNaN(lateness))
            lateness = Lateness(ear, firstFrame * Listener.Hop);
        if (IsWithinWindow(lateness))
            Found(new Attack(onset, Math.Max(onset, lastFrame * Listener.Hop), lateness, score));
    }
}
