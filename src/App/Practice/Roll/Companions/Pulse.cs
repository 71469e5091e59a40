namespace Vesk.App.Practice;

/// <summary>The beat that line, ball and block share when a note arrives: out in two frames, back in ten.</summary>
sealed class Pulse
{
    // A block announces itself a little ahead of the line; the pulse waits until it has come this much nearer.
    const float LeadIn = 12;
    const int OutFrames = 2;
    const int BackFrames = 10;

    float wait;
    int frame = OutFrames + BackFrames;

    /// <summary>0 at rest, 1 at the furthest.</summary>
    public float Share => frame <= OutFrames ? (float)frame / OutFrames : 1 - (float)(frame - OutFrames) / BackFrames;

    public void Start(TablatureViewController view)
    {
        wait = LeadIn / view.speed;
        frame = 0;
    }

    public void Stop()
    {
        wait = 0;
        frame = OutFrames + BackFrames;
    }

    public void Step(float seconds)
    {
        if (wait > 0)
            wait -= seconds;
        if (wait <= 0 && frame < OutFrames + BackFrames)
            frame++;
    }
}
