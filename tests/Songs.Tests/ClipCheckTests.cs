namespace Vesk.Songs.Tests;

public sealed class ClipCheckTests
{
    static readonly Workspace Checkout = Workspace.Locate();
    static readonly ClipCheck Check = new(Checkout, new Synth());

    [Fact]
    public void What_a_clip_shows_counts_in_a_song()
    {
        var clips = ClipCheck.In(Checkout).ToList();
        Assert.All(clips, clip => Assert.Null(Check.Fault(clip)));
    }
}
