namespace Vesk.App.Guidance;

/// <summary>The one runner of all guides. It moves under the screen that it guides, and ends with it at the latest.</summary>
public sealed partial class GuideItem : VeskElement
{
    const int HighLightOrder = 4;

    /// <summary>A step that waits for the learner clears this; whatever it waits for sets it.</summary>
    public bool guideFlag;

    /// <summary>A step keeps all input from the screen.</summary>
    public bool isGuideMask;

    /// <summary>In the order of <see cref="Sound"/>.</summary>
    public AudioClip?[] audioClips = [];

    public GuidanceTip guidanceTip = null!;
    public GuideHint guideHint = null!;
    public Node rayCastMask = null!;

    Node canvasGo = null!;

    enum Sound
    {
        UkuleleTuned,
        GuitarTuned,
        ClickCircle,
        TourEnd,
        TourStart,
    }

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

    protected override void OnCreate()
    {
        canvasGo = Stage.Root.SearchTag("Canvas")!;
        rayCastMask.Active = false;
    }

    protected override void OnDestroy() => StopHearingNotes();

    AudioClip? Clip(Sound sound) => audioClips.ElementAtOrDefault((int)sound);

    void Play(Sound sound) => app.audioManager.PlaySFX(Clip(sound));

    void ShowClickCircle(Node target, Action onClick) =>
        LoadPrefab(target, "GuideClickButton").Require<GuideClickButton>().NewShow(target, onClick, Clip(Sound.ClickCircle));

    void Finish(string key, string log)
    {
        GuideManager.MarkDone(key);
        SendGuideLog(log);
        Node.Destroy();
    }
}
