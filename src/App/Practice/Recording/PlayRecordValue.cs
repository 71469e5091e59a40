using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>A filmed performance. What is known of it lies as JSON beside the film.</summary>
public sealed class PlayRecordValue
{
    /// <summary>Its path below the data folder, with "/" before it; empty while the film is being made.</summary>
    public string url = "";

    /// <summary>Null for films from before it was kept.</summary>
    public Instrument instrument;

    public string songName = "";
    public string author = "";

    /// <summary>The id of the account; empty for films from before it was kept.</summary>
    public string learner = "";

    public float score;
    public float hit;
    public float rhythm;

    /// <summary>The share of other learners that the performance beat.</summary>
    public float beyond;

    /// <summary>Who has sent it to the server, and where friends find it there; empty until then.</summary>
    public string sharedBy = "";
    public string sharedPath = "";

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

    public static PlayRecordValue Of(VeskLesson? song, PracticeState? state, string url) => new()
    {
        url = url,
        instrument = GlobalData.CurrentInstrument,
        songName = song?.chineseName ?? "",
        author = UserManager.Instance?.me?.NickName ?? "",
        learner = ServerInterface.getUserId(),
        score = state?.score ?? 0,
        hit = state?.pitchScore ?? 0,
        rhythm = state?.rhythmScore ?? 0,
        beyond = state?.betterThanOtherUsersPercentage ?? 0,
    };

    /// <summary>All finished films, the newest first.</summary>
    public static List<PlayRecordValue> All() => Directory.Exists(ScreenRecorder.Folder)
        ? [.. new DirectoryInfo(ScreenRecorder.Folder).GetFiles("*.mp4").Select(Read).OrderByDescending(film => film.FilmedAt)]
        : [];

    public static void DeleteAllOf(string learner) => All().FindAll(film => film.learner == learner).ForEach(film => film.Delete());

    public void Keep() => AtomicFile.TryWrite(FactsPath, JsonTree.From(this).ToString());

    public bool Delete() => AtomicFile.TryDelete(FilmPath) && AtomicFile.TryDelete(FactsPath) && AtomicFile.TryDelete(StillPath);

    static PlayRecordValue Read(FileInfo film)
    {
        var facts = JsonTree.Parse(AtomicFile.TryRead(Path.ChangeExtension(film.FullName, ".json"))).To<PlayRecordValue>();
        facts.url = ScreenRecorder.UrlOf(film.Name);
        return facts;
    }
}
