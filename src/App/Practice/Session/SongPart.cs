namespace Vesk.App.Practice;

/// <summary>Something on the practice panel with a task of its own: a component on the panel's object, or below it.</summary>
public abstract class SongPart : VeskElement
{
    protected PracticeManager Song => field ??= Node.GetAbove<PracticeManager>()!;

    /// <summary>Shows itself as the mode wants it. It may be hidden, and not created yet.</summary>
    public virtual void OnModeSwitched(bool isPerformance) { }
}
