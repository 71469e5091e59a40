namespace Vesk.App.Device;

// The latency measurement, which a script leads. Latencies are milliseconds from the speaker back to the microphone.
public sealed partial class PlatformCommunication
{
    static LatencyMeasureUtils Latency => Stage.Current.Shared<LatencyMeasureUtils>();

    public bool checkIsNeedMeasureLatency() => AndroidAgent.CheckIfNeedToMeasureLatency();

    public void SetLatency(int latency) => AndroidAgent.SetLatency(latency);

    public void SkipLatency() => Latency.Skip();

    /// <summary>In force until the output is no longer watched or another one is set, and not kept.</summary>
    public void TryLatency(int latency) => Latency.Try(latency);

    public int GetLatency() => Latency.Current;

    public bool HasSpeaker() => PeluAU.Engine.HasSpeaker;

    /// <summary>Where it can't be measured, the learner sets it by eye and ear.</summary>
    public bool CanMeasureLatency() => Latency.CanMeasure;

    public void LatencyMeasureStart(bool isStart) => AndroidAgent.LatencyMeasureStart(isStart);

    public void LatencyMeasureQuit() => AndroidAgent.LatencyMeasureQuit();

    public void RegisterAudioOutPutReceiver() => AndroidAgent.RegisterAudioOutPutReceiver();

    public void UnregisterAudioOutPutReceiver() => AndroidAgent.UnregisterAudioOutPutReceiver();

    public void SendLatencySucceedLog(string str)
    {
        new LogRequest("finishDelayCheck").set("target", str).send();
        HttpRequest.Post("deviceDelay/create").enableMask(false)
            .set("userId", ServerInterface.getUserId()).set("amount", str)
            .send();
    }

    public void OnLatencyMeasureProcessCallBack(string str) => TellLatencyScript("OnProcessCallBack", str);

    public void OnLatencyMeasureFinish(string str) => TellLatencyScript("OnLatencyMeasureFinish", str);

    public void onGetBluetoothState(string str) => TellLatencyScript("OnGetBluetoothState", str);

    public void onGetWiredState(string str) => TellLatencyScript("OnGetWiredState", str);

    static void TellLatencyScript(string function, string text) => LuaUtils.CallGlobal($"LatencyMeasureManager.{function}", text);
}
