/*
 * Follows a song from its selection to its start and checks which files end up in the cache
 * folder. Most tests sign in, open a song through the helpers of SongJourney and then look at the
 * disk, the engine or the message on screen. Lesson and ScorePath derive the expected file names
 * from the lesson that is current at the moment of the call, so a lesson has to be selected before
 * either is used. Failures are provoked by stopping the server, damaging files or blocking a path.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

/// <summary>From a tap on a song to its first note: microphone, files and cache.</summary>
public sealed class SongLoadingJourneys : SongJourney
{
    VeskPractice Lesson => (VeskPractice)App.Playground.GetLessonData()!;

    static string Caches => Path.Combine(UConfig.DataFolder, "caches");

    [Fact]
    public void Without_the_microphone_no_song_starts()
    {
        // SignIn of the base class is bypassed, because the question about the microphone has to
        // be met and denied here. The missing cache folder proves that nothing was fetched before
        // the answer.
        Do("sign-in", "advance 0 3");
        App.SelectLesson(0, 3);
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.PracticePanel));

        Do("tap ok", "tap Deny", "wait StudyCoursePanel");

        Assert.False(Directory.Exists(Caches));
    }

    [Fact]
    public void A_song_that_could_not_be_fetched_closes_and_opens_later()
    {
        SignIn();
        // The server stops only after the panel has opened, so the fetch fails while the song is
        // loading. Closing the box must lead back to the course.
        Do("lesson 0 3", "wait PracticePanel",
            "expect \"NET\"", "server stop", "wait MessageBox 100", "tap _Button1", "server start");
        Do("wait StudyCoursePanel", "run 1");
        OpenSong();
    }

    [Fact]
    public void A_song_that_was_loaded_once_plays_without_the_server()
    {
        SignIn();
        OpenSong();
        // The root element of MusicXML must not be readable in the cached score, so it isn't
        // stored as plain text.
        Assert.DoesNotContain("score-partwise", File.ReadAllText(ScorePath()));
        Assert.True(Engine.IsRecording);
        LeaveSong();
        Assert.Equal(0, Engine.Duration);
        Assert.False(Engine.IsRecording);
        Assert.False(Engine.Listening);
        Assert.True(File.Exists(Path.Combine(Caches, "record.mp3")));

        Do("server stop");
        // The lesson is still the current one after leaving, so switching to the panel is enough
        // to load it again, now from the cache alone.
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.PracticePanel));
        WaitForPlay();
    }

    [Fact]
    public void The_pictures_of_the_loading_tips_come_with_the_app()
    {
        Do("start --bare");

        var file = LoadingTips.Parse("level1^4^tip#left-hand").FindPicture("left-hand");

        Assert.NotNull(Texture.Decode(File.ReadAllBytes(file!)));
    }

    [Fact]
    public void Damaged_files_in_the_cache_are_fetched_again()
    {
        SignIn();
        OpenSong();
        string[] names = [$"{Lesson.mp3Id}{Lesson.mp3Hash}.dat", $"{Lesson.lyricId}{Lesson.lyricHash}.txt"];
        // ToDictionary reads the files at once, which keeps the intact bytes in memory before the
        // copies on disk are cut.
        var files = names.Select(name => Path.Combine(Caches, name)).Append(ScorePath()).ToDictionary(path => path, File.ReadAllBytes);
        LeaveSong();
        foreach (var (path, content) in files)
            File.WriteAllBytes(path, content[..^100]);
        // The same id with another hash stands for an earlier edition of the track, which has to
        // disappear when the current one is loaded.
        var outdated = Path.Combine(Caches, $"{Lesson.mp3Id}0123.dat");
        File.WriteAllText(outdated, "");

        OpenSong();

        Assert.False(File.Exists(outdated));
        Assert.All(files, file => Assert.Equal(file.Value, File.ReadAllBytes(file.Key)));
    }

    [Fact]
    public void Without_room_on_the_disk_a_song_says_so()
    {
        SignIn();
        App.Expect("could not be");
        App.Expect("no room");
        // Creating the inner directory also makes a directory of decreptedPath itself. No file can
        // be written at that path, and the content keeps it from being removed as an empty
        // directory.
        Directory.CreateDirectory(Path.Combine(LessonFile.decreptedPath, "in the way"));

        App.LaunchLesson(0, SecondSong);

        App.Wait(Driver.Quoted(StrRes.GetText(Disk.NotSavedText)));
    }

    [Fact]
    public void A_file_name_that_leads_out_of_the_cache_is_refused()
    {
        SignIn();
        App.Expect("is no file name");
        App.LaunchLesson(0, SecondSong);
        App.Wait("PracticePanel");
        // The hash is part of the file name, so it is changed after the panel opens and before the
        // files are fetched. Within the cache folder, id/../../outside.dat would resolve to
        // outside.dat in the data folder, one level above.
        Lesson.mp3Hash = "/../../outside";

        App.Wait(Driver.Quoted(StrRes.GetText("990750")));

        // GetFiles throws if the folder is missing, so the cache must exist and hold no file
        // directly inside.
        Assert.Empty(Directory.GetFiles(Caches));
    }

    [Fact]
    public void A_song_writer_gets_the_plain_files_of_the_test_server_in_place_of_the_lesson()
    {
        SignIn();
        var slower = Path.Combine(App.MediaFolder, "songs", "guitar_open-morning_notes");
        var folder = Directory.CreateDirectory(Path.Combine(UConfig.DataFolder, "draft"));
        File.Copy(Path.Combine(slower, "score.xml"), Path.Combine(folder.FullName, "draft.xml"));
        File.Copy(Path.Combine(slower, "track.mp3"), Path.Combine(folder.FullName, "draft.mp3"));
        // The data folder plays the server through a file address. The stored name "draft" then
        // has to lead to draft.xml and draft.mp3 in the folder of the same name.
        VeskApplication.instance.resServer = $"{new Uri(UConfig.DataFolder)}/";
        VeskApplication.instance.isLoadResServer = true;
        StoredSettings.SetString("InputFileXml_Mp3", "draft");

        OpenSong();

        // The tempo of 80 identifies the copied score, and the absent ScorePath shows that the
        // lesson's own score was not fetched.
        Assert.Equal(80, Song.Score!.per_minute);
        Assert.Equal(2, Directory.GetFiles(Path.Combine(Caches, "TestLoad")).Length);
        Assert.False(File.Exists(ScorePath()));
    }

    /// <summary>
    /// The third row has the same lesson and key as the second but another region, where no guide
    /// is due. Recording the key as progress must leave nothing due in any row.
    /// </summary>
    [Theory]
    [InlineData("CN", Instrument.Guitar, 3, 1, "practice2", 2)]
    [InlineData("CN", Instrument.Guitar, 16, 5, "practice6", 6)]
    [InlineData("TW", Instrument.Guitar, 16, 5, "practice6", null)]
    [InlineData("TW", Instrument.Ukulele, 3, 5, "upractice7", 7)]
    public void A_new_technique_is_explained_once(
        string region, Instrument instrument, int course, int lesson, string key, int? guide)
    {
        Do($"start --region {region}");
        App.SignIn(instrument, withGuides: true);
        App.Wait("StudyMapPanel");
        App.SelectLesson(course, lesson);
        Assert.Equal(guide, TechniqueGuides.Due(App.Playground));

        App.WaitSignedIn().AddNavigationProgressToList(key);
        Assert.Null(TechniqueGuides.Due(App.Playground));
    }

    string ScorePath() => Path.Combine(Caches, $"{Lesson.tablatureId}{Lesson.tablatureHash}.txt");

    void LeaveSong() => Do("tap _BackBtn", "wait StudyCoursePanel");
}
