/*
 * Answers the two requests that open a lesson screen. DescribeLesson picks the shape of the reply
 * by the lesson's type, while DescribeChordTrainer serves a game by its own id. Songs and trainer
 * items both get their files through SongFiles, which looks a song's files up once and then hands
 * out records by file name. Single exercises and the samples both get their data from PlayOf. What
 * a learner reads goes through call.Say, which chooses between the wordings of a Phrase.
 */
using System.Text.Json.Nodes;

namespace Vesk.Server;

/// <summary>What the app needs to run one lesson: the files of a song, the items of a trainer, the data of an exercise.</summary>
static class LessonOperations
{
    /// <summary>
    /// Heads the loading text that DescribeTips builds, with PictureSeconds as the second field.
    /// </summary>
    const string PictureSet = "level1";
    const int PictureSeconds = 4;

    /// <summary>
    /// Limits the sample reply to exercises on these panels. An exercise on another panel is left
    /// out there, but can still be asked for by its id.
    /// </summary>
    static readonly string[] ScriptPanels =
        ["SingPanel", "KeyboardPanel", "GuitarPerformPanel", "RhythmPanel", "ChordPanel", "ListenChoosePanel"];

    /// <summary>
    /// The two wordings are file names here, so call.Say chooses the lyric file just as it chooses
    /// text.
    /// </summary>
    static readonly Phrase LyricFile = new("lyric.ksc", "lyric-traditional.ksc");

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("course/listOneLessonByLessonInfo", DescribeLesson),
        Operation.Get("game/listOneById", DescribeChordTrainer),
    ];

    /// <summary>
    /// A request without a lessonId gets the samples, like one that names the sample id. The mini
    /// game arm must stand before the general GameLesson arm, which would match it too. A video
    /// lesson matches none of the typed arms and is refused.
    /// </summary>
    static object DescribeLesson(Call call) => call.Request["lessonId"] is null or Worlds.SampleExerciseId
        ? DescribeSampleExercises(call)
        : call.Lesson("lessonId") switch
        {
            SongLesson song => DescribeSong(call, song),
            GameLesson { GameType: GameLesson.MiniGame } game => new { _id = game.Id, payload = new { data = game.Variant } },
            GameLesson trainer => DescribeTrainer(call, trainer),
            Exercise exercise => DescribeExercise(call, exercise),
            _ => throw Refusal.BadRequest("A video lesson has no details."),
        };

    /// <summary>
    /// A missing file does not fail the reply: its record has an empty id. The lesson's own picture
    /// tips replace the general tips of its world if there is at least one.
    /// </summary>
    static object DescribeSong(Call call, SongLesson lesson)
    {
        var files = new SongFiles(call, lesson.Song);
        return new
        {
            _id = lesson.Id,
            name = lesson.Song.Name,
            chineseName = call.Say(lesson.Name),
            mp3 = files["track.mp3"],
            tablature = files["score.xml"],
            lyric = files[call.Say(LyricFile)],
            jsonMIDI = files["midi.json"],
            jsonShape = files["shape.json"],
            staffPngs = files.StaffPictures,
            video = new FileRecord(lesson.TeachingVideo?.Id ?? ""),
            playTimes = call.PlayTimes(lesson),
            loadingDesc = lesson.Tips.Count > 0 ? DescribeTips(call, lesson.Tips) : call.Say(call.Worlds.WorldOf(lesson).Tips),
            isFavorited = call.Has(Mark.Favourite, lesson),
            guides = call.DescribeGuides(lesson),
        };
    }

    /// <summary>
    /// Joins the fields with '^' and parts each text from its picture with '#'. Two tips A and B
    /// with pictures p and q give "level1^4^A#p^B#q". Nothing is escaped, so a tip's text must
    /// contain neither sign.
    /// </summary>
    static string DescribeTips(Call call, IEnumerable<PictureTip> tips) =>
        string.Join('^', [PictureSet, $"{PictureSeconds}", .. tips.Select(tip => $"{call.Say(tip.Text)}#{tip.Picture}")]);

    static object DescribeTrainer(Call call, GameLesson trainer) => new
    {
        _id = trainer.Id,
        name = trainer.GameType,
        chineseName = call.Say(trainer.Name),
        gameType = trainer.GameType,
        loadingDesc = call.Say(call.Worlds.WorldOf(trainer).Tips),
        timer = trainer.Timer,
        payload = trainer.Items.Select((item, position) => DescribeTrainerItem(call, trainer, item, position)),
    };

    /// <summary>
    /// The id is made from the trainer's id and the item's position, so moving an item within the
    /// trainer changes its id. The mp3 field has two shapes: a bare file id for the pitch trainer,
    /// a whole record for the others. The cast to object allows both in one expression.
    /// </summary>
    static object DescribeTrainerItem(Call call, GameLesson trainer, Song item, int position)
    {
        // "key-Fs4" is called "F#4", and "rhythm-4-qqh" "q q h".
        var isPitch = trainer.GameType == GameLesson.PitchTrainer;
        var last = item.Tune.Split('-')[^1];
        // The finished name is also the key for Tip, so the world's TrainerTips must be keyed by
        // "F#4" or "q q h", not by the tune.
        var name = isPitch ? last.Replace('s', '#') : string.Join(' ', last.ToCharArray());
        var files = new SongFiles(call, item);
        return new
        {
            _id = Ids.Of($"{trainer.Id}/{position}"),
            name,
            mp3 = isPitch ? files["track.mp3"]._id : (object)files["track.mp3"],
            tablature = files["score.xml"],
            jsonMIDI = files["midi.json"],
            jsonShape = files["shape.json"],
            staffPngs = files.StaffPictures,
            tipImage = files["staff-0.png"],
            tipDesc = Tip(call, trainer, name),
            image = files["staff-0.png"],
            desc = call.Say(trainer.Description),
            video = new { _id = trainer.Clip?.Id ?? "", coverImageLink = call.Cover(trainer) },
        };
    }

    static object DescribeChordTrainer(Call call)
    {
        // A lesson that is no game and a game without chords are refused alike, so the code below
        // can count on at least one chord.
        var trainer = call.Lesson("gameId") is GameLesson { Chords.Count: > 0 } game
            ? game
            : throw Refusal.NotFound("chord trainer");
        var chords = trainer.Chords.Select(chord => new { chord, tips = Tip(call, trainer, chord) });
        return new { _id = trainer.Id, chineseName = call.Say(trainer.Name), payload = new { chords, timer = trainer.Timer } };
    }

    /// <summary>
    /// Looks in the world the trainer belongs to, which need not be the world of the call. A name
    /// without a tip gets the empty phrase instead of an error.
    /// </summary>
    static string Tip(Call call, GameLesson trainer, string name) =>
        call.Say(call.Worlds.WorldOf(trainer).TrainerTips.GetValueOrDefault(name, Phrase.Empty));

    static object DescribeExercise(Call call, Exercise exercise) => new
    {
        _id = exercise.Id,
        name = call.Say(exercise.Name),
        lessonType = exercise.Type,
        left = call.Say(exercise.Left),
        right = call.Say(exercise.Right),
        panel = exercise.Panel,
        clip = exercise.Clip,
        payload = PlayOf(call, exercise),
    };

    /// <summary>
    /// For an exercise screen that was opened by hand: the first lesson of each screen, under the screen's name.
    /// </summary>
    static object DescribeSampleExercises(Call call) => new
    {
        _id = Worlds.SampleExerciseId,
        lessonType = "game",
        payload = (call.Worlds.Find(World.Musicality)?.Lessons ?? [])
            .OfType<Exercise>().Where(exercise => ScriptPanels.Contains(exercise.Panel)).DistinctBy(exercise => exercise.Panel)
            .ToDictionary(exercise => exercise.Panel, exercise => PlayOf(call, exercise)),
    };

    /// <summary>The content build renders the sounds of an exercise, and writes its data anew with clips and cues.</summary>
    static JsonNode? PlayOf(Call call, Exercise exercise)
    {
        var media = call.Backend.Media;
        // The clip is ordered before its data is read, and under the same path.
        media.Order(exercise.Clip, $"exercises/{exercise.Clip}.json");
        var play = media.RequireJson($"exercises/{exercise.Clip}.json");
        // The mp3 field is added only when the data is an object, since setting a named field on a
        // JSON array would throw. Without a track the data goes out as it was read.
        if (play is JsonObject && media.Find($"exercises/{exercise.Clip}.mp3") is { } track)
            play["mp3"] = new JsonObject { ["_id"] = track.Id, ["hash"] = track.Hash };

        return play;
    }

    /// <summary>A file as replies name it; only pictures have a link, the others are downloaded by id.</summary>
    sealed record FileRecord(string _id, string hash = "", string link = "");

    sealed class SongFiles(Call call, Song song)
    {
        /// <summary>
        /// Keyed by plain file name, such as "score.xml" or "staff-0.png".
        /// </summary>
        readonly Dictionary<string, MediaFile> files = call.Backend.Media.SongFiles(song);

        /// <summary>
        /// Counts pages up from 0 and stops at the first gap: with staff-0, staff-1 and staff-3 it
        /// gives two pages. The number of files is a sufficient bound, as there cannot be more
        /// pages than files.
        /// </summary>
        public IEnumerable<FileRecord> StaffPictures =>
            Enumerable.Range(0, files.Count).Select(page => $"staff-{page}.png")
                .TakeWhile(files.ContainsKey).Select(name => this[name]);

        /// <summary>
        /// An unknown name gives a record of empty strings, so callers need no check of their own.
        /// </summary>
        public FileRecord this[string name] => files.TryGetValue(name, out var file)
            ? new FileRecord(file.Id, file.Hash, name.EndsWith(".png") ? call.Link($"/media/{file.Name}") : "")
            : new FileRecord("");
    }
}
