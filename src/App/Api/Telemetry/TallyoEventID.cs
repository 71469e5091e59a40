/*
 * Names the events that TallyoSender writes by calling ToString on the member, so renaming a
 * member changes the event id in the journal, while its number does not appear there.
 */
namespace Vesk.App.Api;

/// <summary>The analytics events that have a name; the name is what is reported.</summary>
[Scriptable]
public enum TallyoEventID
{
    Announcement = 0,
    Tuner = 1,
    Guide = 2,
    Teacher = 3,
    StudyMap = 4,
    PracticeMap = 5,
    PerformMap = 6,
    Profile = 7,
    DailyAttendance = 8,
    DailyQuest = 9,
    CheckInAndTaskReward = 10,
    ProsonalPeriod = 11,
    EnterLesson = 12,
    SelectInstrument = 13,
    Musicality_Action = 14,
    StudyPiano = 15,
    PianoSong = 16,
    PianoScore = 17,
    PitchTrainer = 18,
    RhythmTrainer = 19,
    Course_Piano = 20,
    Course_Guitar = 21,
    Course_Ukulele = 22,
    Course_Musicality = 23,
    PerformDemo = 24,
    Package = 25,
    /// <summary>
    /// The numbers 26 and 28 are not taken, which is why each value is written out.
    /// </summary>
    PurchaseLeads = 27,
    ABTest = 29,
}
