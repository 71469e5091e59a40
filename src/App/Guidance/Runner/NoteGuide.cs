/*
 * Leads the learner through the first notes of a song by answering judgements as they arrive.
 * PracticeNoteGuideCoro resets the run's fields, registers for RollHitMessage and then polls each
 * frame, while OnRollHitTimeLineMessage judges the notes. A miss pauses the band and shows the
 * tip; a hit, or a tap seen through Runner.guideFlag, goes on through Pass, which also advances
 * noteIndex. Handler and coroutine share song, hitRoll, passed and isShow, so the reset must come
 * before the registration. Once the score panel is on top the guide is marked as done, but a
 * destroyed PracticeManager ends it without that.
 */
using System.Collections;
using Vesk.App.Practice;

namespace Vesk.App.Guidance;

/// <summary>The first song, note by note: the band waits at a missed note until it is played or its tip is tapped away.</summary>
public sealed class NoteGuide : GuidePart
{
    const int GuidedNotes = 6;
    const int TipSiblingIndex = 4;
    const float ShareTolerance = 0.03f;
    const float practiceG_PrimaryPlayTime = 0.18f;
    const float practiceG_IntermediatePlayTime = 0.14f;
    const float practiceU_PrimaryPlayTime = 0.1f;
    const float practiceU_IntermediatePlayTime = 0.07f;

    /// <summary>Counts the notes played and the tips dismissed in this run.</summary>
    public int recordOrder;

    PracticeManager? song;
    Roll? hitRoll;
    /// <summary>
    /// While set, hits still advance noteIndex, but the band isn't resumed and misses bring no tip.
    /// </summary>
    bool practicePause;
    /// <summary>
    /// True from a miss until its tip goes; only then may a tap leave out hitRoll.
    /// </summary>
    bool isShow;
    bool isRunGuided;
    bool isFirstHitLogged;

    // Blocks are pooled, so the last note that was passed is remembered by its values.
    (int NoteId, float Time)? passed;

    /// <summary>The note being guided, counted from 1.</summary>
    public int noteIndex { get; private set; } = 1;

    GuidanceTip Tip => Runner.guidanceTip;

    /// <summary>
    /// Forms the digit between "3043" and the note's number: guitar, not intermediate, third note
    /// gives text "304313".
    /// </summary>
    static string HintGroup => (GlobalData.CurrentInstrument, GlobalData.IsIntermediate) switch
    {
        (Instrument.Guitar, false) => "1",
        (Instrument.Guitar, true) => "2",
        (Instrument.Ukulele, false) => "3",
        (Instrument.Ukulele, true) => "4",
        _ => "",
    };

    /// <summary>The share of the song within which a run must begin to be guided.</summary>
    public static float GetPracticeGuidePlayTime() => (GlobalData.IsGuitar, GlobalData.IsIntermediate) switch
    {
        (true, false) => practiceG_PrimaryPlayTime,
        (true, true) => practiceG_IntermediatePlayTime,
        (false, false) => practiceU_PrimaryPlayTime,
        (false, true) => practiceU_IntermediatePlayTime,
    };

    public void PracticePanelGuide1(PracticeManager practiceManager) => Runner.StartRoutine(BeginNoteGuide(practiceManager));

    /// <param name="firstNote">Counted from 1.</param>
    public void PracticeNoteGuide(PracticeManager practiceManager, int firstNote = 1)
    {
        TeacherHelp.BeginFunnels("第一首歌曲导航");
        // A former run must end first, since two would share and overwrite the same fields.
        Runner.StopAllRoutines();
        Runner.StartRoutine(PracticeNoteGuideCoro(practiceManager, firstNote));
    }

    public void PracticeGuidePause()
    {
        practicePause = true;
        Tip.StopTheClick();
    }

    public void PracticeGuideActivate()
    {
        practicePause = false;
        Tip.StartTheClick();
    }

    public void ResetRecordOrder() => recordOrder = 0;

    /// <summary>Stops the note guide alone.</summary>
    public void QuitNoteGuide()
    {
        // Stops this one coroutine by its method's name, so other routines on the runner go on.
        // Stopping it doesn't unregister the listener, hence the next call.
        Runner.StopRoutine(nameof(PracticeNoteGuideCoro));
        StopHearingNotes();
        Logger.Log("login", "关闭音符导航协程并且清除message");
    }

    public void OnRollHitTimeLineMessage(Message message)
    {
        var roll = ((RollHitMessage)message).hitRoll;
        if (song is null || !IsGuidedRun(song, roll) || roll.note.noteId == passed?.NoteId)
            return;

        // From the seventh note on, hits and misses alike just pass: no pause, no tip, and
        // recordOrder stays as it is.
        if (noteIndex > GuidedNotes)
            Pass(song, roll);
        else if (roll.isHit ? OnPlayed(song, roll) : OnMissed(song, roll))
            NoteHit(roll, roll.isHit);
    }

    public void NoteHit(Roll roll, bool isHit)
    {
        // Kept for SkipNote, which must leave out this very note if the tip is tapped away.
        hitRoll = roll;
        if (!isHit)
        {
            isShow = true;
            Tip.UpdateText(StrRes.GetText($"3043{HintGroup}{noteIndex}"), noteIndex);
            return;
        }

        if (isShow)
            Tip.HideEffect(false);
        else
            Tip.Hide();
        isShow = false;
        Runner.NoInstrument.Withdraw();
    }

    /// <summary>
    /// Needed on every way out, because the registration outlives the coroutine that made it.
    /// </summary>
    public void StopHearingNotes() => MessageManager.RemoveMessage(typeof(RollHitMessage), OnRollHitTimeLineMessage);

    protected override void OnDestroy() => StopHearingNotes();

    /// <summary>
    /// Nothing may be added after the call: PracticeNoteGuide stops all the runner's routines, and
    /// this is one of them.
    /// </summary>
    IEnumerator BeginNoteGuide(PracticeManager practiceManager)
    {
        yield return null;
        PracticeNoteGuide(practiceManager);
    }

    IEnumerator PracticeNoteGuideCoro(PracticeManager practiceManager, int firstNote)
    {
        Logger.Log("login", nameof(PracticeNoteGuideCoro));
        // StopAllRoutines ends an earlier run but leaves its listener registered, so it is removed
        // before being registered again below.
        StopHearingNotes();
        song = practiceManager;
        hitRoll = null;
        passed = null;
        noteIndex = firstNote;
        recordOrder = 0;
        // Clearing guideFlag keeps an older tap from skipping the first note of this run.
        Runner.guideFlag = practicePause = isShow = isRunGuided = isFirstHitLogged = false;
        Tip.Node.SetParent(practiceManager.Node);
        Tip.Node.SiblingIndex = TipSiblingIndex;
        Tip.Begin(practiceManager);
        yield return Wait.Seconds(0.1);

        MessageManager.RegisterMessage(typeof(RollHitMessage), OnRollHitTimeLineMessage);
        while (!practiceManager.IsDestroyed && !app.canvasManager.CheckTopPanel(VeskPanel.ScorePanel))
        {
            if (Runner.guideFlag)
                SkipNote(practiceManager);
            yield return null;
        }

        // A song that was left early has a destroyed manager and so isn't recorded as finished.
        if (!practiceManager.IsDestroyed)
            CompleteNoteGuide(practiceManager);
        Runner.TerminationGuide();
    }

    static void CompleteNoteGuide(PracticeManager practiceManager)
    {
        practiceManager.Guides.haveGuide = false;
        SongGuideFunnels.SendFinished();
        GuideManager.SetPractice();
        GuideItem.SendGuideLog("DiscNavigation_end");
    }

    // While the band waits, the engine stays silent until the note is played; so the guide goes on in its place.
    void SkipNote(PracticeManager practiceManager)
    {
        Tip.Hide();
        Runner.guideFlag = false;
        // Without a missed note on show, a tap only hides the tip; noteIndex stays, and the band
        // isn't told to play.
        if (isShow && hitRoll != null)
        {
            hitRoll.LeaveOut();
            Pass(practiceManager, hitRoll);
        }
        isShow = false;
    }

    /// <summary>The first judgement of a run decides. One from the first note is guided however long the lead-in.</summary>
    bool IsGuidedRun(PracticeManager practiceManager, Roll roll)
    {
        // While GetPractice holds, no song but the first is guided; afterwards this check lets any
        // song through.
        if (GuideManager.GetPractice() && !practiceManager.Guides.IsFirstSong)
            return false;
        // The assignment makes a yes stick for the whole run. For guitar below intermediate the
        // limit is 0.18 + 0.03 = 0.21: in a song of 100 s a first judgement at 20 s starts the
        // guide, and one at 30 s doesn't, unless it is the first note.
        return isRunGuided = isRunGuided
            || roll.note == practiceManager.Guides.FirstNote
            || roll.playedTimeOnHit / practiceManager.songLengthInSeconds <= GetPracticeGuidePlayTime() + ShareTolerance;
    }

    void Pass(PracticeManager practiceManager, Roll roll)
    {
        practiceManager.PlayForGuide();
        // The id drops a repeated report of this note; the time lets OnMissed ignore others that
        // sound with it.
        passed = (roll.note.noteId, roll.playedTimeOnHit);
        noteIndex++;
    }

    /// <returns>Whether the tip is to follow.</returns>
    bool OnPlayed(PracticeManager practiceManager, Roll roll)
    {
        if (practicePause)
        {
            noteIndex++;
            roll.EndDetectNotes();
            return true;
        }

        Pass(practiceManager, roll);
        // Also read by NoInstrument, which asks about the instrument only while this is 0.
        recordOrder++;
        if (!isFirstHitLogged && GuideManager.GetPractice())
        {
            isFirstHitLogged = true;
            GuideItem.SendGuideLog($"DiscNavigation-{recordOrder}");
        }
        return true;
    }

    /// <inheritdoc cref="OnPlayed"/>
    bool OnMissed(PracticeManager practiceManager, Roll roll)
    {
        roll.EndDetectNotes();
        roll.NotShowResultOnGuide();
        // Notes at the same time as the passed one, or earlier, don't stop the band again: after a
        // pass at 12.5 s a miss at 12.5 is ignored, one at 13 pauses. With nothing passed yet the
        // comparison with null is false, so the first miss counts.
        if (practicePause || roll.playedTimeOnHit == 0 || passed?.Time >= roll.playedTimeOnHit)
            return false;
        practiceManager.PauseForGuide(roll.playedTimeOnHit);
        if (recordOrder == 0)
            Runner.NoInstrument.AskLater(practiceManager);
        return true;
    }
}
