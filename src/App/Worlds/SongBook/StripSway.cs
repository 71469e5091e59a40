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

    /// <summary>What moves; on its own it finds the strip of the song book.</summary>
    public Node? strip;

    float lastPlace;
    float speed;

    float Place => strip is null ? 0 : strip.X + strip.Y;

    protected override void OnCreate() => strip ??= Node.GetAbove<SongBookContentEffect>()?.Node;

    protected override void OnEnable() => lastPlace = Place;

    protected override void Update()
    {
        if (strip is null || Clock.DeltaTime <= 0)
            return;
        var seconds = Math.Min(Clock.DeltaTime, LongestStep);
        var wanted = Math.Clamp((Place - lastPlace) / Clock.DeltaTime * DegreesPerSpeed, -most, most);
        lastPlace = Place;
        speed += (Stiffness * (wanted - Tilt) - Damping * speed) * seconds;
        Tilt += speed * seconds;
        if (wanted == 0 && Math.Abs(Tilt) < Still && Math.Abs(speed) < Still)
        {
            Tilt = 0;
            speed = 0;
        }
    }
}
