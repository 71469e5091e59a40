using Vesk.Hearing;

namespace Vesk.Songs;

/// <summary>Makes a video below build/media/videos with its captions and its marked sentences, from the cache where it can.</summary>
public sealed class VideoBuilder(Workspace workspace, Synth synth)
{
    const string Folder = "content/videos";

    readonly SongSources sources = new(workspace);
    readonly Soundtrack soundtrack = new(workspace, synth);

    public Film Read(WantedVideo video) => Read(video, Script(video));

    /// <summary>The names of all files that come from a video's script.</summary>
    public string[] NamesOf(WantedVideo video) =>
        [video.Name, .. Script(video).Where(line => line.Verb == "guide").Select(line => video.PartName(line.Words.FirstOrDefault("")))];

    public void Build(WantedVideo video, Action<double>? onProgress = null)
    {
        var script = Script(video);
        var film = Read(video, script);
        var cached = workspace.Cache.Folder("videos", [CodeDigest.OfVideos, video.Name, .. script.Select(Essence), .. Inputs(film)],
            folder => Write(video, film, folder, onProgress));

        // The server takes a video for ready when its picture is there, so that comes last.
        foreach (var file in Directory.GetFiles(cached).OrderBy(Path.GetExtension))
            BuildCache.LinkFile(file, Path.Combine(workspace.Media, "videos", Path.GetFileName(file)));
    }

    Film Read(WantedVideo video, List<ScriptLine> script) =>
        FilmReader.Read(script, video.Instrument, sources, video.Show is { Song.Song.Name: var song } ? sources.Arrange(SongName.Parse(song)) : null);

    static string Essence(ScriptLine line) => Json.Text(line with { Place = "" });

    /// <summary>All shows share one script, in which $1 stands for the colour of the stage and the song's cover.</summary>
    List<ScriptLine> Script(WantedVideo video) => video.Show is { Song.Song.Cover: var cover } show
        ? Script("show", $"{show.Backdrop} {cover?.Picture} {cover?.Ground}")
        : Script(video.Clip, "");

    /// <summary>A line "use NAME WORD" stands for the lines of parts/NAME, with the word in place of $1.</summary>
    List<ScriptLine> Script(string name, string argument)
    {
        var file = $"{Folder}/{name}.video";
        return
        [
            .. ScriptLine.Read(workspace.Read(file).Replace("$1", argument), file)
                .SelectMany(line => line.Verb == "use"
                    ? Script($"parts/{line.Word(0)}", line.Words.ElementAtOrDefault(1) ?? "")
                    : [line]),
        ];
    }

    /// <summary>The pictures, sounds, movements and song that a film is made from.</summary>
    string[] Inputs(Film film) =>
    [
        .. film.Shots.SelectMany(shot => shot.Actors).SelectMany(DrawingsOf).Distinct(),
        .. film.Shots.SelectMany(shot => shot.Pictures).Distinct()
            .Select(picture => workspace.Read(Easel.FileOf(workspace, picture))),
        .. film.Effects.Select(effect => Json.Text(soundtrack.ScoreOf(effect.Name))),
        Json.Text(film.Shots.SelectMany(shot => shot.Touches)),
        film.Song is { Song: var song } ? Json.Text(new object[] { song.Backing(), song.Tune.Tempo, film.Cues }) : "",
    ];

    IEnumerable<string> DrawingsOf(Actor actor)
    {
        foreach (var picture in actor.Pictures)
        {
            var file = Easel.FileOf(workspace, picture);
            if (!File.Exists(Path.Combine(workspace.Root, file)))
                throw actor.Line.Error($"unknown picture \"{picture}\"");
            yield return workspace.Read(file);
        }
    }

    void Write(WantedVideo video, Film film, string folder, Action<double>? onProgress)
    {
        var sound = Path.Combine(folder, "sound.wav");
        var whole = Path.Combine(folder, video.Name);
        SoundFile.Write(sound, soundtrack.Render(film));
        using (var easel = new Easel(workspace))
            VideoEncoder.Encode(film, easel, sound, whole + ".mp4", onProgress);
        File.Delete(sound);
        WriteFacts(whole, film, 0, film.Seconds, film.Still);

        foreach (var guide in film.Guides)
        {
            var part = Path.Combine(folder, video.PartName(guide.Name));
            VideoEncoder.Cut(whole + ".mp4", guide, part + ".mp4");
            WriteFacts(part, film, guide.From, guide.To);
        }
    }

    static void WriteFacts(string path, Film film, double start, double end, double? still = null) => Json.Write(path + ".json", new
    {
        seconds = Math.Round(end - start, 2),
        still,
        captions = film.Cues.Where(cue => cue.To > start && cue.From < end).OrderBy(cue => cue.From).Select(cue => new
        {
            from = Math.Round(cue.From - start, 2),
            to = Math.Round(cue.To - start, 2),
            simplified = cue.Simplified,
            traditional = cue.Traditional,
            x = cue.Place?.X,
            y = cue.Place?.Y,
            size = cue.Place?.Size,
        }),
    });
}
