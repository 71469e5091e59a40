using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Tuner;

// When a step takes long, the teacher offers help: after 25 and after 50 seconds, each once in a run of the guide.
public sealed partial class TunerGuideHint
{
    static readonly ShowTeacherArgument[] Appearances =
        [new(25, GuideFunnel.TunerTeacher), new(50, GuideFunnel.TunerTeacherAgain)];

    readonly HashSet<ShowTeacherArgument> dueAppearances = [];

    /// <summary>Begins anew to wait for the appearances that are still due.</summary>
    public void ShowTeacher()
    {
        StopRoutine(nameof(Appear));
        foreach (var appearance in dueAppearances)
            StartRoutine(Appear(appearance));
    }

    public void ResetTeacher(bool isResetState)
    {
        Node["TeacherHint"].Active = false;
        demonstrationRect.Active = hintBgRect.Active = true;
        if (isResetState)
            dueAppearances.UnionWith(Appearances);
    }

    IEnumerator Appear(ShowTeacherArgument appearance)
    {
        yield return Wait.Seconds(appearance.delay);
        dueAppearances.Remove(appearance);
        appearance.Funnel.Send();
        Node["TeacherHint"].Active = true;
        hintBgRect.Active = demonstrationRect.Active = numberRect.Active = false;
        Node.GetAbove<TunerManager>()!.TeacherAnimStart();
        yield return Wait.Seconds(TunerManager.TeacherAnimLength);
        ResetTeacher(false);
        numberRect.Active = true;
    }

    sealed record ShowTeacherArgument(float delay, GuideFunnel Funnel);
}
