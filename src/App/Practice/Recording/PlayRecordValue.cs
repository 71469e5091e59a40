using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>A filmed performance. What is known of it lies as JSON beside the film.</summary>
public sealed class PlayRecordValue
{
    /// <summary>Its path below the data folder, with "/" before it.</summary>
    public string url = "";

    public Instrument instrument;
    public string songName = "";
    public string author = "";

    /// <summary>The id of the account; empty for a film of which nothing is known any more.</summary>
    public string learner = "";

    public float score;
    public float hit;
    public float rhythm;

    /// <summary>The share of other learners that the performance beat.</summary>
    public float beyond;

    /// <summary>Who has sent it to the server, and where friends find it there; empty until then.</summary>
    public string sharedBy = "";
    public string sharedPath = "";

    /// <summary>Makes it; null once that is over.</summary>
    internal VideoWriter? Writer { get; set; }

    public bool IsMade => Writer is null && File.Exists(FilmPath);

    /// <summary>False for one whose account was deleted while it was being made.</summary>
    internal bool IsComplete => File.Exists(FilmPath) && File.Exists(FactsPath);

    /// <summary>Whoever else uses this computer has a list of their own.</summary>
    public bool IsOwn => learner == "" || learner == ServerInterface.getUserId();

    public string FilmPath => UConfig.DataFolder + url;

    /// <summary>The file's name has it, which a copy keeps.</summary>
    public DateTime FilmedAt => DateTime.TryParseExact(
        Path.GetFileNameWithoutExtension(url), ScreenRecorder.NameFormat, CultureInfo.InvariantCulture, default, out var time)
        ? time : File.GetLastWriteTime(FilmPath);

    /// <summary>A picture of it, made when it is shared.</summary>
    public string StillPath => Path.ChangeExtension(FilmPath, ".jpg");

    /// <summary>The same film as the disk knows it.</summary>
    public PlayRecordValue Kept => Read(new FileInfo(FilmPath));

    string FactsPath => Path.ChangeExtension(FilmPath, ".json");

    /// <summary>What is known when a song has ended, but for its result.</summary>
    public static PlayRecordValue Of(VeskLesson? song) => new()
    {
        instrument = GlobalData.CurrentInstrument,
        songName = song?.chineseName ?? "",
        author = UserManager.Instance?.me?.NickName ?? "",
        learner = ServerInterface.getUserId(),
    };

    /// <summary>All finished films, the newest first.</summary>
    public static List<PlayRecordValue> All() => [.. Find("*.mp4").OrderByDescending(film => film.FilmedAt)];

    /// <summary>Those that are still being made go too.</summary>
    public static void DeleteAllOf(string learner)
    {
        foreach (var film in Find("*.json").Where(film => film.learner == learner))
        {
            AtomicFile.TryDelete(film.FactsPath);
            film.Delete();
        }
    }

    public void SetResult(PracticeState state)
    {
        score = state.score;
        hit = state.pitchScore;
        rhythm = state.rhythmScore;
        KeepUnlessDeleted();
    }

    public void SetBeyond(float share)
    {
        beyond = share;
        KeepUnlessDeleted();
    }

    public bool Keep() => AtomicFile.TryWrite(FactsPath, JsonTree.From(this).ToString());

    public bool Delete() => AtomicFile.TryDelete(FilmPath) && AtomicFile.TryDelete(FactsPath) && AtomicFile.TryDelete(StillPath);

    void KeepUnlessDeleted()
    {
        if (File.Exists(FactsPath))
            Keep();
    }

    static IEnumerable<PlayRecordValue> Find(string files) => Directory.Exists(ScreenRecorder.Folder)
        ? new DirectoryInfo(ScreenRecorder.Folder).GetFiles(files).Select(Read)
        : [];

    /// <param name="file">The film, or what is known of it.</param>
    static PlayRecordValue Read(FileInfo file)
    {
        var facts = JsonTree.Parse(AtomicFile.TryRead(Path.ChangeExtension(file.FullName, ".json"))).To<PlayRecordValue>();
        facts.url = ScreenRecorder.UrlOf(Path.ChangeExtension(file.Name, ".mp4"));
        return facts;
    }
}
