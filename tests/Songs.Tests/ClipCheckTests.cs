namespace Vesk.Songs.Tests;

public sealed class ClipCheckTests
{
    /// <summary>Those whose notes are easily played in another way than songs ask for.</summary>
    static readonly string[] Techniques = ["roll", "mute", "slide", "hammer", "bend", "percussive"];

    [Fact]
    public void The_techniques_that_clips_show_count_in_songs()
    {
        var workspace = Workspace.Locate();
        var check = new ClipCheck(workspace, new Synth());
        Assert.All(ClipCheck.In(workspace).Where(clip => Techniques.Contains(clip.Clip)), clip => Assert.Null(check.Fault(clip)));
    }
}
