/*
 * Draws a still player with an arm over it whose pose follows Shot.Pulse or, in a film without
 * strings, a single picture that the pulse pushes down.
 */
namespace Vesk.Songs;

/// <summary>The learner with the video's instrument, playing what is heard.</summary>
public sealed class LearnerActor(Entrance entrance) : Actor(entrance, Easel.Around(640, 320, 500, 500))
{
    const int ArmPoses = 5;

    /// <summary>The pose in which the hand waits near the strings.</summary>
    const int Rest = 2;

    /// <summary>
    /// Draw picks poses from Rest to ArmPoses - 1, so the range lists 2, 3 and 4; the two must
    /// cover the same poses.
    /// </summary>
    public override IEnumerable<string> Pictures => Shot.Film.Strings == null
        ? ["learner-keyboard"]
        : Enumerable.Range(Rest, ArmPoses - Rest).Select(Arm).Append(Body);

    string Body => $"intro-player-{Shot.Film.Instrument}";

    protected override void Draw(Easel easel, double time)
    {
        var pulse = Shot.Pulse(time);
        if (Shot.Film.Strings == null)
        {
            easel.Picture("learner-keyboard", Place.MidX, Place.MidY + 5 * pulse, Place.Height);
            return;
        }
        easel.Picture(Body, Place.MidX, Place.MidY, Place.Height);
        // A pulse of 0 gives pose 2, 0.5 gives 3 and 1 gives 4.
        easel.Picture(Arm((int)Math.Round(float.Lerp(Rest, ArmPoses - 1, pulse))), Place.MidX, Place.MidY, Place.Height);
    }

    string Arm(int pose) => $"intro-arm-{Shot.Film.Instrument}-{pose}";
}
