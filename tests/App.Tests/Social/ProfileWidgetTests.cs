using Vesk.App.Social;
using Vesk.App.Tests.Framework;
using Vesk.Scene;

namespace Vesk.App.Tests.Social;

public sealed class ProfileWidgetTests : BareRun
{
    [Theory]
    [InlineData(0, 5, "00")]
    [InlineData(12, 9, "09")]
    [InlineData(12, 10, "10")]
    [InlineData(12, 40, "12")]
    public void A_counter_takes_a_step_each_second_frame_up_to_its_target(int target, int steps, string shown)
    {
        var counter = Stage.Root.AddChild("Counter");
        counter.Add<Text>();
        counter.Add(new ProfileTimeCount { time = 2 }).StartCount(target);

        Frames(2 * steps);

        Assert.Equal(shown, counter.Require<Text>().Value);
    }

    [Fact]
    public void A_counter_shows_a_lower_target_and_goes_on_from_where_it_was()
    {
        var text = Stage.Root.AddChild("Counter").Add<Text>();
        var counter = text.Node.Add<ProfileTimeCount>();
        List<string> shown = [];
        foreach (var (target, frames) in new[] { (12, 12), (5, 1), (14, 1) })
        {
            counter.StartCount(target);
            Frames(frames);
            shown.Add(text.Value);
        }
        Assert.Equal(["12", "05", "13"], shown);
    }

    [Theory]
    [InlineData(0.8f, 5, 0.5f)]
    [InlineData(0.8f, 20, 0.8f)]
    [InlineData(0.3f, 5, 0.3f)]
    public void A_slider_fills_at_its_speed_up_to_its_target(float target, int frames, float expected)
    {
        var slider = Stage.Root.AddChild("Slider").Add<Slider>();
        var filling = slider.Node.Add<ProfileSlider>();
        filling.StartMove(target);
        Frames(frames);
        Assert.Equal(expected, slider.Value, 0.001f);

        filling.StartMove(0.1f);
        Frames(1);
        Assert.Equal(0.1f, slider.Value, 0.001f);
    }

    void Frames(int count)
    {
        for (var i = 0; i < count; i++)
            Stage.Step(0.1);
    }
}
