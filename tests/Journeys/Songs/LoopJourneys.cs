using Vesk.App.Practice;

namespace Vesk.Journeys;

public sealed class LoopJourneys : SongJourney
{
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

        Do("tap PlayToggle\ntap _Model\ntap PlayToggle\nrun 1");
        Assert.Equal(0.8, Engine.Speed, 3);
        Do("drag 1750,205 1500,205 0.3");
        Assert.Equal(0.5, Engine.Speed, 3);
        Assert.Equal("0", StoredSettings.GetString("VariableSpeedValue"));
        DragHandles(0.25f, 0.35f);
        Assert.Equal(E_States.Stopped, Song.state);

        // The player counts lateness in the song's seconds, which now last twice as long.
        App.PlayAlong(1, lateMs * Engine.Speed);
        grades.Clear();
        App.Tap("PlayToggle");
        var (earliest, latest) = (float.MaxValue, 0f);
        App.WaitUntil(() =>
        {
            if (grades.Count > 0)
                (earliest, latest) = (Math.Min(earliest, Song.playTime), Math.Max(latest, Song.playTime));
            return grades.CountBy(judged => judged.Note).Any(note => note.Value == 2);
        }, "a second pass", 90);
        Assert.All(grades, judged => Assert.Equal(grade, judged.Grade));

        // The beat goes on, whatever stretch the handles leave.
        Assert.Equal((A - Measure / 2) * Song.songLengthInSeconds, earliest, Song.Score!.BeatSeconds / 2 + 0.05);
        Assert.Equal(B * Song.songLengthInSeconds, latest, 0.05);
    }

    [Fact]
    public void The_handles_keep_a_measure_apart_and_leave_no_hold_behind()
    {
        Practise();
        DragHandles(0.9f, 0.1f, settle: 0.5);
        Assert.Equal(Measure, B - A, 0.0001);
        Assert.Equal((E_States.Playing, 0), (Song.state, Song.pauseCount));

        // A is taken during a count-down.
        Do("run 1\ntap PlayToggle\ntap PlayToggle\nwait countDownBG");
        DragHandles(0.2f, 1);
        Assert.Equal((E_States.Playing, 0), (Song.state, Song.pauseCount));

        Do($"tap PlayToggle\ndrag {X(0.5f)},1040 {X(0.7f)},1040 0.3\nwait countDownBG");
        Assert.False(App.Shows("_MenuBg"));
        Do("gone countDownBG\nrun 0.15");
        Assert.Equal(0.7 * Song.songLengthInSeconds, Engine.Position, 0.2);
        Assert.Equal((E_States.Playing, 0), (Song.state, Song.pauseCount));
    }

    [Fact]
    public void A_whole_pass_shows_its_figures_on_the_roll_and_begins_again()
    {
        Practise();
        App.Play();
        App.Run(1);
        var card = Song.Node["_Practice_Score"];
        Assert.Equal(("100", 1f), (card.Require<Text>("_scoreText").Value, card["_Show"].Scale.X));
        Assert.Equal(Song.tablatureVC.GetTimeLine().Position.X, card.WorldRect.Left, 8f);
        App.Run(1.5);
        Assert.Equal((E_States.Playing, 0f), (Song.state, card["_Show"].Scale.X));
        Assert.InRange(Engine.Position, 0, 1);
    }

    static int X(float share) => (int)(46 + 1828 * share);

    void Practise()
    {
        SignIn();
        OpenSong();
        Do("tap PlayToggle\ntap _Model\nrun 0.5");
    }

    void DragHandles(float a, float b, double settle = 0.1)
    {
        const int Grip = 23;
        Do($"drag {X(A) - Grip},1040 {X(a) - Grip},1040 0.3\ndrag {X(B) + Grip},1040 {X(b) + Grip},1040 0.3");
        App.Run(settle);
    }
}
