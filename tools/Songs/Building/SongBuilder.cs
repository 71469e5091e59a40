using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Makes the folder of a song below build/media/songs, from the cache where it can.</summary>
public sealed class SongBuilder(Workspace workspace, Synth synth)
{
    public const string ScoreFile = "score.xml";
    public const string LyricFile = "lyric.ksc";
    public const string TraditionalLyricFile = "lyric-traditional.ksc";
    public const string TrackFile = "track.mp3";

    /// <summary>Raise this when the same sources are to give another score, lyric, staff or backing.</summary>
    const int SongVersion = 13;

    /// <summary>Raise this when the same parts are to sound differently.</summary>
    const int TrackVersion = 1;

    readonly SongSources sources = new(workspace);

    public string Build(SongName name, Action<double>? onProgress = null)
    {
        var wordings = workspace.Read(Wordings.File);
        var cached = workspace.Cache.Folder("songs", [SongVersion, TrackVersion, name, wordings, .. sources.Texts(name)],
            folder => Write(sources.Arrange(name), new Wordings(wordings), folder, onProgress));
        var place = Path.Combine(workspace.Media, "songs", name.Text);
        BuildCache.Link(cached, place);
        return place;
    }

    void Write(Song song, Wordings wordings, string folder, Action<double>? onProgress)
    {
        var tune = song.Tune;
        File.WriteAllText(Path.Combine(folder, ScoreFile), new ScoreWriter(song).Write());
        if (tune.Lyrics.Count > 0)
        {
            File.WriteAllText(Path.Combine(folder, LyricFile), LyricWriter.Write(wordings.Simplified(tune)));
            File.WriteAllText(Path.Combine(folder, TraditionalLyricFile), LyricWriter.Write(wordings.Traditional(tune)));
        }
        if (song.Strings == null)
            KeyboardFiles.Write(song, folder);
        BuildCache.LinkFile(Track(song.Backing(), tune, onProgress), Path.Combine(folder, TrackFile));

        Json.Write(Path.Combine(folder, "song.json"), new
        {
            name = song.Name.Text,
            title = tune.Title,
            composer = tune.Composer,
            seconds = Math.Round(tune.Seconds, 3),
            tempo = tune.Tempo,
            beats = tune.Beats,
            beatType = tune.BeatType,
            bars = tune.Bars,
            notes = song.Strokes.Count,
            files = Directory.GetFiles(folder).Order()
                .ToDictionary(file => Path.GetFileName(file), file => BuildCache.Hash(File.ReadAllBytes(file))),
        });
    }

    /// <summary>Tracks are cached by their notes, so that a change of words or fingers costs no rendering.</summary>
    string Track(List<Part> parts, Tune tune, Action<double>? onProgress)
    {
        var cached = workspace.Cache.Folder("tracks", [TrackVersion, tune.Tempo, tune.Length, Json.Text(parts)], folder =>
            SoundFile.Write(
                Path.Combine(folder, TrackFile),
                new Mixer(synth) { OnProgress = onProgress }.Mix(parts, tune.Tempo, tune.Seconds)));
        return Path.Combine(cached, TrackFile);
    }
}
