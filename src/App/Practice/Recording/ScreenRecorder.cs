using System.Globalization;

namespace Vesk.App.Practice;

/// <summary>
/// Films the screen with the sound of band and instrument. Picture and sound are both laid along the song's clock, so they stay
/// in time whatever the pauses and the frame rate.
/// </summary>
public sealed class ScreenRecorder : Component, IVideoRecorder
{
    public const string DiskFullText = "994721";

    /// <summary>A film is named for the moment at which it ended.</summary>
    public const string NameFormat = "yyyy-MM-dd_HH-mm-ss";

    const int FilmWidth = 1280;

    /// <summary>What a second takes while picture and sound are joined, since the film then lies there twice.</summary>
    const int BytesPerSecond = 300_000;

    const string SavedText = "994704";

    string soundPath = "";
    VideoWriter? film;
    CanvasGroup[] offCamera = [];
    bool isPaused;

    public static string Folder => Path.Combine(UConfig.DataFolder, "recordings");

    /// <summary>Says why there is no film of the song.</summary>
    public static string FailedText => HasRoomForSong ? "994705" : DiskFullText;

    /// <summary>Whether the disk can take a film of the whole open song.</summary>
    public static bool HasRoomForSong =>
        !Disk.HasNoRoomFor((long)(BytesPerSecond * (PracticeManager.GetInstance()?.songLengthInSeconds ?? 0)));

    public static string UrlOf(string fileName) => $"/recordings/{fileName}";

    /// <summary>The screen is its own preview.</summary>
    public void StartPreview(string mp3Path) => soundPath = mp3Path;

    public void StartRecord()
    {
        StopRecorder(keepOutput: false);
        offCamera = [.. Stage.Root.GetAllBelow<OffCamera>().Select(mark => mark.Node.Require<CanvasGroup>())];
        isPaused = false;
        try
        {
            Directory.CreateDirectory(Folder);
            PeluAU.Engine.StartSongRecording(soundPath);
            film = new VideoWriter(Folder, FilmWidth, (int)(FilmWidth * Stage.Screen.Size.Y / Stage.Screen.Size.X));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            PeluAU.Engine.StopSongRecording();
            AtomicFile.TryDelete(soundPath);
            Fail(error);
        }
    }

    public void PauseRecord() => isPaused = true;

    public void ResumeRecord() => isPaused = false;

    /// <summary>Drops what was filmed; the next start begins anew.</summary>
    public void RestartRecord() => StopRecorder(keepOutput: false);

    public void StopRecorder(bool keepOutput)
    {
        if (film is not { } finished)
            return;
        film = null;
        var performance = keepOutput ? PracticeManager.GetInstance()?.film : null;

        // The next film's sound goes to the same place, so this one's waits beside the unfinished film.
        var sound = Path.Combine(Folder, $"{Guid.NewGuid():N}.part");
        try
        {
            PeluAU.Engine.StopSongRecording();
            if (performance is not null)
                File.Move(soundPath, sound);
        }
        catch (IOException error)
        {
            Fail(error);
            performance = null;
        }
        if (performance is not null)
            Save(finished, sound, performance);
        else
            Drop(finished);
    }

    protected override void OnCreate() => Stage.Provide<IVideoRecorder>(this);

    protected override void OnDestroy() => StopRecorder(keepOutput: false);

    protected override void LateUpdate()
    {
        if (film is null || isPaused)
            return;

        // This picture stands for every frame of the film to which it is nearer than the next picture will be.
        var due = (int)((PeluAU.GetElapsedFrames() + Clock.DeltaTime / 2) * VideoWriter.FrameRate) + 1 - film.FrameCount;
        if (due <= 0)
            return;
        var alphas = Array.ConvertAll(offCamera, group => group.Alpha);
        Array.ForEach(offCamera, group => group.Alpha = 0);
        film.Add(Stage.Shared<Renderer>().Snapshot(), due);
        foreach (var (group, alpha) in offCamera.Zip(alphas))
            group.Alpha = alpha;
    }

    void Drop(VideoWriter unwanted)
    {
        AtomicFile.TryDelete(soundPath);
        var busyMark = Stage.MarkBusy();
        unwanted.Discard().ContinueWith(_ => busyMark.Dispose(), TaskScheduler.Default);
    }

    static void Fail(Exception error)
    {
        AppLog.Warn($"The film can't be made: {error.Message}");
        Toast.Show(StrRes.GetText(FailedText));
    }

    /// <summary>Learner and song are written down at once, so the film is theirs whenever it is made.</summary>
    void Save(VideoWriter finished, string sound, PlayRecordValue performance)
    {
        performance.url = UrlOf(Clock.Now.ToString(NameFormat, CultureInfo.InvariantCulture) + ".mp4");
        performance.Writer = finished;
        performance.Keep();
        var making = Task.Run(() => Make(finished, sound, performance));
        Stage.Shared<UnfinishedFilms>().Add(making, performance);
        Stage.Background<string>(() => making, job =>
        {
            performance.Writer = null;
            var error = job.Error;
            if (!performance.IsOwn)
                return;
            if (error is not null)
                Fail(error);
            else
                Toast.Show(StrRes.Format(SavedText, performance.FilmPath));
        });
    }

    /// <summary>Leaves nothing to do for a frame, since none may follow.</summary>
    static async Task<string> Make(VideoWriter finished, string sound, PlayRecordValue performance)
    {
        try
        {
            await finished.Finish(sound, performance.FilmPath);
            return performance.IsComplete ? performance.url : throw new IOException("Nobody knows any longer whose it is.");
        }
        catch
        {
            performance.Delete();
            throw;
        }
        finally
        {
            AtomicFile.TryDelete(sound);
        }
    }
}
