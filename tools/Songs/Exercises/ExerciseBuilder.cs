using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Makes the clips, tracks and data of the musicality course below build/media, from the cache where it can.</summary>
public sealed class ExerciseBuilder(Workspace workspace, Synth synth)
{
    /// <summary>Raise this when the same parts are to sound differently.</summary>
    const int Version = 1;

    const string SoundName = "sound.mp3";
    const double Loudness = -20;

    readonly SongSources sources = new(workspace);

    /// <summary>Clips are packed with the app, so they must be there before it starts.</summary>
    public List<Action> ClipJobs() =>
    [
        () => ExerciseClips.Plucks.ToList().ForEach(Render),
        .. Jobs(exercise => !ExerciseTrack.Suits(exercise)).Select(job => job.Work),
    ];

    /// <summary>Tracks come from the server, which waits for them.</summary>
    public List<Job> TrackJobs() => [.. Jobs(ExerciseTrack.Suits)];

    IEnumerable<Job> Jobs(Func<WantedExercise, bool> wanted) =>
        WantedExercise.In(workspace).Where(wanted).Select(exercise => new Job(() => Build(exercise), exercise.Clip));

    void Build(WantedExercise exercise)
    {
        try
        {
            var recordings = ExerciseTrack.Suits(exercise)
                ? [new ExerciseTrack(exercise, sources).Arrange()]
                : new ExerciseClips(exercise, sources).Arrange();
            foreach (var recording in recordings.DistinctBy(recording => recording.File))
                Render(recording);
            Json.Write(Path.Combine(workspace.Media, "exercises", $"{exercise.Clip}.json"), exercise.Play);
        }
        catch (ContentException error)
        {
            throw new ContentException($"{WantedExercise.WorldFile}: {exercise.Clip}: {error.Message}");
        }
    }

    void Render(Recording recording)
    {
        var (file, parts, tempo, seconds) = recording;
        var cached = workspace.Cache.Folder("exercises", [Version, tempo, seconds, Json.Text(parts)], folder =>
            SoundFile.Write(Path.Combine(folder, SoundName), new Mixer(synth).Mix(parts, tempo, seconds, Loudness)));
        BuildCache.Copy(Path.Combine(cached, SoundName), Path.Combine(workspace.Media, file));
    }
}
