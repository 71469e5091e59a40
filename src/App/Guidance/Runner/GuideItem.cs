namespace Vesk.App.Guidance;

/// <summary>The one runner of all guides. It moves under the screen that it guides, and ends with it at the latest.</summary>
public sealed class GuideItem : VeskElement
{
    public const int HighLightOrder = 4;

    /// <summary>A step that waits for the learner clears this; whatever it waits for sets it.</summary>
    public bool guideFlag;

    /// <summary>A step keeps all input from the screen.</summary>
    public bool isGuideMask;

    public AudioClip? clickCircleClip;
    public GuidanceTip guidanceTip = null!;
    public GuideHint guideHint = null!;
    public Node rayCastMask = null!;

    public MapGuides Maps => Node.Require<MapGuides>();

    public NoteGuide Notes => Node.Require<NoteGuide>();

    public NoInstrument NoInstrument => Node.Require<NoInstrument>();

    public SongHints Songs => Node.Require<SongHints>();

    public TunerGuides Tuner => Node.Require<TunerGuides>();

    /// <summary>Draws an object above the mask.</summary>
    public static void HighLight(Node highLightGo)
    {
        if (highLightGo.Get<Canvas>() == null)
            highLightGo.Add(new Canvas { OverrideSorting = true, SortingOrder = HighLightOrder });
    }

    public static void CancelHighLight(Node? highLightGo) => highLightGo?.Get<Canvas>()?.Remove();

    public static void SendGuideLog(string target) => LogSender.Send_Navigation(target);

    public static Node LoadPrefab(Node parent, string name)
    {
        var made = VeskResLoader.LoadAndInstantiate_Base($"Prefabs/UI/Guide/{name}", parent);
        made.LocalPosition = Vector2.Zero;
        return made;
    }

    /// <summary>Stops whatever runs; the runner stays for the guide that follows.</summary>
    public void StopPracticeNoteGuide()
    {
        Notes.StopHearingNotes();
        StopAllRoutines();
        if (guidanceTip.IsDestroyed || guidanceTip.Node.IsDestroyed)
            return;
        guidanceTip.Hide();
        guidanceTip.Node.SetParent(Node);
    }

    /// <summary>Stops whatever runs and ends the runner.</summary>
    public void TerminationGuide()
    {
        StopPracticeNoteGuide();
        Node.Destroy();
    }

    public void MoveUnder(Node screen)
    {
        Node.SetParent(screen);
        Node.Stretch();
    }

    public GuideClickButton ShowClickCircle(Node target, Action onClick)
    {
        var circle = LoadPrefab(target, "GuideClickButton").Require<GuideClickButton>();
        circle.NewShow(target, onClick, clickCircleClip);
        return circle;
    }

    /// <summary>The guide of that key is done.</summary>
    public void Finish(string key, string log)
    {
        GuideManager.MarkDone(key);
        SendGuideLog(log);
        Node.Destroy();
    }

    protected override void OnCreate() => rayCastMask.Active = false;
}
