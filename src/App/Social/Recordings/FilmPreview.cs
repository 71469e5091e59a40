namespace Vesk.App.Social;

/// <summary>Once in view, a film moves for a moment and then stays as its own still. Only as long as it moves is it open.</summary>
public sealed class FilmPreview : Component
{
    const double Shortest = 0.8;
    const double Longest = 1.2;
    const double Moment = 0.1;

    double length;
    float sharpness;

    VideoPlayer Video => Node.Require<VideoPlayer>();

    bool IsInView => Node.GetAbove<ScrollView>()!.Node.WorldRect.Overlaps(Node.WorldRect);

    bool HasMoved => Video.IsPrepared && Video.Time >= Math.Min(length, Video.Duration);

    protected override void OnCreate() => length = Shortest + Stage.Random.NextDouble() * (Longest - Shortest);

    // It goes on from there when the list is seen again.
    protected override void OnDisable() => Video.Enabled = false;

    protected override void Update()
    {
        // The still is no larger than it was shown, so a larger window needs the last moment again.
        if (HasMoved && Stage.Screen.PixelsPerUnit > sharpness)
            Video.Time -= Moment;

        var moves = IsInView && !HasMoved;
        if (moves == Video.Enabled)
            return;
        Video.Enabled = moves;
        if (!moves)
            return;
        sharpness = Stage.Screen.PixelsPerUnit;
        Video.Play();
    }
}
