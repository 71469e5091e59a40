/*
 * Tells funnels apart in TallyoInfo, where a member is half of the dictionary key, and its name
 * becomes the attribute name in the journal, so renaming one changes what is reported.
 */
namespace Vesk.App.Api;

/// <summary>The funnels; a funnel is reported under its name.</summary>
[Scriptable]
public enum TallyoKey
{
    PrivacyEntry = 0,
    PrivacyClick = 1,
    ScoreEvent = 2,
    SelectInstrument = 3,
    TopPanel = 4,
    FirstEntryTopPanel = 5,
    HomeOperation = 6,
    Login = 7,
    Map = 8,
    SwitchMap = 9,
    Course = 10,
    Lesson = 11,
    ViewStudyRecord = 12,
    SongSharePanel = 13,
    ClickSongShareBotton = 14,
    StudyRecordSharePanel = 15,
    ClickStudyRecordShareBotton = 16,
    Guide = 17,
    Teacher = 18,
    TeacherClick = 19,
    TeacherEntry = 20,
}
