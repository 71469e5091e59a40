/*
 * Compares the content's height with that of the last frame, called from Update, and turns the
 * difference into a moving or resting state that drives the strings, the level widget and the
 * rooms.
 */
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

// While the map scrolls, its strings tremble; when they come to rest, the rooms rock once.
public sealed partial class PracticeMapPanel
{
    const float Trembling = 2;
    const float TremblesPerSecond = 12;
    const float SecondsToRest = 0.1f;

    float lastY;
    float restTime = SecondsToRest;

    void FollowScrolling()
    {
        var y = scrollRect.Content!.Y;
        var isMoving = Math.Abs(y - lastY) > 0.5f;
        var wasAtRest = restTime >= SecondsToRest;
        lastY = y;
        restTime = isMoving ? 0 : restTime + Clock.DeltaTime;
        var isAtRest = restTime >= SecondsToRest;
        // Later code runs on each frame of movement and once more on the frame that reaches
        // SecondsToRest, so the strings return to 0 and the rooms rock a single time.
        if (isAtRest && wasAtRest)
            return;
        if (wasAtRest && app.isChangeValueToMove)
            _ = new LeftMoveMessage();
        levelSelectWidget?.isChangeValue = !isAtRest;
        var shift = isAtRest ? 0 : Trembling * MathF.Sin((float)Clock.Time * MathF.Tau * TremblesPerSecond);
        scrollRect.Node.Require<Pose>("Strings").Shift = new(shift, 0);
        if (isAtRest)
            Array.ForEach(rooms, room => room.Rock());
    }
}
