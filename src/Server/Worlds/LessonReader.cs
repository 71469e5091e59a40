using System.Text.RegularExpressions;

namespace Vesk.Server;

/// <summary>
/// Reads the lessons of one instrument's file, and looks up the tunes and videos that they name in the library.
/// </summary>
sealed partial class LessonReader(string instrument, Entry file, Entry? library)
{
    static readonly string[] GameTypes =
        [GameLesson.MiniGame, GameLesson.ChordTrainer, GameLesson.PitchTrainer, GameLesson.RhythmTrainer];

    static readonly string[] Paces = ["slow", "lessSlow"];

    /// <summary>How the library words each pace. The build takes what is never asked for as a mistake, so all are asked for.</summary>
    readonly Dictionary<string, Entry?> paceRemarks = Paces.Append("faster").ToDictionary(pace => pace, pace => library?[pace]);

    readonly Dictionary<string, VideoLesson> taught = [];

    /// <summary>What study songs show, by the key of the song.</summary>
    readonly Dictionary<string, Video?> clips = [];

    /// <summary>
    /// A study lesson has an id of its own, even where its song is used elsewhere. One whose song was exchanged for the same at
    /// another speed names it as "formerly", and so keeps its id and all that was scored there.
    /// </summary>
    public Lesson ReadStudyLesson(Entry entry, string map)
    {
        var (lesson, name) = entry switch
        {
            _ when entry["video"] is { } video => (new VideoLesson(ReadVideo(video)), video.Text()),
            _ when entry["song"] is { } song =>
                (ReadSong(song, Paces.FirstOrDefault(entry.Flag)) with
                {
                    TeachingVideo = ReadClip(entry),
                    Guides = ReadGuides(entry),
                    Tips = ReadTips(entry),
                }, song.Text()),
            _ => ((Lesson)ReadGame(entry), entry.Text("name")),
        };

        // The app shows a description up to the first "|".
        var description = entry.Phrase("description");
        lesson = lesson with
        {
            Id = entry.Id($"lesson/{map}", name),
            Instrument = instrument,
            Name = lesson is SongLesson ? lesson.Name : entry.Phrase("name"),
            Description = entry["new"] is { } news ? Phrase.Join("|", [description, news.Phrase()]) : description,
            Day = entry.Integer("day"),
            Place = entry.Place,
        };
        if (lesson is VideoLesson clip)
            taught.TryAdd(name, clip);

        return lesson;
    }

    /// <summary>A study song shows the clip that it names, or else that of its course, wherever else it stands.</summary>
    public SongLesson WithClip(SongLesson song, Video? ofCourse)
    {
        var clip = song.TeachingVideo ?? ofCourse;
        clips[song.Song.Key] = clip;
        return song with { TeachingVideo = clip };
    }

    /// <summary>
    /// A clip of a study course, to be watched again elsewhere. Like a song it has one id outside the study maps.
    /// </summary>
    public Lesson ReadSharedVideo(Entry entry)
    {
        var clip = entry.Text();
        if (!taught.TryGetValue(clip, out var lesson))
        {
            entry.Report($"no study course before this one shows the video \"{clip}\"");
            lesson = new VideoLesson(ReadVideo(entry));
        }

        return lesson with { Id = entry.Id($"clip/{instrument}", LastingName(clip)), Day = 0, Place = entry.Place };
    }

    public Lesson ReadExercise(Entry entry, string map, string clip)
    {
        // What is in it is up to the exercise's script.
        entry.Required("play");
        return new Exercise(
            entry.OneOf("type", ["slide", "game"]),
            entry.Text("panel"),
            clip,
            entry.Phrase("left"),
            entry.Phrase("right"))
        {
            Id = entry.Id($"lesson/{map}", entry.Text("name")),
            Instrument = instrument,
            Name = entry.Phrase("name"),
            Place = entry.Place,
        };
    }

    /// <summary>A song outside the study maps has one id, wherever it stands.</summary>
    public SongLesson ReadSharedSong(Entry entry) =>
        ReadSong(entry, pace: null) with { Id = entry.Id("song", LastingName(entry.Text())) };

    /// <param name="pace">Its name says so, because the map has a faster version too.</param>
    SongLesson ReadSong(Entry entry, string? pace)
    {
        var name = entry.Text();
        var parts = SongName().Match(name).Groups;
        var style = parts["style"].Value;
        var tune = library?["tunes"]?.Row(parts["tune"].Value);
        var arrangement = library?["arrangements"]?.Row(style);
        var prefix = instrument.ToLowerInvariant();
        if (tune is null || arrangement is null || parts["instrument"].Value != prefix)
        {
            entry.Report(
                $"unknown song \"{name}\": expected {prefix}_TUNE_ARRANGEMENT, both from the library");
        }

        var atOwnSpeed = parts["speed"] is { Success: true } speed ? name.Replace(speed.Value, "") : name;
        pace ??= int.TryParse(parts["percent"].Value, out var percent) && percent > 100 ? "faster" : "";
        var title = tune?.Phrase("title") ?? Phrase.Empty;
        var remarks = new[] { library?["remarks"]?[atOwnSpeed] ?? arrangement?["suffix"], paceRemarks.GetValueOrDefault(pace) }
            .OfType<Entry>().Select(remark => remark.Phrase()).ToList();
        if (remarks.Count > 0)
            title = title.WithRemark(Phrase.Join("，", remarks));
        var song = new Song(name, parts["tune"].Value, tune?.Phrase("artist") ?? Phrase.Empty, ReadInitial(tune), entry.Place)
        {
            Key = $"{atOwnSpeed} {pace}",
            Since = tune?.Required("since")?.Date(),
            Cover = tune?.Required("cover") is { } cover ? ReadCover(cover) : null,
        };
        return new SongLesson(song, FindClip(song, parts["pattern"].Value, style), [])
        {
            Instrument = instrument,
            Name = title,
            Description = (tune?[style] ?? arrangement?["description"])?.Phrase() ?? Phrase.Empty,
            Place = song.Place,
        };
    }

    /// <summary>
    /// Finds the clip of a song outside the study maps. The file names some for songs, patterns ("strum-s8") and styles ("strum").
    /// </summary>
    Video? FindClip(Song song, string pattern, string style)
    {
        // The build takes a name that is never asked for as a mistake, so one that comes later is asked for too.
        var own = Named(song.Name);
        var ofPattern = Named(pattern);
        var ofStyle = Named(style);
        return Read(own ?? ofPattern) ?? clips.GetValueOrDefault(song.Key) ?? Read(ofStyle);

        Entry? Named(string name) => file["teachingVideos"]?[name];

        Video? Read(Entry? clip) => clip is null ? null : ReadVideo(clip);
    }

    /// <summary>In traditional characters an index goes by the strokes of the first one, as dictionaries there do.</summary>
    Phrase ReadInitial(Entry? tune)
    {
        if (tune is null || tune.Phrase("title").Traditional is not [var first, ..])
            return Phrase.Empty;

        var letter = tune.Text("initial");
        var strokes = char.IsAscii(first)
            ? letter
            : library?["strokes"]?.Members.FirstOrDefault(count => count.Value.Text().Contains(first)).Name;
        if (strokes is null)
            tune.Report($"the library's \"strokes\" lack '{first}'");

        return new Phrase(letter, strokes ?? letter);
    }

    static Cover ReadCover(Entry entry)
    {
        var match = CoverText().Match(entry.Text());
        if (!match.Success)
            entry.Report("a cover is named like \"cover-1\" or \"map-sheep #C2E486\"");

        return new Cover(match.Groups["picture"].Value, match.Groups["ground"].Value, entry.Place);
    }

    public Video ReadVideo(Entry entry)
    {
        var clip = entry.Text();
        var seconds = library?["videoSeconds"]?.Row(clip);
        if (seconds is null)
            entry.Report($"unknown video \"{clip}\": the library has no videoSeconds for it");

        return new Video(instrument, clip, (int)(seconds?.Number() ?? 0));
    }

    [GeneratedRegex(
        @"^(?<instrument>[a-z]+)_(?<tune>[a-z0-9-]+)_((?<pattern>(?<style>[a-z]+)-[a-z0-9]+)|(?<style>[a-z]+))(_up\d+)?"
        + @"(?<speed>_speed(?<percent>\d+))?(_barre)?$")]
    private static partial Regex SongName();

    [GeneratedRegex("^((?<picture>cover-([1-9]|1[0-2]))|(?<picture>[a-z0-9-]+) #(?<ground>[0-9A-F]{6}))$")]
    private static partial Regex CoverText();

    [GeneratedRegex(@"^keyboard_(?<item>key-[A-G]s?\d|rhythm-\dL?(-[a-z]+)+)_notes$")]
    private static partial Regex TrainerItemName();

    /// <summary>Songs and clips stand in many places, so the library has what they were called before.</summary>
    string LastingName(string name) => library?["formerly"]?[name]?.Text() ?? name;

    List<Guide> ReadGuides(Entry entry) =>
    [
        .. entry.OptionalList("guides").Where(guide => guide.Required("video") is not null)
            .Select(guide => new Guide(
                ReadVideo(guide["video"]!), guide["part"]?.Text() ?? "", guide.Integer("from"), guide.Integer("to"))),
    ];

    static List<PictureTip> ReadTips(Entry entry) =>
        entry.OptionalList("tips").ConvertAll(tip => new PictureTip(tip.Phrase("text"), tip.Text("picture"), tip.Place));

    GameLesson ReadGame(Entry entry)
    {
        var type = entry.OneOf("game", GameTypes);
        return new GameLesson(
            type,
            type == GameLesson.MiniGame ? entry.OneOf("variant", ["type1", "type2", "type3", "type4"]) : "",
            type == GameLesson.ChordTrainer ? entry.List("chords").ConvertAll(chord => chord.Text()) : [],
            type is GameLesson.PitchTrainer or GameLesson.RhythmTrainer ? entry.List("songs").ConvertAll(ReadTrainerItem) : [],
            type is GameLesson.ChordTrainer or GameLesson.PitchTrainer ? entry.Integer("timer") : 0)
        {
            Clip = ReadClip(entry),
        };
    }

    Video? ReadClip(Entry entry) => entry["clip"] is { } clip ? ReadVideo(clip) : null;

    static Song ReadTrainerItem(Entry entry)
    {
        var match = TrainerItemName().Match(entry.Text());
        if (!match.Success)
            entry.Report("a trainer's song is named like keyboard_key-Fs4_notes or keyboard_rhythm-4-qqh_notes");

        return new Song(entry.Text(), match.Groups["item"].Value, Phrase.Empty, Phrase.Empty, entry.Place);
    }
}
