/*
 * Checks how far a scroll view moves its content by drag, wheel or code, and where the content
 * comes to rest. The constructor builds a view of 400 with a content of 2400 for the tests, which
 * change the settings or the height as they need. Movement is read from the content's own X and Y.
 */
using System.Numerics;

namespace Vesk.Scene.Tests.Controls;

public class ScrollViewTests : Bench
{
    readonly ScrollView view;
    readonly Node content;

    public ScrollViewTests()
    {
        view = Box("view", 400, 400).Add<ScrollView>();
        content = view.Content = Box("content", 400, 2400, view.Node);
        // Held by its top edge, the content shows its start at Y = 0 and its end at 2400 - 400 =
        // 2000. A pull upwards makes Y grow.
        content.SetAnchor(content.Pivot = new Vector2(0.5f, 1));
        view.Node.Add<Mask>();
        Frame();
    }

    [Theory]
    [InlineData(200, false, false, 200, 200, 200)]
    [InlineData(200, true, false, 200, 500, 900)]
    [InlineData(-200, true, false, 0, 0, 0)]
    [InlineData(-200, true, true, -86, 0, 0)]
    [InlineData(1900, true, true, 1900, 2000, 2000)]
    [InlineData(1900, true, false, 1900, 2000, 2000)]
    public void A_drag_moves_the_content_and_it_comes_to_rest_within_its_ends(
        float pull, bool inertia, bool elastic, float held, float least, float most)
    {
        view.Inertia = inertia;
        view.Elastic = elastic;
        // The 30 sideways must leave X alone. Pulled 200 beyond the start, the elastic view gives
        // way by 86 and returns to 0 after the release.
        Pull(30, pull);
        Assert.Equal(held, content.Y, 1.0);
        Release(30, pull);
        Stage.Run(6);
        Assert.InRange(content.Y, least - 0.01, most + 0.01);
        Assert.Equal(0, content.X);
        Assert.Equal(Vector2.Zero, view.Velocity);
    }

    [Fact]
    public void A_late_frame_makes_no_stroke_faster()
    {
        var pull = 0f;
        Press(0, 0);
        foreach (var seconds in new[] { 0.02, 0.02, 0.02, 0.25, 0.02 })
        {
            // The hand keeps to 1000 units a second, so the late frame brings 250 units at once
            // and must not count as a faster stroke.
            Input.Move(Input.Mouse, Stage.Screen.ToPixels(new Vector2(0, pull += 1000 * (float)seconds)));
            Stage.Step(seconds);
        }
        Assert.InRange(view.Velocity.Y, 900, 1001);
    }

    [Fact]
    public void The_position_is_reported_whoever_moved_the_content()
    {
        view.OnValueChanged.Add(place => Heard.Add($"{place.Y}"));
        // 1 stands for the start and 0 for the end: (1 - 0.25) * 2000 = 1500.
        view.VerticalPosition = 0.25f;
        Assert.Equal(1500, content.Y);
        Stage.Run(0.1);
        content.Y = 0;
        Stage.Run(0.1);
        Assert.Equal("0.25 1", Story);
    }

    [Theory]
    [InlineData(2400, -2, 280)]
    [InlineData(2400, -100, 2000)]
    [InlineData(2400, 3, 0)]
    [InlineData(100, -2, 0)]
    public void The_wheel_scrolls_up_to_the_ends(float height, float notches, float expected)
    {
        content.Height = height;
        // The low content covers 100 to 200 of the view, so the pointer is above it with both
        // heights. A notch moves 140, and two make 280.
        Move(0, 150);
        Input.Scroll(new Vector2(0, notches));
        Stage.Run(1);
        Assert.Equal(expected, content.Y, 0.01);
    }

    [Theory]
    [InlineData(-150, 0)]
    [InlineData(0, 150)]
    public void A_strip_in_a_list_takes_only_sideways_drags_and_neither_clicks(float x, float y)
    {
        var strip = Box("strip", 400, 2400, content).Add<ScrollView>(strip =>
        {
            strip.Horizontal = true;
            strip.Vertical = false;
        });
        strip.Content = Box("cards", 2000, 2400, strip.Node);
        strip.Content.Add<Button>().OnClick.Add(() => Heard.Add("click"));
        // The direction decides whether strip or list takes the drag. Both are ancestors of the
        // button, so its click is lost either way.
        Pull(x, y);
        Assert.Equal(x, strip.Content.X, 0.01);
        Assert.Equal(y, content.Y, 0.01);
        Release(x, y);
        Assert.Empty(Heard);
    }
}
