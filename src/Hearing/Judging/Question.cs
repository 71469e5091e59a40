using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>
/// A request while it is open. It is posed on the controlling thread, which gives it all the room it needs, worked on by the
/// audio thread, and belongs to the controlling thread again once the judge has handed it back.
/// </summary>
abstract class Question
{
    const int MostAttacks = 8;
    const int FramesLookedBack = 80;
    const double LatestForHeldSong = 0.5;

    readonly Attack[] attacks = new Attack[MostAttacks];
    readonly List<int> pitches = new(NoteRequest.MostPitches);
    int attackCount;
    int pass;
    bool isHeld;
    long askedAt;

    public NoteRequest Request { get; private set; }

    /// <summary>What has been found so far, oldest first.</summary>
    public ReadOnlySpan<Attack> Attacks => attacks.AsSpan(0, attackCount);

    /// <summary>True once the window has passed and all of it has been examined.</summary>
    public bool IsOver { get; protected set; }

    /// <summary>One bit for each pitch class asked for; all bits when any stroke will do.</summary>
    public int PitchClasses { get; protected set; }

    /// <summary>The pitches that are asked for on this beat, as bits of the <see cref="Beginnings"/>.</summary>
    public long Company { get; private set; }

    public Attack? Answer { get; set; }

    protected bool IsUnlimited => Request.Window <= 0;

    /// <summary>Forgets all about its last request and takes up a new one.</summary>
    /// <param name="isSongHeld">The song waits for it.</param>
    public void Pose(NoteRequest request, int currentPass, bool isSongHeld)
    {
        pitches.Clear();
        for (var i = 0; i < request.Pitches.Count; i++)
            pitches.Add(request.Pitches[i]);
        Request = request with { Pitches = pitches };
        pass = currentPass;
        isHeld = isSongHeld;
        attackCount = 0;
        Answer = null;
        IsOver = false;
        PitchClasses = -1;
        Company = 0;
        foreach (var midi in pitches)
            Company |= Beginnings.BitOf(midi);
        Prepare(CollectionsMarshal.AsSpan(pitches));
    }

    /// <summary>Both are due on the same beat, like the notes of two hands.</summary>
    public void Join(Question other) => Company = other.Company |= Company;

    /// <summary>A request may come late, so one with a place in the song also looks into the past.</summary>
    public void Begin(Ear ear)
    {
        askedAt = ear.Listener.Count;
        BeginAt(askedAt / Listener.Hop - (Request.Time is null || IsUnlimited ? 0 : FramesLookedBack));
    }

    /// <summary>Examines what has been heard since the last call.</summary>
    public abstract void Listen(Ear ear);

    /// <summary>How late a note beginning at a sample would be, in real seconds; NaN while nothing played can count.</summary>
    public double Lateness(Ear ear, long sample)
    {
        if (Request.Time is not { } due)
            return IsUnlimited ? 0 : (double)(sample - askedAt) / Listener.Rate - Request.Window;
        var moment = ear.Timeline.AtHeard(sample);
        if (isHeld && moment.Pass == pass - 1 && moment.State == PlayState.Playing)
            return IsJustTooLate((moment.SongTime - due) / moment.Speed) ? 0 : double.NaN;
        var songTime = moment.SongTimeIn(pass);
        return double.IsNaN(songTime) ? double.NaN : moment.State switch
        {
            PlayState.Playing => (songTime - due) / moment.Speed,
            PlayState.Held => 0,
            _ => IsUnlimited ? 0 : double.NaN,
        };
    }

    public bool IsWithinWindow(double lateness) => IsUnlimited ? !double.IsNaN(lateness) : Math.Abs(lateness) <= Request.Window;

    /// <summary>Whether the song waits for the learner at a sample.</summary>
    public bool IsWaiting(Ear ear, long sample) => IsUnlimited || ear.Timeline.AtHeard(sample).State == PlayState.Held;

    public Verdict ToVerdict()
    {
        var onsetMs = (float)(1000 * (Answer?.Lateness ?? 0));
        Span<PitchVerdict> each = stackalloc PitchVerdict[pitches.Count];
        for (var i = 0; i < each.Length; i++)
            each[i] = Judge(pitches[i], onsetMs);
        return new Verdict(Request.Slot, Answer is not null, onsetMs, new PitchVerdicts(each));
    }

    /// <summary>
    /// Whoever struck the note after its window, but before the song was heard to go back to it, needn't strike it again.
    /// </summary>
    bool IsJustTooLate(double lateness) => lateness > Request.Window && lateness < LatestForHeldSong;

    protected abstract void Prepare(ReadOnlySpan<int> asked);

    protected abstract void BeginAt(long frame);

    protected virtual PitchVerdict Judge(int midi, float onsetMs) =>
        midi > 0 && Answer is not null ? new PitchVerdict(midi, true, onsetMs) : new PitchVerdict(midi, false, 0);

    /// <summary>Notes an attack; one found twice keeps the better score, and the oldest makes room.</summary>
    protected void Found(Attack attack)
    {
        if (attackCount > 0 && attacks[attackCount - 1].Overlaps(attack))
        {
            if (attack.Score > attacks[attackCount - 1].Score)
                attacks[attackCount - 1] = attack;
            return;
        }
        if (attackCount == MostAttacks)
            attacks.AsSpan(1, --attackCount).CopyTo(attacks);
        attacks[attackCount++] = attack;
    }
}
