namespace Vesk.App.Device;

/// <summary>Sees to it that a run which is judged in time never goes on with a speaker whose latency nobody knows.</summary>
/// <param name="isNeeded">The run can't be done in silence: it also pauses when there is no speaker from the start.</param>
[Scriptable]
public sealed class SpeakerWatch(bool isNeeded = false)
{
    const string OtherSpeakerText = "994051";

    bool hadSpeaker = isNeeded;

    /// <summary>An unknown speaker is measured before the run goes on: that can't be done in the middle of a song.</summary>
    public static bool IsSpeakerUnknown => AndroidAgent.CheckIfNeedToMeasureLatency();

    /// <summary>To be asked in every frame of the run; when it must pause, the learner is told why.</summary>
    public bool MustPause(bool isJudged = true)
    {
        var hasLostSpeaker = hadSpeaker && !PeluAU.Engine.HasSpeaker;
        hadSpeaker = PeluAU.Engine.HasSpeaker;
        if (!hasLostSpeaker && !(isJudged && IsSpeakerUnknown))
            return false;
        AndroidAgent.ShowToast(StrRes.GetText(hasLostSpeaker ? AndroidAgent.NoSpeakerText : OtherSpeakerText));
        return true;
    }
}
