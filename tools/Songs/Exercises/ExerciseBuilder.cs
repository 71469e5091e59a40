namespace Vesk.Songs;

/// <summary>Makes the clips, tracks and data of the musicality course below build/media, from the cache where it can.</summary>
public sealed class ExerciseBuilder(Workspace workspace, Synth synth)
{
    const double Loudness = -20;

    readonly SongSources sources = new(workspace);

    /// <summary>Clips are packed with the app, so they must be there before it starts.</summary>
    public List<Action> ClipJobs() =>
    [
        () => ExerciseClips.Plucks.ToList().ForEach(Render),
        .. WantedExercise.In(workspace).Where(exercise => !ExerciseTrack.Suits(exercise))
            .Select(exercise => (Action)(() => Build(exercise))),
    ];

    /// <summary>Tracks come from the server, so the app can start without them.</summary>
    public List<Job> TrackJobs() =>
        [.. WantedExercise.In(workspace).Where(ExerciseTrack.Suits).Select(each => new Job(_ => Build(each), each.Clip))];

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
        var sound = workspace.Cache.Sound("exercises", ".mp3", [tempo, seconds, Loudness, Json.Text(parts)],
            () => new Mixer(synth).Mix(parts, tempo, seconds, Loudness));
        Output.Write(Path.Combine(workspace.Media, file), File.ReadAllBytes(sound));
    }
}
