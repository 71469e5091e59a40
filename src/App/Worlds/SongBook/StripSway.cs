namespace Vesk.App.Worlds;

/// <summary>What stands or hangs on a strip leans against its movement, and swings back when that ends.</summary>
public sealed class StripSway : Pose
{
    const float DegreesPerSpeed = 0.003f;
    const float Stiffness = 260;
    const float Damping = 15;
    const float LongestStep = 1 / 30f;
    const float Still = 0.02f;

    /// <summary>In degrees.</summary>
    public float most = 4;

    Node? strip;
    float lastX;
    float speed;

    protected override void OnCreate() => strip = Node.GetAbove<SongBookContentEffect>()?.Node;

    protected override void OnEnable() => lastX = strip?.X ?? 0;

    protected override void Update()
    {
        if (strip is null || Clock.DeltaTime <= 0)
            return;
        var seconds = Math.Min(Clock.DeltaTime, LongestStep);
        var wanted = Math.Clamp((strip.X - lastX) / Clock.DeltaTime * DegreesPerSpeed, -most, most);
        lastX = strip.X;
        speed += (Stiffness * (wanted - Tilt) - Damping * speed) * seconds;
        Tilt += speed * seconds;
        if (wanted == 0 && Math.Abs(Tilt) < Still && Math.Abs(speed) < Still)
            (Tilt, speed) = (0, 0);
    }
}
