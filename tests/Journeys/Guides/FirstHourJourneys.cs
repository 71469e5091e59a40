/*
 * Walks a new learner through the opening lessons: a video, the first song with its tuner and note
 * guide, another video and a second song, then back through the panels to the next course. The
 * Manner decides how each guide is answered, and every manner must arrive. Tune, PlayNoteByNote
 * and FinishSong belong to the first song and must run in that order, since each starts on the
 * screen that the one before has left. StartLesson expects the course board.
 */
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>From an empty data folder to the second course, with nothing but taps and notes into the microphone.</summary>
public sealed class FirstHourJourneys : Journey
{
    /// <summary>
    /// So many notes hold the band in the first song; FinishSong plays on from there.
    /// </summary>
    const int GuidedNotes = 6;

    /// <summary>
    /// Obeying means watching videos to their end, while the other two press Escape. Those who play
    /// wrongly still give the right note afterwards, so that the guide can end.
    /// </summary>
    public enum Manner
    {
        DoesAsAsked,
        TapsGuidesAway,
        PlaysWrongNotes,
    }

    PracticeManager Song => App.Song;

    [Theory]
    [InlineData(Instrument.Guitar, Manner.DoesAsAsked)]
    [InlineData(Instrument.Ukulele, Manner.DoesAsAsked)]
    [InlineData(Instrument.Guitar, Manner.TapsGuidesAway)]
    [InlineData(Instrument.Ukulele, Manner.TapsGuidesAway)]
    [InlineData(Instrument.Guitar, Manner.PlaysWrongNotes)]
    [InlineData(Instrument.Ukulele, Manner.PlaysWrongNotes)]
    public void A_newcomer_reaches_the_second_course(Instrument instrument, Manner manner)
    {
        App.SignIn(instrument, withGuides: true);
        Do("wait GuideClickButton", "tap GuideClickButton", "wait StudyCoursePanel");
        WatchVideo(0, manner);

        StartLesson(1);
        Do("tap ok", "tap Allow", "wait LatencyMeasurePanel", "tap \"跳过\"", "tap TunerButton/Face", "wait TunerPanel");
        Tune(instrument, manner);
        PlayNoteByNote(manner);
        FinishSong(manner);
        Assert.False(GuideManager.GetPractice());
        // Skipping the tuner leaves its guide pending; tuning the strings completes it. The note
        // guide counts as done in either case.
        Assert.Equal(manner == Manner.TapsGuidesAway, GuideManager.GetTuner());

        WatchVideo(2, manner);
        StartLesson(3);
        FinishSong(manner);

        Do("""
            wait StudyCoursePanel
            run 6
            tap BackButton
            wait StudyPlanPanel
            run 1
            tap StudyPlanPanel/BackButton
            wait GiftBagPanel
            run 1
            tap _CloseButton
            run 1
            tap _Pivots/1
            wait StudyCoursePanel
            """);
        Assert.Equal(1, App.Playground.CourseIndex);
        Assert.False(VeskApplication.instance.guideManager.IsGuideItemExist);
    }

    void StartLesson(int lesson)
    {
        Do("wait StudyCoursePanel", "run 6");

        // After a video the board stays where it is, with the next card peeping in at the right.
        if (App.Playground.GetLessonData()!.order < lesson)
            Do("tap 1750,400", "run 1");
        App.Tap($"lesson{lesson}/EntryItem");
    }

    void WatchVideo(int lesson, Manner manner)
    {
        StartLesson(lesson);
        Do("wait FullScreenVideo", "run 1");
        // A watched video has 120 s to close by itself.
        Do(manner == Manner.DoesAsAsked ? "gone FullScreenVideo 120" : "key Escape");
    }

    void Tune(Instrument instrument, Manner manner)
    {
        if (manner == Manner.TapsGuidesAway)
        {
            App.Tap("SkipTuner");
            return;
        }

        App.Run(2);
        foreach (var midi in instrument == Instrument.Guitar ? [40, 45, 50, 55, 59, 64] : new[] { 67, 60, 64, 69 })
        {
            if (manner == Manner.PlaysWrongNotes)
                App.Pluck(midi, -35, 2.5);
            // Checked before each string, so the guide may not count as done until the last one
            // has been tuned.
            Assert.True(GuideManager.GetTuner());
            App.Pluck(midi, 0, 3);
        }
        App.Tap("TunerFinish/Button");
    }

    void PlayNoteByNote(Manner manner)
    {
        App.WaitForSongStart();
        // Rests are passed over, as there is nothing to play that the band could wait for.
        foreach (var note in Song.Score!.notes.Where(note => !note.isResets).Take(GuidedNotes))
        {
            App.Wait("GuidanceTip");
            App.Run(2);
            // Three semitones too high. The checks below then show that a wrong note does not set
            // the band going.
            if (manner == Manner.PlaysWrongNotes)
                App.Pluck(note.Midi!.Value + 3, 0, 1.5);
            // Empty is the state in which the band waits. One note alone is lit, it is the
            // expected one, and the music stands within 0.15 s of its onset.
            Assert.Equal(E_States.Empty, Song.state);
            Assert.Equal(note, Assert.Single(Song.tablatureVC.rollList, roll => roll.Node["_rollHit"].Active).note);
            Assert.Equal(Song.Score.OnsetSeconds(note), App.Room.Engine.Position, 0.15);

            if (manner == Manner.TapsGuidesAway)
                App.Tap("GuidanceTip/Bubble");
            else
                App.Room.Player.Play(GlobalData.IsGuitar ? Timbre.Guitar : Timbre.Ukulele, [note.Midi!.Value], 0.4);
            App.WaitUntil(() => Song.state == E_States.Playing, "the band to go on", 2);
        }
    }

    void FinishSong(Manner manner)
    {
        App.Play(manner == Manner.PlaysWrongNotes ? 0.85 : 1);
        Do("wait ScorePanel", "run 8");
        LeaveShareCard();
        // A song played with mistakes has to reach the pass mark; one played fully must score at
        // least 0.97.
        Assert.InRange(
            ((PracticeState)App.Playground.GetLessonState()!).score,
            manner == Manner.PlaysWrongNotes ? ScoreRules.PassMark : 0.97f, 1);
        App.Tap("_RightButton");
    }
}
