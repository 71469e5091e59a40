/*
 * Drives a song in practice mode and checks its loop: the stretch between handles A and B, the
 * slowed speed, the grades, and the figures shown after a pass. The tests enter practice by
 * pausing and tapping _Model, move the handles through DragHandles or raw mouse input, then
 * compare slider values, the state of Song and the position of Engine. A, B and Measure are shares
 * of the song's length, so they are multiplied by songLengthInSeconds before they are compared
 * with a time. X turns such a share into a place on the screen.
 */
using System.Numerics;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

public sealed class LoopJourneys : SongJourney
{
    /// <summary>Units from the end of the loop to the middle of its handle.</summary>
    const int Grip = 23;

    float A => Song.Node.Require<Slider>("_LeftSlider").Value;

    float B => Song.Node.Require<Slider>("_RightSlider").Value;

    float Measure => Song.tablatureVC.measureValueInMusicWidth;

    [Theory]
    [InlineData(0, HitType.Perfect)]
    [InlineData(125, HitType.Good)]
    [InlineData(260, HitType.Miss)]
    public void A_slow_loop_repeats_and_judges_its_notes_as_a_performance_does(double lateMs, HitType grade)
    {
        SignIn();
        OpenSong();
        var grades = new List<(int Note, HitType Grade)>();
        MessageManager.RegisterMessage(typeof(RollHitGuideButtonMessage), message =>
        {
            var roll = ((RollHitGuideButtonMessage)message).hitRoll;
            grades.Add((roll.note.noteId, roll.noteScore.hitType));
        });
        App.PlayAlong(1, lateMs);
        App.WaitUntil(() => grades.Count >= 5, "five notes");
        Assert.All(grades, judged => Assert.Equal(grade, judged.Grade));

        Do("tap PlayToggle", "tap _Model", "tap PlayToggle", "run 1");
        Assert.Equal(0.8, Engine.Speed, 3);
        Do("drag 1750,205 1500,205 0.3");
        Assert.Equal(0.5, Engine.Speed, 3);
        Assert.Equal("0", StoredSettings.GetString("VariableSpeedValue"));
        DragHandles(0.25f, 0.35f);
        Assert.Equal(E_States.Stopped, Song.state);

        // The player counts lateness in the song's seconds, which now last twice as long.
        App.PlayAlong(1, lateMs * Engine.Speed);
        // Grades of the first run must go, or a note judged once there and once in the loop would
        // pass for a second pass.
        grades.Clear();
        App.Tap("PlayToggle");
        var earliest = float.MaxValue;
        var latest = 0f;
        App.WaitUntil(() =>
        {
            if (grades.Count > 0)
            {
                // Sampling starts with the first grade after the clearing, so the place where the
                // song stood before the loop cannot lower earliest.
                earliest = Math.Min(earliest, Song.playTime);
                latest = Math.Max(latest, Song.playTime);
            }
            // The same noteId graded twice means that the loop has gone round.
            return grades.CountBy(judged => judged.Note).Any(note => note.Value == 2);
        }, "a second pass", 90);
        // A lateness of 125 ms was handed over as 62.5 ms of the song, which at speed 0.5 is 125
        // ms on the clock again, so the grade must not change.
        Assert.All(grades, judged => Assert.Equal(grade, judged.Grade));

        // The beat goes on, whatever stretch the handles leave.
        Assert.Equal((A - Measure / 2) * Song.songLengthInSeconds, earliest, Song.Score!.BeatSeconds / 2 + 0.05);
        // A pass starts half a measure ahead of A but ends at B itself.
        Assert.Equal(B * Song.songLengthInSeconds, latest, 0.05);
    }

    [Fact]
    public void The_handles_keep_a_measure_apart_and_leave_no_hold_behind()
    {
        Practise();
        // A goes to 0.9 first, so B, drawn towards 0.1, has to stop one measure above it.
        DragHandles(0.9f, 0.1f, settle: 0.5);
        Assert.Equal(Measure, B - A, 0.0001);
        Assert.Equal(E_States.Playing, Song.state);
        Assert.Equal(0, Song.pauseCount);

        // A is taken during a count-down.
        Do("run 1", "tap PlayToggle", "tap PlayToggle", "wait countDownBG");
        DragHandles(0.2f, 1);
        Assert.Equal(E_States.Playing, Song.state);
        Assert.Equal(0, Song.pauseCount);

        // With the handles now at 0.2 and 1, this drag begins and ends between them and moves the
        // playing position instead.
        Do("tap PlayToggle", $"drag {X(0.5f)},1040 {X(0.7f)},1040 0.3", "wait countDownBG");
        Assert.False(App.Shows("_MenuBg"));
        Do("gone countDownBG", "run 0.15");
        Assert.Equal(0.7 * Song.songLengthInSeconds, Engine.Position, 0.2);
        Assert.Equal(E_States.Playing, Song.state);
        Assert.Equal(0, Song.pauseCount);
    }

    // During the drag the play button is pressed, or the song begins again by itself after the figures of a pass.
    [Theory]
    [InlineData("tap PlayToggle", Key.Space, 0.05f, E_States.Playing)]
    [InlineData("tap PlayToggle", Key.Space, 0.7f, E_States.Playing)]
    [InlineData("play 1", Key.None, 0.05f, E_States.Playing)]
    [InlineData("play 1", Key.None, 0.7f, E_States.Playing)]
    [InlineData("run 1", Key.Space, 0.05f, E_States.Stopped)]
    [InlineData("run 1", Key.Space, 0.7f, E_States.Pause)]
    public void A_handle_leaves_the_song_as_the_play_button_shows_it_in_the_end(
        string before, Key pressed, float place, E_States left)
    {
        Practise();
        // Practise leaves the song playing. A tap beforehand therefore pauses it and Space sets it
        // going again, while after "run 1" Space halts it.
        Do(before, "run 0.5");
        var input = App.Stage.Shared<Input>();
        var isA = place < 0.5f;
        // The handle's middle lies outside the loop: for 0.05 the mouse ends at 137 - 23 = 114,
        // for 0.7 at 1325 + 23 = 1348.
        var end = new Vector2(X(place) + (isA ? -Grip : Grip), 40);
        App.Act(() => input.Press(Input.Mouse, end with { X = isA ? X(0) - Grip : X(1) + Grip }));
        App.Act(() => input.Move(Input.Mouse, end));
        App.Press(pressed);
        App.Run(5);
        App.Act(() => input.Release(Input.Mouse, end));

        // One second after the release a playing song is at most 1.1 s past its start, so it sets
        // off anew then and has not simply run on through the five seconds of the hold.
        App.Run(1);
        Assert.Equal(place, isA ? A : B, 0.001);
        Assert.Equal(left, Song.state);
        Assert.Equal(left == E_States.Playing, Engine.State == PlayState.Playing);
        if (left == E_States.Playing)
            Assert.InRange(Engine.Position - Song.startTimeForPracticeModel, 0.5, 1.1);
        Do("tap PlayToggle", "run 4");
        Assert.NotEqual(left == E_States.Playing, Engine.State == PlayState.Playing);
    }

    [Fact]
    public void A_whole_pass_shows_its_figures_on_the_roll_and_begins_again()
    {
        Practise();
        App.Play();
        App.Run(1);
        var card = Song.Node["_Practice_Score"];
        Assert.Equal("100", card.Require<Text>("_scoreText").Value);
        Assert.Equal(1f, card["_Show"].Scale.X);
        Assert.Equal(Song.tablatureVC.GetTimeLine().Position.X, card.WorldRect.Left, 8f);
        App.Run(1.5);
        Assert.Equal(E_States.Playing, Song.state);
        Assert.Equal(0f, card["_Show"].Scale.X);
        Assert.InRange(Engine.Position, 0, 1);
    }

    /// <summary>
    /// Share 0 gives 46, 0.5 gives 960 and 1 gives 1874. The cast cuts off less than one unit,
    /// about 0.0005 of the song, which stays within the 0.001 allowed for a dragged handle.
    /// </summary>
    static int X(float share) => (int)(46 + 1828 * share);

    void Practise()
    {
        SignIn();
        OpenSong();
        Do("tap PlayToggle", "tap _Model", "run 0.5");
    }

    void DragHandles(float a, float b, double settle = 0.1)
    {
        // Both strings are built before the first drag runs, so B is gripped where it stood
        // beforehand. This holds as long as moving A does not push B along.
        Do($"drag {X(A) - Grip},1040 {X(a) - Grip},1040 0.3", $"drag {X(B) + Grip},1040 {X(b) + Grip},1040 0.3");
        App.Run(settle);
    }
}
