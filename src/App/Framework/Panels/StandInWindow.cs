namespace Vesk.App.Framework;

/// <summary>A window that plays the part of a service on another machine. It is answered once.</summary>
public abstract class StandInWindow : VeskElement, IDrawScope
{
    const float FadeSeconds = 0.1f;

    protected static T Open<T>(string template) where T : StandInWindow => VeskResLoader
        .LoadAndInstantiate_Base($"Prefabs/UI/PopUpPanels/{template}", CanvasManager.instance.canvasRtf)!.Require<T>();

    /// <summary>Fades away when a last movement of that length is over. What lies below can be used at once.</summary>
    protected Sequence Close(float seconds)
    {
        var group = Node.Require<CanvasGroup>();
        group.BlocksPointer = false;
        return Node.Sequence().Insert(seconds, group.TweenAlpha(0, FadeSeconds)).Insert(seconds + FadeSeconds, Node.Destroy);
    }
}
