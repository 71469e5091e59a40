/*
 * Drives buttons, toggles, sliders, the object pool and the smoothing function through the stage
 * of the base class. Pointer calls such as Press and Tap run a frame themselves, whereas
 * properties set from code don't. Listeners write what they hear into Heard, and the tests compare
 * it as one line in Story, which checks the order of events as well as their number.
 */
namespace Vesk.Scene.Tests.Controls;

public class ControlTests : Bench
{
    [Theory]
    [InlineData(true, true, "click")]
    [InlineData(false, true, "")]
    [InlineData(true, false, "")]
    public void Only_an_interactable_button_can_be_tapped(bool own, bool ofGroup, string expected)
    {
        var group = Box("group").Add<CanvasGroup>(group => group.Interactable = ofGroup);
        // The button lies over the middle of the group, where Tap presses. Its own flag and the
        // group's must both allow the click.
        Box("button", parent: group.Node).Add<Button>(button => button.Interactable = own).OnClick.Add(() => Heard.Add("click"));
        Tap();
        Assert.Equal(expected, Story);
    }

    [Fact]
    public void A_button_sinks_while_held_and_turns_grey_when_disabled()
    {
        var button = Box("button").Add<Button>();
        button.Node.Require<Image>().Sprite = Plain(0xFF0000);
        button.PressedSprite = Plain(0x00FF00);
        button.DisabledSprite = Plain(0x0000FF);
        var label = button.Node.AddChild("label");
        // The button reaches 100 units to each side, so moving to 300 leaves it and it rises while
        // still held; coming back presses it again.
        foreach (var step in new Action[] { () => Press(), () => Move(300, 0), () => Move(0, 0), () => Release(), Disable })
        {
            step();
            // Pixel (960, 540) is the middle of the screen and so of the button. The label's y
            // shows the sinking: -7 while pressed, otherwise 0.
            Heard.Add($"{Stage.Shared<Renderer>().Capture(new Rect(960, 540, 1, 1)).GetPixel(0, 0)}/{label.Y}");
        }
        Assert.Equal("#00FF00FF/-7 #FF0000FF/0 #00FF00FF/-7 #FF0000FF/0 #0000FFFF/0", Story);

        void Disable()
        {
            button.Interactable = false;
            // Setting a property runs no frame, unlike the pointer steps, so this step needs its
            // own before the picture is taken.
            Frame();
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Setting_reports_real_changes_at_once_shown_or_not(bool shown)
    {
        var node = Stage.Root.AddChild("controls");
        node.Active = shown;
        var toggle = node.Add<Toggle>();
        var slider = node.Add<Slider>();
        var field = node.Add<InputField>();
        toggle.OnValueChanged.Add(value => Heard.Add($"{value}"));
        slider.OnValueChanged.Add(value => Heard.Add($"{value}"));
        field.OnValueChanged.Add(Heard.Add);

        // No frame runs in this test, so the reports must come from the setters themselves, even
        // on an inactive object.
        toggle.IsOn = true;
        slider.Value = 7;
        field.Text = "a";

        toggle.IsOn = true;
        // The default range ends at 1. The 7 before was cut to 1 and reported as such; 8 is cut to
        // 1 as well and is no change.
        slider.Value = 8;
        field.Text = "a";
        toggle.SetSilently(false);
        slider.SetSilently(0.5f);

        Assert.Equal("True 1 a", Story);
        Assert.False(toggle.IsOn);
        Assert.Equal(0.5f, slider.Value);
    }

    [Theory]
    [InlineData("b on", "a:False(-b) b:True(-b)")]
    [InlineData("a off", "")]
    [InlineData("a off, allowed", "a:False(--)")]
    [InlineData("a hidden, b on", "b:True(ab)")]
    public void A_group_changes_both_toggles_and_then_reports_the_old_one_first(string action, string expected)
    {
        var group = Stage.Root.AddChild("group").Add<ToggleGroup>(group => group.AllowAllOff = action.Contains("allowed"));
        var a = group.Node.AddChild("a").Add<Toggle>();
        var b = group.Node.AddChild("b").Add<Toggle>();
        a.Group = group;
        b.Group = group;
        // Switched on before the listeners are added, so that this preparation isn't heard.
        a.IsOn = true;
        foreach (var toggle in new[] { a, b })
            toggle.OnValueChanged.Add(on => Heard.Add($"{toggle.Node.Name}:{on}({(a.IsOn ? 'a' : '-')}{(b.IsOn ? 'b' : '-')})"));

        // A hidden toggle no longer takes part in its group: b goes on and a stays on, hence
        // "(ab)".
        a.Node.Active = !action.Contains("hidden");
        if (action.Contains("b on"))
            b.IsOn = true;
        else
            a.IsOn = false;
        Assert.Equal(expected, Story);
    }

    [Fact]
    public void A_slider_follows_the_pointer_and_may_be_limited_by_its_listener()
    {
        var slider = Box("slider", 400, 40).Add<Slider>(slider => slider.MaxValue = 100);
        slider.Handle = Box("knob", 40, 40, slider.Node);
        // The listener sets the value again from inside the report, and that correction has to
        // win.
        slider.OnValueChanged.Add(value => slider.Value = Math.Min(value, 80));

        Press(-100, 0);
        // The 400 units run from -200 to 200, so -100 is a quarter of the way, and 4 units more
        // make one step of 100.
        Assert.Equal(25, slider.Value);
        Move(-96, 0);
        Assert.Equal(26, slider.Value, 0.01);
        Release(900, 0);
        Assert.Equal(80, slider.Value);
        // The knob follows the corrected value, not the pointer: -200 + 0.8 * 400 = 120.
        Assert.Equal(120, slider.Handle.Position.X, 0.01);

        // Taking the knob off centre doesn't move it.
        Tap(130, 0);
        Assert.Equal(80, slider.Value);
    }

    [Fact]
    public void A_slider_may_be_given_its_value_before_its_range()
    {
        var slider = Box("slider").Add<Slider>(slider =>
        {
            // At this moment 30 lies outside the default range. The value must outlast that until
            // both limits are set, and the clone must carry it on too.
            slider.Value = 30;
            slider.MinValue = 10;
            slider.MaxValue = 50;
        });
        Assert.Equal(30, slider.Node.Clone().Require<Slider>().Value);
    }

    [Fact]
    public void The_pool_hands_each_object_out_once()
    {
        var pool = new GameObjectPool();
        var first = Box("ball");
        var lost = Box("ball");
        pool.ReturnToPool(first);
        // Returning an object twice must not put it in the pool twice, or two users would get the
        // same ball.
        pool.ReturnToPool(first);
        pool.ReturnToPool(lost);
        lost.Destroy();

        Assert.Same(first, pool.GetFromPool("ball", Stage.Root));
        Assert.True(first.ActiveInHierarchy);
        // The second ball was destroyed while in the pool and must be passed over, which leaves
        // nothing to hand out.
        Assert.Null(pool.GetFromPool("ball", Stage.Root));
    }

    [Theory]
    [InlineData(float.PositiveInfinity, 100, 100)]
    [InlineData(20, 30, 40)]
    public void Smoothing_arrives_without_overshoot_and_keeps_to_its_speed(float maxSpeed, float least, float most)
    {
        var place = 0f;
        var speed = 0f;
        for (var i = 0; i < 100; i++)
            Assert.InRange(place = Smooth.Damp(place, 100, ref speed, 0.2f, 0.02f, maxSpeed), 0, 100);
        // The 100 steps of 0.02 make 2 seconds. At a top speed of 20 that allows at most 40 units;
        // without a limit the target must be reached to within 0.01.
        Assert.InRange(place, least - 0.01, most);
    }

    /// <summary>
    /// One pixel of a single colour, so that the sprite looks the same wherever the picture is
    /// sampled.
    /// </summary>
    static Sprite Plain(int rgb)
    {
        var texture = new Texture(1, 1);
        texture.SetPixel(0, 0, Color.Rgb(rgb));
        return new Sprite(texture);
    }
}
