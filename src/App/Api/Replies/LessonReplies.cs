namespace Vesk.App.Api;

// What the server says about levels, maps, courses and lessons. Field names are the JSON keys.

public sealed class Json_Levels
{
    public List<Json_Level> levels = [];
}

public sealed class Json_Level
{
    public string _id = "";
    public string name = "";
    public string __v = "";
    public List<Json_LevelCourses> courses = [];
    public string weight = "";
    public string description = "";
    public string chineseName = "";
    public string created = "";
}

public sealed class Json_LevelCourses
{
    public string courseId = "";
    public string name = "";
    public string order = "";
    public string _id = "";
    public string chineseName = "";
}

public sealed class Json_listByMapIdWithUnlock
{
    public string _id = "";
    public List<Json_coursesWithUnlock> courses = [];
    public string name = "";
    public string chineseName = "";
    public bool hasNewSong;
}

public sealed class Json_coursesWithUnlock
{
    public string _id = "";
    public string chineseName = "";
    public string type = "";
    public string order = "";
    public int level;
    public string degree = "";
    public string videoUrl = "";
    public string isEnabled = "";
    public string isReached = "";
    public string badgeType = "";
    public List<string> categories = [];
}

public sealed class Json_listOneWithUnlock
{
    public string _id = "";
    public string name = "";
    public string chineseName = "";
    public string type = "";
    public List<Json_lessonsWithUnlock> lessons = [];
    public string spoilerTitle = "";
    public string spoilerDescription = "";
    public string description = "";
    public string spoilerVideo = "";
    public string badgeType = "";
    public string accessory = "";
    public bool isStudyPlanStartPoint;
}

public sealed class Json_lessonsWithUnlock
{
    public string _id = "";
    public string name = "";
    public string chineseName = "";
    public string isEnabled = "";
    public string lessonType = "";
    public string order = "";
    public string description = "";
    public string highestScore = "";
    public string degree = "";
    public int level;
    public string image = "";
    public string videoUrl = "";
    public string videoLength = "";
    public int likes;
    public bool liked;
    public List<Json_LessonGuidesVideo> guides = [];
    public string hardness = "";
    public string gameType = "";
    public int playTimes;
    public string updated = "";
}

[Scriptable]
public sealed class Json_LessonGuidesVideo
{
    public string video = "";
    public float startAt;
    public float endAt;
    public bool isRead;
}

public abstract class Json_SongDetails<TFile> where TFile : new()
{
    public string _id = "";
    public string name = "";
    public TFile mp3 = new();
    public TFile video = new();
    public TFile tablature = new();
    public TFile lyric = new();
    public string chineseName = "";
    public int playTimes;
    public string loadingDesc = "";
    public bool isFavorited;
    public List<Json_LessonGuidesVideo> guides = [];
}

public sealed class Json_PracticeLessonDetails : Json_SongDetails<Json_FileDetails>;

public sealed class Json_FileDetails
{
    public string _id = "";
    public string hash = "";
}

public sealed class Json_PianoPracticeLessonDetails : Json_SongDetails<Json_PianoFileDetails>
{
    public Json_PianoFileDetails jsonMIDI = new();
    public Json_PianoFileDetails jsonShape = new();
    public List<Json_PianoFileDetails> staffPngs = [];
}

[Scriptable]
public sealed class Json_PianoFileDetails
{
    public string _id = "";
    public string link = "";
    public string hash = "";
}

public sealed class Json_MiniLessonDetails
{
    public string _id = "";
    public Json_GamePayload payload = new();
}

public sealed class Json_GamePayload
{
    public string data = "";
}

public sealed class Json_PitchTrainerLessonDetails
{
    public string _id = "";
    public string name = "";
    public string chineseName = "";
    public string gameType = "";
    public string loadingDesc = "";
    public List<Json_PitchTrainerItemData> payload = [];
}

[Scriptable]
public sealed class Json_PitchTrainerItemData
{
    public string _id = "";
    public List<Json_PianoFileDetails> staffPngs = [];
    public string mp3 = "";
    public Json_PianoFileDetails tablature = new();
    public Json_PianoFileDetails jsonMIDI = new();
    public Json_PianoFileDetails jsonShape = new();
    public Json_PianoFileDetails tipImage = new();
    public string name = "";
    public string tipDesc = "";
}

public sealed class Json_RhythmTrainerLessonDetails
{
    public string _id = "";
    public string name = "";
    public string chineseName = "";
    public string gameType = "";
    public string loadingDesc = "";
    public List<Json_RhythmTrainerItemData> payload = [];
}

[Scriptable]
public sealed class Json_RhythmTrainerItemData
{
    public string _id = "";
    public List<Json_PianoFileDetails> staffPngs = [];
    public Json_PianoFileDetails mp3 = new();
    public Json_PianoFileDetails tablature = new();
    public Json_PianoFileDetails jsonMIDI = new();
    public Json_PianoFileDetails jsonShape = new();
    public string name = "";
    public Json_PianoVideoDetails video = new();
    public string desc = "";
    public Json_PianoFileDetails image = new();
}

[Scriptable]
public sealed class Json_PianoVideoDetails
{
    public string _id = "";
    public string coverImageLink = "";
}

public sealed class Json_videoWithProtectedURL
{
    public string protectedUrl = "";
}

public sealed class Json_ReadGuide;

public sealed class Json_chord
{
    public List<Json_rule> rules = [];
}

public sealed class Json_rule
{
    public string chordName = "";
    public string instrumentName = "";
    public string chordFretPair = "";
    public string chordFingerPair = "";
}

public sealed class Json_getHashByInstrumentName
{
    public string hash = "";
}

public sealed class Json_listAllMap
{
    public List<Json_Map> maps = [];
}

public sealed class Json_Map
{
    public string _id = "";
    public string name = "";
    public string degree = "";
}
