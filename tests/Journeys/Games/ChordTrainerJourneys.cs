/*
 * Plays chords into the simulated room and checks how the chord trainer grades, scores and stores
 * them. A test opens a lesson, then repeats one cycle per chord: Reach waits for the counter and
 * for the trainer to listen, Strum sounds the pitches, and SeeGrade reads the grade from the
 * picture that appears. PlayThrough runs that cycle over a whole lesson. The launch, the result
 * and the check of the stored best score come from GameJourney, which must have launched the
 * lesson before its result helpers are used.
 */
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

public sealed class ChordTrainerJourneys : GameJourney
{
    const string Panel = "ChordTrainerPanel";

    /// <summary>
    /// MIDI pitches from the lowest string up. Em and E differ in one semitone (55 or 56), as do Am
    /// and A (60 or 61), so mistaking minor for major shows.
    /// </summary>
    static readonly int[] Em = [40, 47, 52, 55, 59, 64];
    static readonly int[] E = [40, 47, 52, 56, 59, 64];
    static readonly int[] Am = [45, 52, 57, 60, 64];
    static readonly int[] A = [45, 52, 57, 61, 64];

    ChordTrainerPanel Trainer => App.Stage.Live<ChordTrainerPanel>()!;

    [Fact]
    public void Strums_are_graded_by_their_time_and_only_the_right_chord_counts()
    {
        Launch(Instrument.Guitar, 13, 1, Panel);
        Reach("1/4");
        Assert.True(App.Stage.Get<IDisplayPower>().KeepAwake);
        Strum(Em);
        SeeGrade("perfect");

        Reach("2/4");
        // Em is wrong here and so is A below. Neither ends the question, but the time they take
        // lowers the grade of the right E to good.
        Strum(Em);
        App.Run(2.5);
        Strum(A);
        App.Wait("_skipBtn");
        Strum(E);
        SeeGrade("good");

        // Neither silence nor the example, which the microphone hears, plays a chord; nor does a strum after the skip.
        // The clock waits for the example.
        Reach("3/4");
        App.Tap("_playBtn");
        Strum(Am, seconds: 2.55);
        App.Run(8.5);
        Assert.False(App.Shows("_skipBtn"));
        App.Tap("_skipBtn");
        Strum(Em);
        SeeGrade("miss");

        Reach("4/4");
        // The wait alone costs the top grade, as no wrong strum comes before this one.
        App.Run(7.4);
        Strum(A);
        SeeGrade("veryGood");
        // Perfect gives 100, good 60, a miss takes 80 away and veryGood gives 80: 160 / 4 = 40,
        // too little to open the next lesson.
        SeeResult((100 + 60 - 80 + 80) / 4);
        Assert.False(NextLessonIsOpen);

        App.Tap("_RightButton");
        PlayThrough(Timbre.Guitar, Em, E, Am, A);
        SeeResult(100);
        LeaveWithBest(100);
    }

    [Fact]
    public void A_microphone_that_hears_nothing_is_named_until_a_string_sounds()
    {
        Launch(Instrument.Guitar, 13, 1, Panel);
        Reach("1/4");
        Do("wait _skipBtn", "wait \"麦克风什么也没听到\"", "pluck 50", "gone HearsNothing", "see \"先去调音\"");
    }

    [Fact]
    public void The_ukulele_has_four_strings_and_its_own_shapes()
    {
        // One pitch per string in the order G, C, E, A. The G string is tuned above the C string,
        // so the numbers do not rise.
        int[] f = [69, 60, 65, 69], g7 = [67, 62, 65, 71], c = [67, 60, 64, 72];
        Launch(Instrument.Ukulele, 3, 2, Panel);
        Assert.True(App.Shows(Driver.Quoted("4 G")));
        Assert.False(App.Shows(Driver.Quoted("4 D")));
        Assert.Equal("img_F", App.Wait("_demo").Require<RawImage>().Texture!.Name);
        PlayThrough(Timbre.Ukulele, f, g7, c, f, g7, c);
        SeeResult(100);
        LeaveWithBest(100);
    }

    [Fact]
    public void The_barre_lesson_wants_all_six_strings_and_can_be_left_half_way()
    {
        Do("""
            sign-in
            allow
            lesson 1 1 GuitarStudyMapIntermediateDegree
            wait _barreBar
            """);
        Reach("1/4");
        Assert.Equal("F", App.TextOf("_chordNameTxt"));
        // The four upper strings of the F chord. The counter must still stand at 1/4 until 41 and
        // 48 sound as well.
        Strum([53, 57, 60, 65]);
        App.Run(2.5);
        App.See("1/4");
        Strum([41, 48, 53, 57, 60, 65]);
        SeeGrade("perfect");
        Do("""
            tap _backBtn
            wait StudyCoursePanel
            run 2
            """);
        // The counterpart of the check during play: leaving half way must release the screen too.
        Assert.False(App.Stage.Get<IDisplayPower>().KeepAwake);
    }

    [Theory]
    [InlineData(Instrument.Guitar, "14 1", "G D Em D")]
    [InlineData(Instrument.Guitar, "16 0", "C Am F G Em")]
    [InlineData(Instrument.Guitar, "1 5 GuitarStudyMapIntermediateDegree", "B7 Em B7 Em")]
    [InlineData(Instrument.Ukulele, "7 1", "Em Am F G7")]
    [InlineData(Instrument.Ukulele, "6 3", "Em C Em G D")]
    [InlineData(Instrument.Ukulele, "8 5", "Am A Am A E")]
    [InlineData(Instrument.Ukulele, "5 3 UkuleleStudyMapIntermediateDegree", "F Dm")]
    public void The_other_chords_have_their_examples_and_are_heard(Instrument instrument, string lesson, string chords)
    {
        App.SignIn(instrument);
        Do("allow", $"lesson {lesson}");
        foreach (var (index, chord) in chords.Split(' ').Index())
        {
            // The total is left off because the rows have two, four or five chords.
            Reach($"{index + 1}/");
            var page = Trainer.CurrentPage;
            Assert.Equal($"img_{chord}", page.Node.Require<RawImage>("_demo").Texture?.Name);
            Assert.Equal($"audio_{chord}", page.Node.Require<AudioSource>().Clip?.Name);
            // Entries that are not positive are left out of the strum. The instrument's name must
            // exist in Timbre too, or Enum.Parse throws.
            Strum([.. page.currChordMidi.Where(pitch => pitch > 0)], Enum.Parse<Timbre>($"{instrument}"));
            SeeGrade("perfect");
        }
    }

    [Fact]
    public void The_clock_waits_for_a_microphone_that_was_pulled_out()
    {
        Launch(Instrument.Guitar, 13, 1, Panel);
        Reach("1/4");
        // Without a microphone 20 s pass, far more than the 7.4 s that cost a grade in the first
        // test, so a perfect afterwards shows that the clock stood still.
        Do("""
            microphone off
            wait "没有找到麦克风"
            run 20
            microphone on
            gone "没有找到麦克风"
            """);
        Strum(Em);
        SeeGrade("perfect");
    }

    [Fact]
    public void A_trainer_that_arrives_after_the_learner_has_left_the_board_stays_closed()
    {
        Do("sign-in", "advance 13 1", "course 13", "wait StudyCoursePanel", "run 1");
        App.SelectLesson(13, 1);

        // Both calls share one Act, so the panel is switched before the loading that was just
        // begun can bring up its game.
        App.Act(() =>
        {
            App.Playground.LoadDataAndEnterGame(App.Playground.GetLessonData()!);
            CanvasManager.instance.SwitchPanel(VeskPanel.TopPanel);
        });

        Do("run 2", "wait TopPanel 0");
    }

    void Reach(string count)
    {
        App.Wait(Driver.Quoted(count));
        // The counter alone is not enough: the strum that follows needs a trainer that already
        // listens.
        App.WaitUntil(() => Trainer.IsListening, "the trainer to listen");
    }

    void Strum(int[] pitches, Timbre timbre = Timbre.Guitar, double seconds = 2) =>
        App.Room.Player.Play(timbre, pitches, seconds);

    /// <summary>
    /// The grade is recognised by the name of the texture, which has to appear within the short
    /// limit given to Wait.
    /// </summary>
    void SeeGrade(string grade) => Assert.Equal(grade, App.Wait("_emotions", 2).Require<RawImage>().Texture!.Name);

    void PlayThrough(Timbre timbre, params int[][] chords)
    {
        foreach (var (index, chord) in chords.Index())
        {
            Reach($"{index + 1}/{chords.Length}");
            Strum(chord, timbre);
            SeeGrade("perfect");
        }
    }
}
