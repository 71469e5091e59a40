namespace Vesk.App.Guidance;

// The badge that counts the tips.
public sealed partial class GuidanceTip
{
    public Node numberRect = null!;

    int tempNumberIndex = -1;

    /// <summary>The number that the next tip will bear.</summary>
    public int NumberIndex { get; private set; } = 1;

    StepBadge Badge => numberRect.Require<StepBadge>();

    void SetNumber() => Badge.SetNumber(NumberIndex++);

    // After a pause the band waits for the same note again, which keeps its number.
    void PlayToggleValueChange(ToggleValueChangeMessage message)
    {
        if (!message.isValue)
            tempNumberIndex = Node.Active ? NumberIndex : -1;
        else if (tempNumberIndex > 1)
            NumberIndex = tempNumberIndex - 1;
    }

    void PoseBadge(bool isShown)
    {
        numberRect.Active = true;
        Badge.Pose(isShown);
    }

    void ShowNumberSequence() => Badge.Enter();
}
