/*
 * Plays songs from beginning to end with a chosen accuracy and delay, then checks the score, the
 * stars and what they unlock. The tests open a song, let App.Play or the scripted "play" carry it
 * to its end and read the result from LessonState. Practice mode is covered as well, with its
 * loop, its speed and the pass that begins again by itself. Expected times are computed from the
 * score of the song, so they hold for either instrument.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

/// <summary>Whole songs, played into the microphone and judged by the engine.</summary>
public sealed class SongRunJourneys : SongJourney
{
    [Fact]
    public void A_faultless_first_song_wins_three_stars_and_opens_the_next_lesson()
    {
        Do("sign-in", "include learner", "advance 0 1", "lesson 0 1", "play-along 0");
        // This state is fetched before the song is won and read again afterwards, so it has to
        // change in place when the lesson is unlocked.
        var next = App.Playground.GetLessonState(MapName.StudyMap, 0, 2)!;
        App.WaitUntil(() => Song.Node.Require<GuideButton>("_Guide").isGuideBtnAnimPlaying,
            "a miss to point to the guide button");
        // Playing along is back at full accuracy before the restart, which also discards the
        // misses made so far.
        Do("play-along", "tap PlayToggle", "tap _Again");
        App.WaitUntil(() => !Song.Node.Require<GuideButton>("_Guide").isGuideBtnAnimPlaying,
            "a perfect note to calm the guide button");
        Assert.False(next.isEnabled);

        Do("play 1.0", "wait ScorePanel");

        Assert.Equal(1, LessonState.score);
        Assert.Equal(3, ScoreRules.ScoreToStarLevel(LessonState.score));
        Assert.True(next.isEnabled);
    }

    /// <summary>
    /// The rows keep accuracy and delay apart. A delay of 125 ms costs a guitar 5 % and a ukulele
    /// 20 %, which is the difference between three stars and two.
    /// </summary>
    [Theory]
    [InlineData(Instrument.Guitar, 0.8, 0, 1, 2)]
    [InlineData(Instrument.Guitar, 1, 125, 0.95, 3)]
    [InlineData(Instrument.Ukulele, 1, 125, 0.8, 2)]
    public void The_score_is_what_was_played(Instrument instrument, double accuracy, int lateMs, double worth, int stars)
    {
        SignIn(instrument);
        OpenSong();
        var notes = Song.Score!.noteTotalCount;

        App.Play(accuracy, lateMs);

        // Only whole notes can be hit, so the share is rounded up to one: of 31 notes at 0.8, 24.8
        // becomes 25, and 25 / 31 is 0.806.
        var hits = Math.Ceiling(notes * accuracy) / notes;
        Assert.Equal(hits * worth, LessonState.score, 1e-5);
        Assert.Equal(hits, LessonState.pitchScore, 1e-5);
        Assert.Equal(worth, LessonState.rhythmScore, 1e-5);
        Assert.Equal(stars, ScoreRules.ScoreToStarLevel(LessonState.score));
        Assert.False(Engine.IsRecording);
        // The highest score follows once the server has answered, so it is awaited and not
        // asserted at once.
        App.WaitUntil(() => LessonState.highestScore == LessonState.score, "the server to take the score");
        Assert.Equal("1", Assert.Single(App.Playground.newEnabledCourses).order);
    }

    [Fact]
    public void A_long_first_line_of_words_is_whole_while_the_song_counts_in()
    {
        Do("sign-in", "include learner", "lesson 14 10", "wait PracticePanel", "run 1");
        var line = App.Wait("lyricTextDown");
        // The width is that of the unscaled text, so the scale has to be applied. An end within
        // one unit of the parent's edge shows a line shrunk just enough to fit.
        var end = line.X + line.Require<CachedText>().PreferredWidth * line.Scale.X;
        Assert.InRange(end, line.Parent!.Width - 1, line.Parent!.Width + 0.1f);
    }

    [Fact]
    public void Silence_fails_on_the_seventh_miss()
    {
        SignIn();
        OpenSong();
        // Notes marked isResets are left out, so that index 6 is the seventh note to be played.
        var notes = Song.Score!.notes.Where(note => !note.isResets).Select(Song.Score.OnsetSeconds).ToList();

        App.Play(accuracy: 0);

        // The song has to stop after the seventh onset and before the eighth, which rules out a
        // limit of six or eight misses.
        Assert.InRange(LessonState.duration, notes[6], notes[7]);
        Assert.Equal(0, LessonState.score);
        Assert.Equal(E_States.Stopped, Song.state);
        Do("wait ScorePanel", "run 6");
        Assert.Empty(App.Playground.newEnabledCourses);

        // The right button leads to practice, which starts by itself, so this tap pauses it.
        Do("tap _RightButton", "gone ScorePanel", "run 1", "tap PlayToggle");
        Assert.Equal(ModelType.Practice, Song.ModelType);
        Assert.Equal(E_States.Pause, Song.state);
    }

    [Theory]
    [InlineData(Instrument.Guitar)]
    [InlineData(Instrument.Ukulele)]
    public void A_song_is_practised_slowly_in_a_loop_and_then_performed_with_a_pause(Instrument instrument)
    {
        SignIn(instrument);
        OpenSong();
        var length = Song.songLengthInSeconds;
        var measure = (float)Song.Score!.NominalMeasureSeconds;
        Do("play-along", "run 5", "tap PlayToggle", "tap _Model");
        Assert.Equal(0.8, Engine.Speed, 1e-3);

        var sungWords = App.Wait("lyricMask").Width;
        // The first drag lowers the speed from 0.8 to 0.5, the other two set the start and the end
        // of the loop.
        Do("tap PlayToggle", "run 0.5", "drag 1740,204 1600,204 0.3", "drag 22,1040 479,1040 0.3", "drag 1898,1040 710,1040 0.3");
        Assert.NotEqual(sungWords, App.Wait("lyricMask").Width);
        var from = Song.startTimeForPracticeModel;
        var to = Song.endTimeForPracticeModel;
        Assert.Equal(0.5, Engine.Speed, 1e-3);
        // The start lies half a measure before a quarter of the song. A quarter of a measure is
        // allowed either way, since a drag doesn't hit a time exactly.
        Assert.Equal(0.25 * length - measure / 2, from, measure / 4);
        Assert.Equal(0.35 * length, to, measure / 4);

        Do("tap PlayToggle");
        var start = App.Stage.Clock.Time;
        Do("play", "run 0.2");
        // At half speed a loop takes twice its length: 10 s of music last 20 s on the clock.
        Assert.Equal((to - from) / 0.5, App.Stage.Clock.Time - start, 0.5);
        Assert.Equal(from, Song.playTime, Song.Score.BeatSeconds / 2 + 0.2);
        Assert.Equal(1, Song.tablatureVC.GetRhythm());

        Do("tap PlayToggle", "tap _Model", "run 20");
        // The pause is placed early in a measure, clear of any note, so that it can't cost a hit.
        // With measures of 3 s this is 0.36 to 0.45 s after the bar line.
        App.WaitUntil(() => Song.playTime / measure % 1 is > 0.12f and < 0.15f, "a gap between two notes");
        Do("tap PlayToggle", "run 2", "tap PlayToggle", "play", "wait ScorePanel");
        Assert.Equal(1, LessonState.score);
        Assert.Equal(1, Engine.Speed);
    }

    [Fact]
    public void A_practice_pass_through_the_whole_song_shows_its_figures_and_begins_again()
    {
        SignIn();
        // Set before the song is opened, so that practice runs at full speed.
        StoredSettings.SetString("VariableSpeedValue", "1");
        OpenSong();
        var best = LessonState.highestScore;

        Do("tap PlayToggle", "tap _Model", "play", "run 1.5");
        // The figures stay for a while with the song stopped. One second later the next pass is
        // running, with no note judged yet and the best score untouched.
        Assert.Equal("100", App.TextOf("_scoreText"));
        Assert.Equal(E_States.Stopped, Song.state);

        App.Run(1);
        Assert.Equal(E_States.Playing, Song.state);
        Assert.False(Song.tablatureVC.IsSend());
        Assert.Equal(best, LessonState.highestScore);
        Assert.InRange(Song.playTime, 0, 1);
    }

    [Fact]
    public void A_song_that_ends_while_it_is_paused_ends_once()
    {
        SignIn();
        OpenSong();
        Do("play-along", "run 8", "tap PlayToggle");

        App.Act(Song.GameOver);
        App.Run(2);

        Assert.Equal(E_States.Stopped, Song.state);
        Assert.False(Engine.IsRecording);
        // The notes of the first 8 s are weighed against the whole song, so the score is small but
        // not 0.
        Assert.InRange(LessonState.score, 0.01, 0.2);
    }

    [Fact]
    public void The_band_waits_until_the_note_is_played()
    {
        SignIn();
        OpenSong();
        // The same float goes into PauseForGuide and is compared with the reference time, so the
        // two can be exactly equal.
        var first = (float)Song.Score!.OnsetSeconds(Song.Score.notes.First(note => !note.isResets));
        App.WaitUntil(() => Song.playTime >= first, "the first note");

        App.Act(() => Song.PauseForGuide(first));
        // Nobody plays along yet, so 3 s pass with the time standing at the onset and no note
        // judged.
        App.Run(3);
        Assert.Equal(first, Song.GetReferenceTime());
        Assert.False(Song.tablatureVC.IsSend());

        App.PlayAlong(accuracy: 0);
        App.WaitUntil(Song.tablatureVC.IsSend, "the note to be judged");
        // The verdict has to come while the band is still waiting. PlayForGuide then lets the time
        // run on.
        App.Act(Song.PlayForGuide);
        App.Run(0.3);
        Assert.True(Song.tablatureVC.GetScore() > 0);
        Assert.True(Song.playTime > first);
    }
}
