/*
 * Gives the kinds of user action their fixed event keys and passes them through the Send overloads
 * to Report, which adds the instrument and writes the event with Tallyo. Calls without a
 * TallyoEventID share one event id and differ only in their key. Questionnaires go to Tallyo
 * directly, and coins are also reported to the log server.
 */
using Vesk.App.Learning;

namespace Vesk.App.Api;

/// <summary>Reports what the user does to the analytics, each value marked with the current instrument.</summary>
[Scriptable]
public static class TallyoSender
{
    /// <summary>
    /// The shared id of events that have no TallyoEventID of their own; the event key has to tell
    /// them apart.
    /// </summary>
    public const string normalEventId = "002";

    public static void Send(string eventKey, string eventValue, Dictionary<string, string>? additionEventDic = null) =>
        Report(normalEventId, eventKey, eventValue, additionEventDic);

    public static void Send(
        TallyoEventID eventID, string eventKey, string eventValue, Dictionary<string, string>? additionEventDic = null) =>
        Report(eventID.ToString(), eventKey, eventValue, additionEventDic);

    /// <summary>
    /// Skips Report, so the answers carry no instrument and are not written to the log.
    /// </summary>
    public static void Send_Questionnaire(string eventId, Dictionary<string, string> eventDic) => Tallyo.Event(eventId, eventDic);

    public static void Send_Login(string loginType) => Send("Login", loginType);
    public static void Send_OpenPanel(string panelName) => Send("OpenPanel", panelName);
    public static void Send_Share(string panelName) => Send("Share", panelName);
    public static void Send_PracticeInfo(string practiceInfo) => Send("PracticeInfo", practiceInfo);
    public static void Send_ScoreShareConnection(int stars) => Send("ScoreShareConnection", $"{stars} stars");
    public static void Send_Click(string s) => Send("Click", s);
    public static void Send_Click(TallyoEventID eventID, string s) => Send(eventID, "Click", s);
    public static void Send_Entry(TallyoEventID eventID, string s) => Send(eventID, "Entry", s);
    public static void Send_ABTest(string value) => Send(TallyoEventID.ABTest, "TestName", value);
    public static void Send_Guide(string s) => Send("GuideEvent", s);
    public static void Send_Widgets(string s) => Send("Widgets", s);
    public static void Send_Shortcuts(string s) => Send("Shortcuts", s);
    public static void Send_GiftPage(string s) => Send("GiftPage", s);
    public static void Send_GiftDuration(string s) => Send("GiftTime", s);
    public static void Send_SongBookIndex(string s) => Send("SongBookIndex", s);
    public static void Send_Biscuit(string s) => Send("Biscuit", s);
    public static void Send_KeyAndValue(string key, string value) => Send(key, value);

    public static void Send_Event_Key_Value(TallyoEventID tallyoEventID, string eventKey, string eventValue) =>
        Send(tallyoEventID, eventKey, eventValue);

    public static void Send_AddCoin(string s)
    {
        Send("AddCoin", s);
        new LogRequest("AddCoin").set("target", s).send();
    }

    public static void Send_EnterCourse(string s)
    {
        // Without a manager or a loaded map the name is empty, and the event is still sent.
        var mapName = PlaygroundManager.Instance?.GetMapData()?.mapName ?? "";
        // Reduces the name to the kind of map it contains, or to nothing. For a practice map and
        // the guitar the event key becomes "PracticeMap_Guitar"; for another map it is "_Guitar".
        var map = Array.Find(["StudyMap", "PracticeMap"], mapName.Contains) ?? "";
        // The grade is left blank outside the primary and intermediate grades.
        var grade = GlobalData.IsPrimary || GlobalData.IsIntermediate ? GlobalData.CurrentCourseGrade.ToString() : "";
        var place = new Dictionary<string, string> { ["MapName"] = map, ["CourseGrade"] = grade };
        Send(TallyoEventID.EnterLesson, $"{map}_{GlobalData.CurrentInstrument}", s, place);
    }

    static void Report(string eventId, string key, string value, Dictionary<string, string>? additions)
    {
        // Only this main value gets the instrument: "3 stars" becomes "3 stars_Guitar".
        var attributes = new Dictionary<string, string> { [key] = $"{value}_{GlobalData.CurrentInstrument}" };
        Logger.Log("Tallyo", $"{eventId} {key} {attributes[key]}");
        // Additions are written as they are, after the main value, so one with the same name would
        // replace it.
        foreach (var (name, text) in additions ?? [])
            attributes[name] = text;
        Tallyo.Event(eventId, attributes);
    }
}
