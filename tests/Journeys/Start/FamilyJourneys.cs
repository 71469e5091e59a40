/*
 * Lets several learners use one computer in turn and checks that each finds the own name, films,
 * coins, course and favourites again. The constants are sign-in scripts which Enter runs once the
 * login board is there. Standing and Belongings walk through the panels, return what they find as
 * a tuple and end at the top panel, so that a later tuple can be compared with an earlier one.
 * Before another learner enters, the present one logs out or the region is changed, since Enter
 * waits for the login board.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

/// <summary>Learners who share one computer.</summary>
public sealed class FamilyJourneys : Journey
{
    /// <summary>
    /// A visitor has no further question to accept, unlike the accounts below.
    /// </summary>
    const string Son = "tap visitor";
    const string Daughter = """
        tap wechat
        tap Accept
        """;
    const string Brother = """
        tap qq
        tap Accept
        """;
    const string Cousin = """
        tap google
        tap Accept
        """;

    [Fact]
    public void Three_learners_and_two_regions_meet_on_one_computer_for_two_weeks()
    {
        Do("board", "guides off");
        Enter(Son);
        Do("""
            include learner
            credit 11
            pass GuitarStudyMap 0 3
            stop
            start
            wait TopPanel
            run 2
            lesson 0 3
            wait PracticePanel
            run 1.5
            tap favoritePerformToggle
            tap ScreenRecordingButton
            tap ok
            tap Allow
            wait StopScreenRecordingButton
            play-along 0.95
            tap PlayToggle
            wait ScorePanel 100
            run 8
            stop
            start
            wait TopPanel
            run 2
            tap PickCoinWidget
            run 2
            tap GiftAndRecharge/Gift
            run 1
            include buy-course
            """);
        // Taken after a restart, so it describes what was stored. The three assertions make sure
        // that the later comparisons don't merely match empty values.
        var son = Standing();
        Assert.True(son.HasCourse);
        Assert.True(son.HasFavourite);
        Assert.Equal(1, son.Films);

        // The number is entered without its leading zero here and with it in the weeks below. Both
        // have to lead to the same account, or the mother's standing would differ.
        ComeFromTaiwan("912345678");
        Do("credit 22", "pass UkuleleStudyMap 2", "stop", "start", "wait TopPanel", "run 2");
        var mother = Standing();
        GoHome();

        Enter(Daughter);
        Do("credit 33", "pass KeyboardStudyMapPrimaryDegree 1", "stop", "start", "wait TopPanel", "run 2");
        var daughter = Standing();
        Do("include to-settings", "tap LogOut");

        for (var week = 1; week <= 2; week++)
        {
            // Each round moves the date on by a week before anybody signs in, so the last
            // comparisons are made two weeks later.
            Do("date +7");
            Enter(Son);
            Assert.Equal(son, Standing());

            ComeFromTaiwan("0912345678");
            Assert.Equal(mother, Standing());
            GoHome();

            Enter(Daughter);
            Assert.Equal(daughter, Standing());
            Do("include to-settings", "tap LogOut");
        }
    }

    [Fact]
    public void Two_learners_film_mark_rename_and_delete_without_touching_each_others_things()
    {
        Do("board", "guides off");
        Enter(Brother);
        // The permission is asked for once on this computer, so only the first film passes the two
        // extra taps. For the later one the line in the script stays blank.
        RenameAndFilm("大宝", allow: """
            tap ok
            tap Allow
            """);
        Assert.Equal(("大宝", "大宝", true), Belongings());
        Do("include to-settings", "tap LogOut");

        Enter(Daughter);
        // Checked before she films anything, so whatever appeared here would belong to her
        // brother.
        Assert.Equal("", Belongings().Films);
        Assert.False(Belongings().HasFavourite);
        RenameAndFilm("小满 2");
        Assert.Equal(("小满 2", "小满 2", true), Belongings());
        Do("include to-settings", "tap LogOut");

        Enter(Brother);
        Assert.Equal(("大宝", "大宝", true), Belongings());
        // The brother deletes his account, after which the daughter must still find her name, film
        // and favourite.
        Do("include to-settings", "tap Bind/_btn", "tap CancelationAccountButton",
            "tap \"确认注销\"", "tap _cancellationResult/Button");

        Enter(Daughter);
        Assert.Equal(("小满 2", "小满 2", true), Belongings());
        Do("tap UserName", "wait ProfilePanel", "run 1", "tap Recordings", "run 2",
            "tap DeleteButton", "tap \"确定\"", "wait NoPlayRecord");
        // All() isn't limited to the learner who is signed in, as the filter by IsOwn in Standing
        // shows. An empty list therefore means that the brother's film is gone as well.
        Assert.Empty(PlayRecordValue.All());
    }

    [Fact]
    public void Nobody_is_recorded_at_the_loudness_of_who_played_before()
    {
        Do("board", "guides off");
        // The brother comes twice with the daughter in between. His loudness is unknown at first
        // and known on his return, while she must not inherit it.
        foreach (var (learner, isKnown) in new[] { (Brother, false), (Daughter, false), (Brother, true) })
        {
            Enter(learner);
            Do("include learner", "advance 0 3", "lesson 0 3", "wait PracticePanel", "run 2");
            // Read before the song is played, because playing is what makes the loudness known for
            // the next visit.
            Assert.Equal(isKnown, App.Room.Engine.LearnerPower > 0);
            Do("play", "wait ScorePanel", "stop", "start", "wait TopPanel", "run 2", "include to-settings", "tap LogOut");
        }
    }

    [Fact]
    public void Whoever_learnt_the_keyboard_finds_the_own_instrument_in_a_region_without_it()
    {
        // The daughter learns the keyboard, then chooses the ukulele in the other region. The
        // cousin leaves the guitar selected, so the final check fails if the last choice on the
        // computer wins over her own.
        Do("board keyboard", "guides off");
        Enter(Daughter);
        ChangeRegion("繁體中文");
        Do("start", "tap _ukulele");
        Enter(Daughter);
        Do("include to-settings", "tap LogOut");

        Enter(Cousin);
        App.Act(() => InstrumentSwitcher.SelectInstrument(Instrument.Guitar, CourseGrade.Null));
        Do("include to-settings", "tap LogOut");

        Enter(Daughter);
        Assert.Equal(Instrument.Ukulele, GlobalData.CurrentInstrument);
    }

    /// <param name="allow">The first film on a computer asks for that.</param>
    void RenameAndFilm(string name, string allow = "") => Do($"""
        include learner
        tap UserName
        wait ProfilePanel
        run 1
        tap _ChangeNameButton
        run 0.5
        type "{name}"
        key Enter
        run 1
        advance 0 3
        lesson 0 3
        wait PracticePanel
        run 1.5
        tap favoritePerformToggle
        tap ScreenRecordingButton
        {allow}
        wait StopScreenRecordingButton
        play-along 0.95
        tap PlayToggle
        wait ScorePanel 100
        run 8
        stop
        start
        wait TopPanel
        run 2
        """);

    /// <summary>The name on the profile, those on the films in the list, and whether the song is among the favourites.</summary>
    (string Name, string Films, bool HasFavourite) Belongings()
    {
        Do("tap UserName", "wait ProfilePanel", "run 1");
        var name = App.TextOf("_UserNameText");
        Do("tap CollectionBtn", "wait CollectionPanel", "run 2");
        // The title in inner quotes is looked for as text on screen, the other names as nodes.
        var hasFavourite = App.Shows("\"三根弦的早晨（快一点）\"");
        Do("tap Close", "wait ProfilePanel", "run 1", "tap Recordings", "run 2");
        // The names are joined, so one film gives exactly its author. A film of somebody else
        // would show up as "大宝, 小满 2". Hidden entries are skipped.
        var films = App.Shows("NoPlayRecord") ? "" : string.Join(", ", App.Wait("PlayRecordPanel").GetAllBelow<Text>()
            .Where(text => text.Node.Name == "Author" && text.Node.ActiveInHierarchy).Select(text => text.Value));
        Do("tap topBg/BackButton", "run 1", "tap _BackButton", "wait TopPanel", "run 2");
        return (name, films, hasFavourite);
    }

    /// <summary>What each learner is to find again, whoever was there meanwhile.</summary>
    (Instrument Instrument, int Coins, int Cells, int Films, bool HasCourse, bool HasFavourite) Standing()
    {
        var me = App.WaitSignedIn();
        Do("open NewPurchaseAfterPanel", "run 3");
        var hasCourse = App.Shows("Owned");
        Do("tap _CloseButton", "run 1", "open CollectionPanel", "run 3");
        // The title alone isn't enough: the background of the highest score has to be shown too.
        var hasFavourite = App.Shows("\"三根弦的早晨（快一点）\"") && App.Shows("highestScoreBg");
        Do("tap Close", "wait ProfilePanel", "run 2", "tap _BackButton", "wait TopPanel", "run 2");
        // Films of other learners lie in the same list, so the own ones are counted.
        var films = PlayRecordValue.All().Count(film => film.IsOwn);
        return (GlobalData.CurrentInstrument, me.PickCoin, me.musicCell, films, hasCourse, hasFavourite);
    }

    void Enter(string signIn)
    {
        // The terms are accepted before the sign-in script runs. The method returns at the top
        // panel, where the scripts of the callers begin.
        Do("wait LoginBoard", "run 1");
        App.AcceptTerms();
        Do(signIn, "signed-in", "wait TopPanel", "run 3");
    }

    /// <summary>Whoever is there makes room for the mother, who reads traditional characters.</summary>
    void ComeFromTaiwan(string phone)
    {
        // The region takes effect with a new start, which asks for an instrument before the login
        // board appears.
        ChangeRegion("繁體中文");
        Do("start", "tap _ukulele");
        Enter($"""
            tap twInput_phoneNum
            type "{phone}"
            tap GetCode
            tap twInput_smsCode
            type-code
            tap PhoneLogin
            """);
    }

    void GoHome()
    {
        // Restores the first region, so that the next learner meets the login board known from
        // before.
        ChangeRegion("简体中文");
        Do("start", "tap _keyboard");
    }

    /// <summary>
    /// The entry lies far down in the settings, hence the wheel. The region is named as it is
    /// written on its button, and the callers start the app again afterwards.
    /// </summary>
    void ChangeRegion(string region) => Do($"""
        include to-settings
        wheel 600,600 -20
        tap RegionEntry/Open
        tap "{region}"
        tap _commit
        run 1
        """);
}
