using System.Text;

namespace Vesk.Songs;

/// <summary>Makes the folder of a song below build/media/songs, with its track from the cache where it can.</summary>
public sealed class SongBuilder(Workspace workspace, Synth synth)
{
    public const string ScoreFile = "score.xml";
    public const string LyricFile = "lyric.ksc";
    public const string TraditionalLyricFile = "lyric-traditional.ksc";
    public const string TrackFile = "track.mp3";

    readonly SongSources sources = new(workspace);

    public string Build(SongName name, Action<double>? onProgress = null)
    {
        var song = sources.Arrange(name);
        var tune = song.Tune;
        var folder = Path.Combine(workspace.Media, "songs", name.Text);
        var files = FilesOf(song).ToDictionary();
        foreach (var (file, content) in files)
            Output.Write(Path.Combine(folder, file), content);
        var track = Track(song, onProgress);
        BuildCache.LinkFile(track, Path.Combine(folder, TrackFile));

        // The server takes a song for ready when its description is there, so that comes last.
        Json.Write(Path.Combine(folder, "song.json"), new
        {
            name = name.Text,
            title = tune.Title,
            composer = tune.Composer,
            seconds = Math.Round(tune.Seconds, 3),
            tempo = tune.Tempo,
            beats = tune.Beats,
            beatType = tune.BeatType,
            bars = tune.Bars,
            notes = song.Strokes.Count,
            files = files.Append(new(TrackFile, File.ReadAllBytes(track)))
                .ToDictionary(file => file.Key, file => BuildCache.Hash(file.Value)),
        });
        return folder;
    }

    IEnumerable<(string Name, byte[] Content)> FilesOf(Song song)
    {
        var wordings = sources.Wordings();
        yield return (ScoreFile, Encoding.UTF8.GetBytes(new ScoreWriter(song).Write()));
        if (song.Tune.Lyrics.Count > 0)
        {
            yield return (LyricFile, Encoding.UTF8.GetBytes(LyricWriter.Write(wordings.Simplified(song.Tune))));
            yield return (TraditionalLyricFile, Encoding.UTF8.GetBytes(LyricWriter.Write(wordings.Traditional(song.Tune))));
        }
        foreach (var file in song.Strings == null ? KeyboardFiles.Of(song) : [])
            yield return file;
    }

    /// <summary>Tracks are cached by their notes, so that a change of words or fingers costs no rendering.</summary>
    string Track(Song song, Action<double>? onProgress)
    {
        var parts = song.Backing();
        var tune = song.Tune;
        return workspace.Cache.Sound("tracks", ".mp3", [tune.Tempo, tune.Length, Json.Text(parts)],
            () => new Mixer(synth) { OnProgress = onProgress }.Mix(parts, tune.Tempo, tune.Seconds));
    }
}
