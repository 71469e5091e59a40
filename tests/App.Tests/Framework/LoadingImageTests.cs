using Vesk.App.Start;
using Vesk.Scene;

namespace Vesk.App.Tests.Framework;

public sealed class LoadingImageTests : BareRun
{
    readonly Node screen;
    readonly Text tip;
    readonly LoadingImage loading;

    public LoadingImageTests()
    {
        screen = Stage.Root.AddChild("_LoadingImage");
        screen.AddChild("_startBtn").AddChild("_Text").Add<Text>();
        screen.AddChild("_TurnedAround").AddChild("_PrecentText").Add<Text>();
        screen.AddChild("_CircleImage");
        screen.AddChild("_LodImage").Add<RawImage>();
        tip = screen.AddChild("_DescribeBG").AddChild("_DescribeHighProfileText").Add<Text>();
        loading = screen.Add<LoadingImage>();
    }

    [Fact]
    public void Text_tips_take_turns_until_the_song_is_loaded()
    {
        loading.Init("one^two");
        loading.SetPercent(0.5f);
        Assert.Equal(["one", "two", "one"], new[] { TipAfter(1.5), TipAfter(3), TipAfter(3) });

        loading.SetPercent(0.995f);
        TipAfter(0.1);
        Assert.True(screen.Active);
        Assert.Equal("99%", screen.Require<Text>("_PrecentText").Value);
        loading.SetPercent(1);
        TipAfter(0.1);
        Assert.False(screen.Active);
    }

    [Theory]
    [InlineData("level1^4^wrist#hand^beat", 4, true)]
    [InlineData("level1^soon^wrist#missing^beat", 3, false)]
    public void The_start_button_stands_beside_the_picture_tips_as_soon_as_the_song_is_loaded(
        string description, double seconds, bool hasPicture)
    {
        File.WriteAllBytes(Path.Combine(Folder, "level1-hand.png"), new Texture(10, 92).ToPng());
        loading.Init(description);
        Assert.Equal("wrist", TipAfter(1));
        Assert.Equal(hasPicture, screen.Require<RawImage>("_LodImage").Enabled);
        Assert.False(screen["_startBtn"].Active);
        loading.SetPercent(1);
        Assert.Equal("wrist", TipAfter(0.1));
        Assert.True(screen["_startBtn"].ActiveInHierarchy);
        Assert.Equal("beat", TipAfter(seconds));
    }

    string TipAfter(double seconds)
    {
        for (var end = Stage.Clock.Time + seconds; Stage.Clock.Time < end; loading.CheckReady())
        {
            Stage.WaitUntilIdle(TimeSpan.FromMinutes(1));
            Stage.Step(0.02);
        }
        return tip.Value;
    }
}
