using System.Globalization;

namespace Vesk.App.Framework;

// Values without behaviour, which one screen sets and another reads.
public static partial class GlobalData
{
    // The device
    public static int deviceDelays { get => Get(0); set => Set(value); }
    public static bool CanGetIDFA { get => Get(false); set => Set(value); }

    // The user's profile
    public static bool hasTestSongBook { get => Get(false); set => Set(value); }
    public static bool hasTestNoteColor { get => Get(false); set => Set(value); }
    public static bool InAppReview { get => Get(false); set => Set(value); }
    public static bool showInstrumentPackage { get => Get(false); set => Set(value); }
    public static bool showInstrumentPromotions { get => Get(false); set => Set(value); }
    public static bool showPromotions { get => Get(true); set => Set(value); }
    public static string teachingAssistantWxId { get => Get(""); set => Set(value); }
    public static Json_Questionnaire? questionnaire { get => Get<Json_Questionnaire?>(null); set => Set(value); }

    // The store
    public static bool justPurchasedProduct { get => Get(false); set => Set(value); }
    public static bool ToTeacherQR { get => Get(false); set => Set(value); }

    // What one screen tells the next
    public static bool isSwitchedInstrument { get => Get(false); set => Set(value); }
    public static bool isShowTopPanelSettingsButton { get => Get(false); set => Set(value); }
    public static bool isCollectionPanel { get => Get(false); set => Set(value); }
    public static bool isOpenFromWidgets { get => Get(false); set => Set(value); }
    public static bool isTopPanelWidgetDontPlaySfx { get => Get(false); set => Set(value); }
    public static string testSongbookDateTime { get => Get(""); set => Set(value); }

    /// <summary>The day whose song book is shown: today, unless an operator has typed another.</summary>
    public static string SongBookDate => hasTestSongBook && testSongbookDateTime != ""
        ? testSongbookDateTime
        : Stage.Current.Clock.Now.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    public static string currentSelectLeaderboard { get => Get(""); set => Set(value); }

    /// <summary>The show whose film, and then whose song, was chosen in the song book.</summary>
    public static Json_VeskShowPractices? json_VeskShowPractices { get => Get<Json_VeskShowPractices?>(null); set => Set(value); }

    /// <summary>
    /// Whether the learner has found that song by the film of its show, which then stands for a teaching video.
    /// </summary>
    public static bool IsSongOfShow(string lessonId) => json_VeskShowPractices?._id == lessonId;

    public static int clickCardsInPerformanceMapTimes { get => Get(0); set => Set(value); }
}
