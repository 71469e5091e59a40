using System.Collections;
using NoteRequest = Vesk.Hearing.NoteRequest;

namespace Vesk.App.Practice;

/// <summary>One note of a sing exercise: it asks the engine about it once, grades the answer and tells the script.</summary>
public sealed class Sing : VeskElement
{
    const float Precision = 0.2f;
    const int Slots = 6;
    const float PerfectMs = 125;
    const float GoodMs = 200;
    const int TestSpreadMs = 250;

    int midiNote;
    float durationTime;
    bool isInit;
    bool isCanDetect;
    bool isDetected;

    public enum SingType { Perfect, Good, Miss }

    [Scriptable]
    public int Index { get; set; }

    /// <summary>Its slot in the engine, which answers only the last request of each slot.</summary>
    [Scriptable]
    public int CallbackIndex { get; set; }

    public bool isHit { get; private set; }

    public static SingType Grade(float onsetDiff, bool isPitchMatched) =>
        !isPitchMatched || Math.Abs(onsetDiff) >= GoodMs ? SingType.Miss
        : onsetDiff is < -PerfectMs or >= PerfectMs ? SingType.Good
        : SingType.Perfect;

    [Scriptable]
    public void Init(int index)
    {
        Index = index;
        CallbackIndex = index % Slots;
        isDetected = isInit = isCanDetect = false;
    }

    [Scriptable]
    public void SetNote(string noteName, float duration)
    {
        midiNote = NotePitchChart.Instance.GetMidiFromName(noteName);
        AppLog.Info($"SetNote() {noteName} = {midiNote}");
        durationTime = duration;
        isInit = true;
    }

    /// <summary>The second of the song at which the note is due.</summary>
    [Scriptable]
    public double? Due { get; set; }

    /// <summary>The note is due 0.2 s after detection starts, unless it is told when.</summary>
    [Scriptable]
    public void SetCanDetect(bool canDetect) => isCanDetect = canDetect;

    /// <summary>For developers without a microphone: reports a right note at a random time.</summary>
    public IEnumerator TestForPC()
    {
        OnAnalysisReady(Stage.Random.Next(-TestSpreadMs, TestSpreadMs), isPitchMatched: true);
        yield return null;
    }

    protected override void LateUpdate()
    {
        if (!isInit || isDetected || !isCanDetect)
            return;
        AppLog.Info($"StartDetectNotes() index = {Index} midiNote = {midiNote}");
        isDetected = true;
        var request = new NoteRequest(CallbackIndex, [midiNote])
        {
            Time = Due, Window = Precision, Duration = durationTime, Sung = true,
        };
        PeluAU.TryNotes(request, verdict => OnAnalysisReady(verdict.OnsetMs, verdict.Matched));
    }

    void OnAnalysisReady(float onsetDiff, bool isPitchMatched)
    {
        if (Node.IsDestroyed)
            return;
        var type = Grade(onsetDiff, isPitchMatched);
        isHit = type != SingType.Miss;
        AppLog.Info($"OnAnalysisReady() {onsetDiff} {isPitchMatched} slot = {CallbackIndex} index = {Index} {type}");
        LuaUtils.CallGlobal("SingManager.instance.SetSingNoteItemEffectText", Index, type);
    }
}
