namespace Vesk.Server;

/// <summary>Something a learner can pass. Progress is stored under its id.</summary>
/// <param name="Type">The app's word for the kind: video, practice, game or slide.</param>
public abstract record Lesson(string Type)
{
    public const float PassMark = 0.6f;

    public string Id { get; init; } = "";

    public string Instrument { get; init; } = "";

    public Phrase Name { get; init; } = Phrase.Empty;

    public Phrase Description { get; init; } = Phrase.Empty;

    /// <summary>The day of the study plan; zero outside it.</summary>
    public int Day { get; init; }

    public Place Place { get; init; } = new("", 0);

    /// <summary>Videos and slides pass by being watched.</summary>
    public bool IsScored => Type is "practice" or "game";
}

public sealed record VideoLesson(Video Video) : Lesson("video");

public sealed record SongLesson(Song Song, Video? TeachingVideo, IReadOnlyList<Guide> Guides) : Lesson("practice")
{
    /// <summary>Shown while the song loads, in place of the world's tips.</summary>
    public IReadOnlyList<PictureTip> Tips { get; init; } = [];
}

/// <param name="Picture">One of the app's pictures for the loading screen.</param>
public sealed record PictureTip(Phrase Text, string Picture, Place Place);

/// <summary>
/// A mini-game, which has a variant; a chord trainer, which has chords; or a keyboard trainer, which has short songs.
/// </summary>
/// <param name="Timer">Seconds for each chord or key.</param>
public sealed record GameLesson(
    string GameType, string Variant, IReadOnlyList<string> Chords, IReadOnlyList<Song> Items, float Timer)
    : Lesson("game")
{
    public const string MiniGame = "normal";
    public const string ChordTrainer = "chordTrainer";
    public const string PitchTrainer = "pitchTrainer";
    public const string RhythmTrainer = "rhythmTrainer";

    /// <summary>The clip that a keyboard trainer offers, if one shows what it is about.</summary>
    public Video? Clip { get; init; }
}

/// <summary>A slide or game of the musicality course, which a script runs.</summary>
/// <param name="Clip">The name of its sounds.</param>
public sealed record Exercise(string Type, string Panel, string Clip, Phrase Left, Phrase Right) : Lesson(Type);

/// <summary>One arrangement of a tune for one instrument, named instrument_tune_arrangement and perhaps more.</summary>
/// <param name="Initial">The letter, or number of strokes, under which the index of all songs has its title.</param>
public sealed record Song(string Name, string Tune, Phrase Artist, Phrase Initial, Place Place)
{
    /// <summary>
    /// Where this is the same, learners see one song, whatever its speed: one name, one heart, one best score and one board.
    /// </summary>
    public string Key { get; init; } = "";

    /// <summary>The day on which the song book got the tune.</summary>
    public DateOnly? Since { get; init; }

    public Cover? Cover { get; init; }
}

/// <summary>A picture of the kit.</summary>
/// <param name="Ground">The colour behind it, as in FFFFFF; empty if the picture is a whole cover.</param>
public sealed record Cover(string Picture, string Ground, Place Place)
{
    /// <summary>Under which it is served; the same for all tunes that share it.</summary>
    public string Name => Ground == "" ? Picture : $"{Picture}-{Ground}";
}

/// <summary>A marked sentence of a clip, which a song offers between two moments of its playing time.</summary>
/// <param name="Part">The name of the mark; empty for the one without a name.</param>
public sealed record Guide(Video Whole, string Part, float From, float To)
{
    public Video Video { get; } = Whole.Part(Part);
}

/// <param name="PlannedSeconds">Stands in for the length until the video has been rendered.</param>
public sealed record Video(string Instrument, string Clip, int PlannedSeconds)
{
    public string Id { get; } = Ids.Of($"video/{Instrument}/{Clip}");

    /// <summary>The marked sentence with that name, which is a short film of its own.</summary>
    public Video Part(string name = "") => new(Instrument, name == "" ? $"{Clip}-guide" : $"{Clip}-guide-{name}", 0);
}
