using Vesk.Hearing;

namespace Vesk.App.Device;

/// <summary>Chord recognition and recording as plain calls.</summary>
[Scriptable]
public static class MobileBridgeUtils
{
    static ChordState Chord => Stage.Current.Shared<ChordState>();

    [NotScriptable]
    public static void InitChord(Action<ChordReading> callback) => PeluAU.InitChordRec(callback);

    /// <summary>Listens for these strings from now on, with all counters at zero; -1 stands for a muted string.</summary>
    public static void SetChordPithes(int[] pitches)
    {
        foreach (var (index, midi) in pitches.Index())
            Logger.Log("debug", $"idx:{index} midi:{midi}");
        Chord.caculator = new ChordCaculator();
        PeluAU.Engine.ListenForChord(pitches);
    }

    /// <summary>Null until the first chord is set.</summary>
    public static ChordCaculator? GetCaculator() => Chord.caculator;

    public static void EndChord() => PeluAU.InitChordEnd();

    /// <summary>Scripts may call it; pushes are set up without them.</summary>
    public static void initPush() { }

    /// <returns>0 when the recording has started.</returns>
    public static int StartMp3Record(string mp3Path)
    {
        try
        {
            PeluAU.Engine.StartRecording(mp3Path);
            return 0;
        }
        catch (IOException error)
        {
            AppLog.Warn($"The recording can't start: {error.Message}");
            return -1;
        }
    }

    /// <summary>The file is complete when this returns.</summary>
    public static void EndMp3Record()
    {
        if (!PeluAU.Engine.IsRecording)
            return;
        Stage.Current.Shared<LatencyMeasureUtils>().KeepLearnerPower();
        PeluAU.Engine.StopRecording();
    }

    public static void PlayVideo(string url) => AndroidAgent.PlayVideo(url);

    sealed class ChordState
    {
        public ChordCaculator? caculator;
    }
}
