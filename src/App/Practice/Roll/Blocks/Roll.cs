using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>
/// One block of the roll: a note, or notes that sound together. Near the time line it asks the engine to listen, and it shows the
/// grade. Blocks are pooled, so <see cref="Init"/> sets all that an earlier note may have changed.
/// </summary>
public sealed partial class Roll : VeskElement
{
    public const string Template = "roll";

    /// <summary>A block announces its arrival this far ahead of the time line.</summary>
    public const float ArrivalDistance = 18;

    const float NearMeasures = 1.25f;

    readonly HitMsg arrival;
    readonly RollNearTimeLineMessage approach;
    readonly RollHitMessage judged;
    readonly RollHitGuideButtonMessage settled;
    TablatureViewController tablatureVC = null!;
    bool isPartOfMoreRoll;
    bool isSendHitMsg;
    bool isNear;

    public Roll()
    {
        arrival = new(this);
        approach = new(this);
        judged = new(this);
        settled = new(this);
    }

    /// <summary>The note that the block serves or served last.</summary>
    public Note_Node note { get; private set; } = null!;

    public bool isInitialized { get; private set; }

    /// <summary>The blocks of notes that sound with this one without forming a chord.</summary>
    public List<Roll> moreRollList { get; } = new(5);

    /// <summary>
    /// A moment just after the block first reached the time line, where a guide can hold the song; 0 until then.
    /// </summary>
    public float playedTimeOnHit { get; private set; }

    public Node rollImageRTF => Node;

    internal List<LocusBall> Trail { get; } = new(40);

    bool isSkip => isPartOfMoreRoll || note.isResets;

    IRollSession Session => tablatureVC.Session;

    public void Init(TablatureViewController view, Note_Node note, float noteWidth, float notePosX)
    {
        tablatureVC = view;
        this.note = note;
        isInitialized = true;
        isPartOfMoreRoll = false;
        isNear = false;
        isDetected = false;
        isHit = false;
        playedTimeOnHit = 0;
        isSendHitMsg = notePosX >= view.timeLineToRollPosX;
        Array.Clear(midiNotes);
        ResetLook(noteWidth, notePosX);
        AddMidiNotes(note);
        SetFret();
        SetTechniques();
        foreach (var companion in note.samePosXNoteList)
            AddCompanion(companion);
        ArrangeStack();
        SetArticulations();
        ResetHitMarker();
        ShowStoredResult();
        MatchingEffect();
    }

    /// <summary>Returns the block to the pool, with all that hangs on it.</summary>
    public void Destroy()
    {
        if (!isInitialized)
            return;
        isInitialized = false;
        tablatureVC.Requests.Leave(this);
        tablatureVC.RemoveOne(this);
        foreach (var attached in moreRollList)
            attached.Destroy();
        moreRollList.Clear();
        ReturnAll(pointImags);
        ReturnAll(Trail);
        tablatureVC.Parts.Return(Node);
    }

    /// <summary>The block's frame; the roll calls it after it has moved.</summary>
    internal void Step()
    {
        var x = Node.X;
        var view = tablatureVC;
        var isAtLine = x <= view.timeLineToRollPosX + ArrivalDistance;
        isSendHitMsg |= !isAtLine;
        if (view.precisionWidth == 0)
            return;

        if (x > view.startDetectPosX)
        {
            RestoreColors();
            EndDetectNotes();
        }
        else if (x >= view.endDetectPosX && Session.IsPlaying())
        {
            if (!isDetected)
                StartDetectNotes();
            if (isAtLine && isSendHitMsg)
                Arrive();
        }
        else if (x < view.endDetectPosX && x + Node.Width < view.timeLineToRollPosX)
        {
            EndDetectNotes();
        }

        if (!note.isResets)
        {
            AnnounceApproach();
            Animate();
        }
        for (var i = 0; i < moreRollList.Count; i++)
            moreRollList[i].Step();
    }

    void Arrive()
    {
        isSendHitMsg = false;
        arrival.Send();
        if (note.isResets)
            return;
        OnRollHitTimeLine();
        playedTimeOnHit = tablatureVC.TimeAt(Node.X - ArrivalDistance) + 0.1f;
    }

    void AnnounceApproach()
    {
        var x = Node.X;
        var view = tablatureVC;
        if (isNear || x <= view.endDetectPosX || x > view.timeLineToRollPosX + NearMeasures * view.measureWidth)
            return;
        isNear = true;
        approach.Send();
    }

    void AddCompanion(Note_Node companion)
    {
        AddMidiNotes(companion);
        if (companion.IsPartOfLeftMute && (GlobalData.IsGuitar || companion.harmonyId < 0))
            SetLeftMute(companion);
        else if (companion.IsPartOfChord || companion.IsPartOfLeftMute)
            SetChord(companion, tablatureVC.musicData.harmonyList[companion.harmonyId]);
        else
            AddMoreRoll(tablatureVC.CreateRoll(companion, tablatureVC.WidthOf(companion), Node.X));
    }

    void AddMoreRoll(Roll attached)
    {
        attached.isPartOfMoreRoll = true;
        moreRollList.Add(attached);
    }

    void ReturnAll<T>(List<T> pieces) where T : Component
    {
        foreach (var piece in pieces)
            tablatureVC.Parts.Return(piece.Node);
        pieces.Clear();
    }
}
