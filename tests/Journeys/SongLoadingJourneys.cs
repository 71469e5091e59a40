/*
 * Checks what the loading of a song leaves in the cache folder and in the engine. The tests open a
 * song, leave it, then take away the server or spoil the cached files and open it again. Cache
 * paths are built from the ids and hashes of the current lesson, so they can only be asked for
 * after a lesson was launched.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

/// <summary>From a tap on a song to its first note: microphone, files and cache.</summary>
public sealed class SongLoadingJourneys : SongJourney
{
    VeskPractice Lesson => (VeskPractice)App.Playground.GetLessonData()!;

    string Caches => Path.Combine(UConfig.DataFolder, "caches");

    [Fact]
    public void A_song_that_was_loaded_once_plays_without_the_server()
    {
        SignIn();
        OpenSong();
        // score-partwise is the root element of MusicXML; finding it would mean that the score
        // lies in the cache as plain text.
        Assert.DoesNotContain("score-partwise", File.ReadAllText(ScorePath()));
        Assert.True(Engine.IsRecording);
        LeaveSong();
        Assert.Equal((0, false, false), (Engine.Duration, Engine.IsRecording, Engine.Listening));
        Assert.True(File.Exists(Path.Combine(Caches, "record.mp3")));

        Do("server stop");
        App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.PracticePanel));
        WaitForPlay();
    }

    [Fact]
    public void Damaged_files_in_the_cache_are_fetched_again()
    {
        SignIn();
        OpenSong();
        // The bytes are read before the files are spoilt, as the measure for what is fetched
        // again.
        var files = new[] { ScorePath(), Path.Combine(Caches, $"{Lesson.mp3Id}{Lesson.mp3Hash}.dat") }
            .ToDictionary(path => path, File.ReadAllBytes);
        LeaveSong();
        foreach (var path in files.Keys)
            File.WriteAllText(path, "half a file");

        OpenSong();

        Assert.All(files, file => Assert.Equal(file.Value, File.ReadAllBytes(file.Key)));
    }

    [Fact]
    public void A_file_name_that_leads_out_of_the_cache_is_refused()
    {
        SignIn();
        App.Expect("is no file name");
        App.LaunchLesson(0, 3);
        App.Wait("PracticePanel");
        // Joined to the cache folder and an id, this would lead to outside.dat beside the folder
        // instead of in it.
        Lesson.mp3Hash = "/../../outside";

        App.Wait(Driver.Quoted(StrRes.GetText("990750")));

        Assert.Empty(Directory.GetFiles(Caches));
    }

    /// <summary>
    /// Fractions are cut off, not rounded, and whole hours are dropped: 3725 seconds are 62 minutes
    /// and 5 seconds, shown as 02:05.
    /// </summary>
    [Theory]
    [InlineData(59.9f, "00:59")]
    [InlineData(3725, "02:05")]
    public void Times_are_minutes_and_seconds(float seconds, string text) => Assert.Equal(text, PracticeManager.CountTime(seconds));

    string ScorePath() => Path.Combine(Caches, $"{Lesson.tablatureId}{Lesson.tablatureHash}.txt");

    void LeaveSong() => App.OpenMap();
}
