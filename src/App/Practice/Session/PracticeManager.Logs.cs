/*
 * Reports taps and durations to the log server through LogRequest and to the analytics through
 * TallyoSender. A tap is a single record. Loading and the two modes are durations: BeginDuration
 * passes an id to a callback, the id is kept in a field, and the closing record carries it as
 * logId. While that field is null there is nothing to close, and the closing methods send nothing.
 */
namespace Vesk.App.Practice;

// What the log server and the analytics learn of a run.
public sealed partial class PracticeManager
{
    public const string ActionLog = "clickPracticePanelActionButton";
    public const string ClickContext = "通用-学习/练习/演奏";
    const string LoadingLog = "onePracticeLoadingDuration";
    const string PracticeModeLog = "onePracticePracticeModeDuration";
    const string PerformanceModeLog = "onePracticePerformanceModeDuration";
    const float ShortestLoggedLoading = 1;

    // The ids of the open durations; null until the server has answered.
    string? loadingLogId;
    string? practiceModeLogId;
    string? performanceModeLogId;
    double startSendTime;
    /// <summary>
    /// Goes out as the "repeat" figure when a practice duration closes, and starts again at 1 after
    /// that.
    /// </summary>
    int repeatTime = 1;

    /// <summary>The current mode as the analytics name its page.</summary>
    public string PageName => ModelType == ModelType.Practice ? "歌曲练习模式" : "歌曲表演模式";

    /// <summary>Course and lesson as the learner counts them.</summary>
    public string LevelId => $"{Playground.GetCourseData()?.order + 1}_{practice?.order + 1}";

    /// <summary>Logs a tap with the song, the mode and the map.</summary>
    public void SendActionLog(string action) =>
        ActionRecord(action, $"{ModelType}").set("context", Playground.GetMapName()).send();

    /// <summary>Logs a tap without the map. Reports rely on each action's spelling of the mode.</summary>
    public void SendActionLog(string action, string mode) => ActionRecord(action, mode).send();

    /// <summary>Tells both the log server and the analytics of a tap or a drag.</summary>
    public void LogAction(string action)
    {
        SendActionLog(action);
        TallyoSender.Send_PracticeInfo($"{ActionLog}-{practice?.mp3Id}-{action}-{ModelType}-{Playground.GetMapName()}");
    }

    /// <summary>
    /// For the analytics only. The song's id follows the action without a dash, whereas LogAction
    /// puts the id before the action.
    /// </summary>
    public void SendActionInfo(string action) =>
        TallyoSender.Send_PracticeInfo($"{ActionLog}-{action}{practice?.mp3Id}-{ModelType}-{Playground.GetMapName()}");

    public void SendPageBegin(string viewName) => SongReports.PageBegin(viewName);

    public void SendPageEnd(string viewName) => SongReports.PageEnd(viewName);

    static void SendAccompanyLog(bool isOn) => SendSwitchLog("accompaniment", isOn);

    static void SendMetronomeLog(bool isOn) => SendSwitchLog("metronome", isOn);

    /// <summary>
    /// Gives actions such as "metronome-off"; song and mode aren't part of the record.
    /// </summary>
    static void SendSwitchLog(string name, bool isOn) =>
        new LogRequest(ActionLog).set("action", $"{name}-{(isOn ? "on" : "off")}").send();

    static void OnInitializingTallyoLog() => TeacherHelp.BeginFunnels("第一首歌曲普通");

    /// <summary>
    /// Only builds the record, so that callers can add fields before they send it. Without a lesson
    /// the target is null.
    /// </summary>
    HttpRequest ActionRecord(string action, string mode) =>
        new LogRequest(ActionLog).set("target", practice?.mp3Id).set("action", action).set("mode", mode);

    /// <summary>
    /// Serves both ends of the duration: without an id it opens one, with an id it sends the record
    /// that refers to it. Each call also restarts startSendTime.
    /// </summary>
    void SendLoadingLog()
    {
        startSendTime = Clock.Time;
        var record = new LogRequest(LoadingLog);
        record.set("target", practice?.id);
        TallyoSender.Send_PracticeInfo($"{LoadingLog}-{Http_Field.TextOf(loadingLogId)}-{practice?.id}");
        if (loadingLogId == null)
            record.BeginDuration(id => loadingLogId = id);
        else
            record.set("logId", loadingLogId).send();
    }

    void CloseLoadingLog()
    {
        // The elapsed time must be compared before SendLoadingLog, which resets the start. A load
        // that took 0.8 is left unclosed, one that took 1.2 is closed.
        if (loadingLogId != null && Clock.Time - startSendTime > ShortestLoggedLoading)
            SendLoadingLog();
    }

    void SendInPracticeModeLog(bool isBegin)
    {
        if (isBegin)
            OpenModeLog(PracticeModeLog, "repeat", id => practiceModeLogId = id);
        else if (CloseModeLog(PracticeModeLog, ref practiceModeLogId, "repeat", repeatTime))
            repeatTime = 1;
    }

    void SendInPerformanceModeLog(bool isBegin)
    {
        if (isBegin)
            OpenModeLog(PerformanceModeLog, "score", id => performanceModeLogId = id);
        else
            CloseModeLog(PerformanceModeLog, ref performanceModeLogId, "score", tablatureVC.GetScore());
    }

    void OpenModeLog(string logType, string figureName, Action<string> keepId)
    {
        var record = new LogRequest(logType);
        // The figure isn't known when the mode begins, so its field goes out as null and is filled
        // by CloseModeLog.
        record.set("target", practice?.id).set(figureName, null);
        record.BeginDuration(keepId);
        TallyoSender.Send_PracticeInfo($"{logType}-{practice?.id}");
    }

    /// <summary>
    /// Returns whether a record was sent. The caller works out the figure beforehand, even if no
    /// duration is open.
    /// </summary>
    bool CloseModeLog(string logType, ref string? logId, string figureName, object figure)
    {
        if (logId == null)
            return false;
        new LogRequest(logType).set("target", practice?.id).set("logId", logId).set(figureName, figure).send();
        TallyoSender.Send_PracticeInfo($"{logType}-{practice?.id}");
        // Forgetting the id makes a second close do nothing, so BeginPass can close the other
        // mode's duration without asking whether it is open.
        logId = null;
        return true;
    }
}
