namespace Vesk.App.Practice;

/// <summary>What the log server and the analytics learn of a run: its taps, and how long each phase took.</summary>
public sealed class SongLogs : SongPart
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
    int repeatTime = 1;

    string Mode => $"{Song.ModelType}";

    string MapName => app.playgroundManager.GetMapName();

    /// <summary>Logs a tap with the song, the mode and the map.</summary>
    public void SendActionLog(string action) => ActionRecord(action, Mode).set("context", MapName).send();

    /// <summary>Logs a tap without the map. Reports rely on each action's spelling of the mode.</summary>
    public void SendActionLog(string action, string mode) => ActionRecord(action, mode).send();

    /// <summary>Tells both the log server and the analytics of a tap or a drag.</summary>
    public void LogAction(string action)
    {
        SendActionLog(action);
        TallyoSender.Send_PracticeInfo($"{ActionLog}-{Song.practice?.mp3Id}-{action}-{Mode}-{MapName}");
    }

    public void SendActionInfo(string action) =>
        TallyoSender.Send_PracticeInfo($"{ActionLog}-{action}{Song.practice?.mp3Id}-{Mode}-{MapName}");

    public void SendLoadingLog()
    {
        startSendTime = Clock.Time;
        var record = new LogRequest(LoadingLog);
        record.set("target", Song.practice?.id);
        TallyoSender.Send_PracticeInfo($"{LoadingLog}-{Http_Field.TextOf(loadingLogId)}-{Song.practice?.id}");
        if (loadingLogId == null)
            record.BeginDuration(id => loadingLogId = id);
        else
            record.set("logId", loadingLogId).send();
    }

    public void CloseLoadingLog()
    {
        if (loadingLogId != null && Clock.Time - startSendTime > ShortestLoggedLoading)
            SendLoadingLog();
    }

    /// <summary>A practice pass over the whole song has ended.</summary>
    public void CountPass() => repeatTime++;

    public void SendInPracticeModeLog(bool isBegin)
    {
        if (isBegin)
            OpenModeLog(PracticeModeLog, "repeat", id => practiceModeLogId = id);
        else if (CloseModeLog(PracticeModeLog, ref practiceModeLogId, "repeat", repeatTime))
            repeatTime = 1;
    }

    public void SendInPerformanceModeLog(bool isBegin)
    {
        if (isBegin)
            OpenModeLog(PerformanceModeLog, "score", id => performanceModeLogId = id);
        else
            CloseModeLog(PerformanceModeLog, ref performanceModeLogId, "score", Song.tablatureVC.GetScore());
    }

    HttpRequest ActionRecord(string action, string mode) =>
        new LogRequest(ActionLog).set("target", Song.practice?.mp3Id).set("action", action).set("mode", mode);

    void OpenModeLog(string logType, string figureName, Action<string> keepId)
    {
        var record = new LogRequest(logType);
        record.set("target", Song.practice?.id).set(figureName, null);
        record.BeginDuration(keepId);
        TallyoSender.Send_PracticeInfo($"{logType}-{Song.practice?.id}");
    }

    bool CloseModeLog(string logType, ref string? logId, string figureName, object figure)
    {
        if (logId == null)
            return false;
        new LogRequest(logType).set("target", Song.practice?.id).set("logId", logId).set(figureName, figure).send();
        TallyoSender.Send_PracticeInfo($"{logType}-{Song.practice?.id}");
        logId = null;
        return true;
    }
}
