namespace Vesk.App.Worlds;

/// <summary>The songs of a record: it turns as they move, and its arm comes down on the one in focus.</summary>
public sealed class PlayLessonScrollController : PracticeLessonScrollController
{
    const float DegreesPerUnit = 0.1f;
    const float ArmLift = 2;
    const float ArmSeconds = 0.1f;

    public Node record = null!;
    public Node arm = null!;

    protected override void LateUpdate() => record.Rotation = Way * DegreesPerUnit;

    protected override void Open(bool isOpen)
    {
        base.Open(isOpen);
        arm.TweenRotation(isOpen ? ArmLift : 0, ArmSeconds);
    }
}
