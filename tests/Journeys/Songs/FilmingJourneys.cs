/*
 * Films real performances and checks the result with ffmpeg, in the list of films and in the
 * folder of the recorder. Arm brings a signed-in learner to a song that is ready to be filmed and
 * stands paused at zero; each test goes on from there, mostly with a tap on PlayToggle. Brake
 * keeps films unfinished for as long as its using block lasts, so a test can log out, look at a
 * page or delete an account in the meantime. Clapperboard, Decode and Onsets serve the comparison
 * of picture and sound.
 */
using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.App.Practice;

namespace Vesk.Journeys;

public sealed class FilmingJourneys : SongJourney
{
    const int SampleRate = 8000;

    [Fact]
    public void Picture_and_sound_of_a_film_are_in_time_before_and_after_a_pause()
    {
        Arm();
        // Without the band, the leaps found in the sound are those of the played notes.
        Engine.AccompanimentOn = false;
        AddClapperboard();
        App.PlayAlong(accuracy: 0.4);
        // The pause must not appear in the film: the lengths checked at the end are those of the
        // song's own time, without these 2.345 seconds.
        Do("tap PlayToggle", "gone countDownBG", "run 7", "tap PlayToggle", "run 2.345");
        var pausedAt = Engine.Position;
        Do("tap PlayToggle", "wait ScorePanel 60");
        App.WaitUntil(() => Song.videoUrl != "", "the film");

        // Cuts 16 by 16 pixels around (640, 360), the middle of a 1280 by 720 picture where the
        // clapperboard stands, and shrinks them to one grey byte, so light[n] is the brightness of
        // frame n.
        var light = Decode(UConfig.DataFolder + Song.videoUrl, "-vf", "crop=16:16:632:352,scale=1:1", "-pix_fmt", "gray",
            "-f", "rawvideo");
        // One channel of 32-bit floats, so four bytes make one sample.
        var samples = Decode(UConfig.DataFolder + Song.videoUrl, "-ac", "1", "-ar", $"{SampleRate}", "-f", "f32le");
        var sound = MemoryMarshal.Cast<byte, float>(samples).ToArray();
        // A clap is the frame at which the board turns from dark to light; the lit frames after it
        // do not count again.
        var claps = Enumerable.Range(1, light.Length - 1).Where(frame => light[frame] > 128 && light[frame - 1] <= 128)
            .Select(frame => frame / (double)VideoWriter.FrameRate).ToList();
        var plucks = Onsets(sound);
        // Measured from each pluck to its nearest clap, positive if the picture is late: a clap at
        // 2.033 and a pluck at 2.010 give 23 ms. Notes that were not played have a clap but no
        // pluck and so do not matter.
        var lags = plucks.ConvertAll(pluck => claps.MinBy(clap => Math.Abs(clap - pluck)) - pluck);
        var report = string.Join(' ', lags.Select(lag => $"{lag * 1000:F0}"));
        TestContext.Current.TestOutputHelper?.WriteLine($"Picture after sound, ms: {report}");

        // Plucks are needed on both sides of the pause, or the check of the lags would say nothing
        // about one of them.
        Assert.Contains(plucks, pluck => pluck < pausedAt);
        Assert.Contains(plucks, pluck => pluck > pausedAt);
        // A change can only be seen in the next frame, so the picture may be late by one frame; 15
        // ms either way are allowed for measuring.
        Assert.All(lags, lag => Assert.InRange(lag, -0.015, 1.0 / VideoWriter.FrameRate + 0.015));
        Assert.Equal(Song.playTime, light.Length / (double)VideoWriter.FrameRate, 0.1);
        Assert.Equal(Song.playTime, sound.Length / (double)SampleRate, 0.15);
    }

    [Fact]
    public void A_film_that_takes_long_stays_that_of_its_run_and_of_its_learner()
    {
        Arm();
        var learner = ServerInterface.getUserId();
        List<PlayRecordValue> films = [];
        using (new Brake(App))
        {
            // Two runs of different accuracy, so that a film that took its score from the other
            // run, or from the latest one, would be noticed.
            foreach (var accuracy in new[] { 0.6, 1 })
            {
                App.PlayAlong(accuracy);
                Do("tap PlayToggle", "wait ScorePanel 60", "run 8");
                if (!App.Shows("ScreenRecordingSharePanel"))
                    App.Tap("_ShareButton");
                Do("run 1", "see \"视频正在合成\"");
                films.Add(Song.film!);
                Do($"see \"{ScoreRules.Hundredths(LessonState.score)}\"");
                if (accuracy < 1)
                    Do("tap RerecordingButton", "wait StopScreenRecordingButton", "run 1");
            }
            App.Act(UserManager.Instance!.LogOutReset);
            Do("wait LoginBoard", "run 1");
            App.AcceptTerms();
            Do("tap qq", "tap Accept", "signed-in");
            // Neither film is made yet, so none is listed; both are known as unfinished, but not
            // as belonging to the learner who is signed in now.
            Assert.Empty(PlayRecordValue.All());
            Assert.Equal(2, App.Stage.Shared<UnfinishedFilms>().Count);
            Assert.Equal(0, App.Stage.Shared<UnfinishedFilms>().OwnCount);
        }
        App.WaitUntil(() => films.TrueForAll(film => film.IsMade), "the films");

        Assert.NotEqual(learner, ServerInterface.getUserId());
        // The list has the newest film first, hence Reverse. Both must carry the first learner's
        // id although the second one is signed in when they are finished.
        Assert.Equal(
            films.Select(film => (film.url, learner, Instrument.Guitar, film.score, film.beyond)).Reverse(),
            PlayRecordValue.All().Select(film => (film.url, film.learner, film.instrument, film.score, film.beyond)));
        Assert.True(films[0].score < films[1].score);
    }

    [Fact]
    public void The_page_of_films_says_that_the_first_one_is_being_made_and_then_shows_it()
    {
        Arm();
        using (new Brake(App))
        {
            Do("tap PlayToggle", "wait ScorePanel 60", "run 10");
            App.Act(() => CanvasManager.instance.SwitchPanel(VeskPanel.ProfilePanel));
            Do("wait ProfilePanel", "run 2", "tap Recordings", "run 3", "see \"视频正在合成\"");
        }
        Do("wait Film/PlayButton", "gone NoPlayRecord");
    }

    [Fact]
    public void A_film_goes_with_an_account_that_is_deleted_while_it_is_being_made()
    {
        Arm();
        using (new Brake(App))
        {
            Do("tap PlayToggle", "wait ScorePanel 60");
            // There is no finished film to delete yet. The one in the making must notice the
            // deletion when the brake is released, and leave no file behind.
            App.Act(() => PlayRecordValue.DeleteAllOf(ServerInterface.getUserId()));
        }
        Do("run 1");
        Assert.Empty(Directory.GetFiles(ScreenRecorder.Folder));
    }

    [Fact]
    public void Filming_starts_without_a_count_down_too_and_a_stopped_film_is_not_kept()
    {
        Arm(countsDown: false);
        Assert.False(Song.Filming.isStartScreenRecording);
        Do("tap PlayToggle", "run 2.2", "see \"00:02\"");
        Assert.True(Song.Filming.isStartScreenRecording);

        Do("tap RerecordingButton", "tap \"确定\"", "run 1", "see \"00:00\"");
        Assert.Equal(E_States.Pause, Song.state);
        Assert.False(Song.Filming.isStartScreenRecording);
        Do("tap PlayToggle", "run 1", "tap StopScreenRecordingButton", "tap \"确定\"", "wait _BackBtn", "wait _Again");
        // Playing on after the film was stopped is ordinary practice: no filming, no red point and
        // no file may come of it.
        Do("run 0.5", "tap PlayToggle", "run 4");
        Assert.False(Song.isScreenRecording);
        Assert.False(Song.Filming.isStartScreenRecording);
        Assert.False(Song.Node.Require<Image>("redPoint").Enabled);
        Assert.Empty(Directory.GetFiles(ScreenRecorder.Folder));
    }

    [Fact]
    public void The_record_button_is_offered_before_a_performance_starts_and_never_while_practising()
    {
        SignIn();
        OpenSong();
        App.PlayAlong();
        (string[] Steps, bool IsOffered)[] stages =
        [
            (["run 0.1"], true), (["run 8"], false), (["tap PlayToggle"], true), (["tap PlayToggle", "run 4"], false),
            (["tap PlayToggle", "tap _Again"], true), (["tap PlayToggle", "tap _Model"], false), (["tap PlayToggle"], false),
            (["tap _Model"], true),
        ];
        // Each stage goes on from where the one before ended. A pause brings the button back,
        // except after the first tap on _Model, where it stays away even while paused until _Model
        // is tapped again.
        foreach (var (steps, isOffered) in stages)
        {
            Do(steps);
            Assert.True(App.Shows("ScreenRecordingButton") == isOffered, $"after {string.Join(", ", steps)}");
        }
    }

    /// <summary>
    /// The song was found by a search in the song book, so refusing must lead back there and not to
    /// the home screen.
    /// </summary>
    [Fact]
    public void Whoever_refuses_the_camera_comes_back_to_where_the_song_was_found() => Do("""
        include home
        include learner
        tap Play
        wait SongBookMapPanel
        run 2
        tap Search
        type "三根"
        tap "三根弦的早晨"
        wait PracticePanel
        run 1.5
        tap ScreenRecordingButton
        tap ok
        tap Deny
        wait SongBookMapPanel
        """);

    [Fact]
    public void The_camera_stays_on_when_the_song_opens_anew_for_another_speaker()
    {
        Arm();
        Do("speaker Television 250", "run 0.5", "tap PlayToggle", "wait LatencyMeasurePanel", "run 1", "tap \"跳过\"");
        Do("wait StopScreenRecordingButton 30", "run 1", "see \"00:00\"");
        Assert.Equal(E_States.Pause, Song.state);
        // The second change comes in the middle of a film. The song opens anew again, and the film
        // that is then made must still be finished.
        Do("tap PlayToggle", "run 8", "speaker Radio 250", "run 0.5",
            "tap PlayToggle", "wait LatencyMeasurePanel", "run 1", "tap \"跳过\"");
        Do("wait StopScreenRecordingButton 30", "run 1", "tap PlayToggle", "wait ScorePanel 60");
        App.WaitUntil(() => Song.videoUrl != "", "the film");

        // Opened in the usual way, the song must not inherit the camera from the run before.
        OpenSong();
        Assert.False(Song.isScreenRecording);
    }

    /// <summary>
    /// The options stand between input and output, so they describe the output. It is read to its
    /// end through the pipe and held in memory, which suits short films only.
    /// </summary>
    static byte[] Decode(string film, params string[] options)
    {
        var start = new ProcessStartInfo("ffmpeg", ["-nostdin", "-v", "error", "-i", film, .. options, "pipe:1"]);
        start.RedirectStandardOutput = true;
        using var ffmpeg = Process.Start(start)!;
        using var output = new MemoryStream();
        ffmpeg.StandardOutput.BaseStream.CopyTo(output);
        return output.ToArray();
    }

    /// <summary>The seconds at which the level leaps above that of the last tenth of a second.</summary>
    static List<double> Onsets(float[] sound)
    {
        // Eight samples make a millisecond, and the loudest of them is its level.
        var levels = sound.Chunk(SampleRate / 1000).Select(millisecond => millisecond.Max(Math.Abs)).ToArray();
        var floor = levels.Max() / 8;
        var onsets = new List<double>();
        // Starts at 100 because each level is compared with the 100 ms before it; a leap earlier
        // than that is not found.
        for (var ms = 100; ms < levels.Length; ms++)
        {
            // A leap is louder than an eighth of the loudest level and three times as loud as
            // anything from 100 to 10 ms earlier. The last 10 ms are left out so that a tone that
            // takes a few milliseconds to rise does not hide itself.
            if (levels[ms] > floor && levels[ms] > 3 * levels[(ms - 100)..(ms - 10)].Max())
            {
                onsets.Add(ms / 1000.0);
                // Skips the rest of the tone: after a leap at 500 ms, the next one can be found at
                // 701.
                ms += 200;
            }
        }
        return onsets;
    }

    void Arm(bool countsDown = true)
    {
        SignIn();
        // Stored after the sign-in and before the song opens, so that the song starts out with it.
        StoredSettings.SetString("CountDown", $"{countsDown}");
        OpenSong();
        Do("run 1.5", "tap ScreenRecordingButton", "tap ok", "tap Allow", "wait StopScreenRecordingButton", "see \"00:00\"");
        Assert.Equal(E_States.Pause, Song.state);
        Assert.Equal(0.0, Engine.Position);
        Assert.Equal($"{TimeSpan.FromSeconds(Engine.Duration):mm\\:ss}", App.Wait("MusicCountTime").Require<Text>().Value);
    }

    /// <summary>
    /// Until this is disposed, no film gets its sound, and the clock goes on all the same. Meanwhile ffmpeg is told to end,
    /// as by a terminal.
    /// </summary>
    sealed class Brake : IDisposable
    {
        /// <summary>
        /// Hides System.IO.Path within this class, which is why that one is written out in full
        /// here.
        /// </summary>
        const string Path = "PATH";

        // The path belongs to all tests of the process. Any of them may just be starting ffmpeg, so the folder stays.
        static readonly Lock PathInUse = new();

        readonly Driver app;
        readonly string folder = Directory.CreateDirectory(System.IO.Path.Combine(UConfig.DataFolder, "brake")).FullName;

        public Brake(Driver app)
        {
            this.app = app;
            app.HoldsFilms = true;
            // The mark must exist before the script can be found, as the script waits only while
            // the mark is there.
            File.WriteAllText(Mark, "");
            var encoder = System.IO.Path.Combine(folder, "ffmpeg");
            // Stands in for ffmpeg on the path. Only a call that names this data folder and
            // "-joined" is held; others go straight on. The script sends itself the three signals
            // and ends there unless it was started with them ignored. The path written into it is
            // the one without this folder, so that exec finds the real ffmpeg and not the script
            // again.
            File.WriteAllText(encoder, $"""
                #!/bin/sh
                case "$*" in *{UConfig.DataFolder}*-joined*)
                  for signal in HUP INT TERM; do kill -$signal $$; done
                  while [ -e {Mark} ]; do sleep 0.1; done
                esac
                PATH='{Environment.GetEnvironmentVariable(Path)}'
                exec ffmpeg "$@"

                """);
            // Read, write and execute for the owner; without the last, the script could not be
            // started.
            File.SetUnixFileMode(encoder, (UnixFileMode)0b111_000_000);
            ChangePath(path => $"{folder}:{path}");
        }

        public void Dispose()
        {
            // Takes out just its own folder, so the entry of a brake in another test stays.
            // Deleting the mark then lets waiting scripts go on within a tenth of a second.
            ChangePath(path => path.Replace($"{folder}:", ""));
            File.Delete(Mark);
            app.HoldsFilms = false;
        }

        string Mark => System.IO.Path.Combine(folder, "on");

        static void ChangePath(Func<string, string> change)
        {
            // Reading, changing and writing back must be one step, or two tests at once could lose
            // each other's entry.
            lock (PathInUse)
                Environment.SetEnvironmentVariable(Path, change(Environment.GetEnvironmentVariable(Path) ?? ""));
        }
    }

    void AddClapperboard()
    {
        var board = Song.Node.AddChild("Clapperboard");
        board.Size = new Vector2(100);
        // The board lies in the middle of the screen and must let taps through to what is below
        // it.
        board.Add<Image>().CatchesPointer = false;
        board.Add<Clapperboard>();
    }

    /// <summary>White for a moment whenever the roll shows a note arriving at the time line.</summary>
    sealed class Clapperboard : Component
    {
        protected override void Update()
        {
            var roll = Stage.Live<TablatureViewController>()!;
            var score = roll.musicData;
            // A note at 2.0 lights the board from 2.0 until just before 2.1. Notes less than 0.1
            // seconds apart melt into one clap.
            var isLit = score.notes.Exists(note => roll.playedTime - score.OnsetSeconds(note) is >= 0 and < 0.1);
            Node.Require<Image>().Color = isLit ? Color.White : Color.Black;
        }
    }
}
