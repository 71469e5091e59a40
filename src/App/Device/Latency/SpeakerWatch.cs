namespace Vesk.App.Device;

/// <summary>Sees to it that a run which is judged in time never goes on with a speaker whose latency nobody knows.</summary>
[Scriptable]
public sealed class SpeakerWatch
{
    bool hadSpeaker;

    /// <summary>The run has to open anew, so that the latency is measured first. It can't be measured in the middle of a song.</summary>
    public static bool MustOpenAnew => AndroidAgent.CheckIfNeedToMeasureLatency();

    /// <summary>To be asked in every frame of the run; when it must pause, the learner is told why.</summary>
    public bool MustPause(bool isJudged = true)
    {
        var hasLostSpeaker = hadSpeaker && !PeluAU.Engine.HasSpeaker;
        hadSpeaker = PeluAU.Engine.HasSpeaker;
        if (!hasLostSpeaker && !(isJudged && MustOpenAnew))
            return false;
        AndroidAgent.ShowToast(StrRes.GetText(hasLostSpeaker ? "994013" : "994051"));
        return true;
    }
}
