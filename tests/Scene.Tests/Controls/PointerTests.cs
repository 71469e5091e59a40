/*
 * Checks which objects hear pointer, wheel and key input, and when a press counts as a click.
 * Listen puts small recorders on the boxes; they write "name.event" into the shared Heard list,
 * and the tests compare the Story with the expected order. Press, Move, Release and Tap play the
 * hand, while some tests speak to Input directly to decide where a frame falls. An event that is
 * missing from an expected text is as much a part of the check as those in it.
 */
using System.Numerics;

namespace Vesk.Scene.Tests.Controls;

public class PointerTests : Bench
{
    [Theory]
    [InlineData("tap", 0, 0, "child.down child.up child.click")]
    [InlineData("tremble", 6, 0, "child.down child.up child.click")]
    [InlineData("let go outside", 150, 0, "child.down child.up")]
    public void A_click_is_a_press_and_a_release_on_one_object(string what, float x, float y, string expected)
    {
        // The box that is hit has no handler of its own, so the press goes up to its parent, which
        // hears it under the name "child".
        var child = Listen<Presses>(Box("child"));
        Box(what, 50, 50, child);
        Press();
        Release(x, y);
        Assert.Equal(expected, Story);
    }

    [Theory]
    [InlineData("slides away", "pressed.down pressed.up pressed.click")]
    [InlineData("slides out of view", "pressed.down pressed.up")]
    [InlineData("is covered", "pressed.down pressed.up")]
    [InlineData("is hidden", "pressed.down")]
    [InlineData("is destroyed", "pressed.down")]
    public void What_moves_under_a_still_hand_is_clicked_while_it_can_be(string change, string expected)
    {
        // Lies behind and would hear what went to the wrong object; none of the expected stories
        // contains its name.
        Listen<Presses>(Box("beside", 2000, 2000));
        var pressed = Listen<Presses>(Box("pressed"));
        Press(95);
        // An object that slides a little still gets its click. Out of view or under a cover it
        // hears the up without a click, and a hidden or destroyed one does not hear the up either.
        Action apply = change switch
        {
            "slides away" => () => pressed.X = -50,
            "slides out of view" => () => pressed.X = -5000,
            "is covered" => () => Box("cover", 2000, 2000),
            "is hidden" => () => pressed.Active = false,
            _ => pressed.Destroy,
        };
        apply();
        Release(92);
        Assert.Equal(expected, Story);
    }

    [Theory]
    [InlineData(false, "child.down parent.begin child.up parent.drag parent.end")]
    [InlineData(true, "child.down child.begin child.drag child.up child.click child.end")]
    public void An_ancestors_drag_cancels_the_press_but_the_own_does_not(bool childDrags, string expected)
    {
        // When the parent takes the drag, the child hears its up before the parent's first drag,
        // and no click follows. When the child drags itself, its press lives on, and up and click
        // come before the end.
        var child = Listen<Presses>(Box("child", parent: Listen<Drags>(Box("parent"))));
        if (childDrags)
            Listen<Drags>(child);
        Press();
        Move(40, 0);
        Release(40, 0);
        Assert.Equal(expected, Story);
    }

    [Theory]
    [InlineData("invisible", "top")]
    [InlineData("not interactable", "top")]
    [InlineData("hidden", "below")]
    [InlineData("lets through", "below")]
    [InlineData("group lets through", "below")]
    [InlineData("sent back", "below")]
    [InlineData("no handler", null)]
    public void What_lies_on_top_is_hit(string change, string? expected)
    {
        Listen<Presses>(Box("below"));
        var top = Listen<Presses>(Box("top"));
        // A transparent, a not interactable and a handlerless object still catch the pointer. In
        // the last case nobody hears the press, because it does not fall through to the object
        // below.
        Action apply = change switch
        {
            "invisible" => () => top.Require<Image>().Color = Color.Clear,
            "not interactable" => () => top.Add<Button>().Interactable = false,
            "hidden" => () => top.Active = false,
            "lets through" => () => top.Require<Image>().CatchesPointer = false,
            "group lets through" => () => top.Add<CanvasGroup>().BlocksPointer = false,
            "sent back" => top.MoveToBack,
            _ => top.Require<Presses>().Remove,
        };
        apply();
        Press();
        Assert.Equal(expected is null ? "" : $"{expected}.down", Story);
    }

    [Fact]
    public void The_mouse_enters_and_leaves_and_turns_into_a_hand()
    {
        var button = Listen<Hovers>(Box("button")).Add<Button>();
        Move(0, 0);
        Assert.Equal(CursorShape.Hand, Input.Cursor);
        // The pointer rests here, so the cursor has to follow the state of the button by itself.
        // The exit is heard although the button can no longer be clicked.
        button.Interactable = false;
        Stage.Run(0.2);
        Assert.Equal(CursorShape.Arrow, Input.Cursor);
        Move(500, 0);
        Assert.Equal("button.enter button.exit", Story);
    }

    [Fact]
    public void A_shortcut_clicks_what_the_pointer_could_click_and_hides_its_key_from_the_screens()
    {
        var below = Box("below");
        var above = Box("above");
        foreach (var button in new[] { below, above })
        {
            button.Add<Shortcut>().Keys = [Key.Escape];
            button.Add<Button>().OnClick.Add(() =>
            {
                Heard.Add(button.Name);
                button.Active = false;
            });
        }

        // The first stroke clicks the upper button, which hides itself, and the second the lower
        // one; both are hidden from KeyWentDown. The third finds no button left and therefore
        // shows as True.
        for (var i = 0; i < 3; i++)
        {
            Input.PressKey(Key.Escape);
            Input.ReleaseKey(Key.Escape);
            Frame();
            Heard.Add($"{Input.KeyWentDown(Key.Escape)}");
        }
        Assert.Equal("above False below False True", Story);
    }

    [Fact]
    public void A_tap_between_two_frames_shows_both_its_ends()
    {
        // Press and release both arrive before the first frame. They are spread over two frames,
        // so that code which asks once per frame misses neither, and the touch still counts in the
        // frame of its release.
        Input.Press(Input.Mouse, new Vector2(5, 5));
        Input.Release(Input.Mouse, new Vector2(5, 5));
        for (var i = 0; i < 3; i++)
        {
            Frame();
            Heard.Add($"{Input.WentDown}/{Input.WentUp}/{Input.Touches.Count}");
        }
        Assert.Equal("True/False/1 False/True/1 False/False/0", Story);
    }

    [Fact]
    public void Fingers_are_followed_singly_and_a_lost_focus_clicks_nothing()
    {
        Listen<Presses>(Box("a"));
        Listen<Presses>(Box("b")).X = 400;
        Press(0, 0, id: 1);
        Press(400, 0, id: 2);
        Release(0, 0, id: 1);
        // Ends the touch of finger 2 with an up but no click, unlike the ordinary release of
        // finger 1 before it.
        Input.ReleaseAll();
        Stage.Run(0.1);
        Assert.Equal("a.down b.down a.up a.click b.up", Story);
    }

    [Theory]
    [InlineData(false, "item.down list.begin list.drag list.end item.up")]
    [InlineData(true, "list.begin list.drag item.down list.end item.up")]
    public void A_finger_on_an_item_does_not_click_it_when_another_drags_it_away(bool comesLater, string expected)
    {
        var item = Listen<Presses>(Box("item", parent: Listen<Drags>(Box("list", 2000, 2000))));
        if (!comesLater)
            Press(0, 0, id: 1);
        Press(500, 0, id: 2);
        Move(200, 0, id: 2);
        if (comesLater)
            Press(0, 0, id: 1);
        // The item goes as far as the finger pulled, from 500 to 200. A slide alone can still end
        // in a click; here the drag of the list prevents it, whether the item was pressed before
        // or after the drag began.
        item.X = -300;
        Release(200, 0, id: 2);
        Release(0, 0, id: 1);
        Assert.Equal(expected, Story);
    }

    [Fact]
    public void What_the_wheel_moves_away_from_under_a_held_button_is_not_clicked()
    {
        var item = Listen<Presses>(Box("item"));
        Press();
        // Turning the wheel during the press makes the difference to a plain slide, which can
        // still end in a click.
        Input.Scroll(Vector2.UnitY);
        Frame();
        item.X = -300;
        Release();
        Assert.Equal("item.down item.up", Story);
    }

    /// <summary>
    /// A second tap that is too close in time and place is swallowed whole, so the object below
    /// does not even hear a down. The cases put the limit between 0.45 and 0.55 s when the upper
    /// object hides, between 0.3 and 0.4 s when it moves aside, and between 30 and 50 units of
    /// distance.
    /// </summary>
    [Theory]
    [InlineData("hides", 0.1, 0, false)]
    [InlineData("hides", 0.45, 30, false)]
    [InlineData("hides", 0.55, 0, true)]
    [InlineData("hides", 0.1, 50, true)]
    [InlineData("moves aside", 0.3, 0, false)]
    [InlineData("moves aside", 0.4, 0, true)]
    public void The_second_half_of_a_double_click_spares_what_the_first_has_uncovered(
        string change, double seconds, float distance, bool clicks)
    {
        Listen<Presses>(Box("below"));
        var above = Box("above");
        above.Add<Button>().OnClick.Add(change == "hides" ? () => above.Active = false : () => above.X = 400);
        // The first tap may take time itself, so the wait is reckoned from its start and not from
        // its end.
        var start = Stage.Clock.Time;
        Tap();
        Stage.Run(start + seconds - Stage.Clock.Time);
        Tap(distance);
        Assert.Equal(clicks ? "below.down below.up below.click" : "", Story);
    }

    /// <summary>
    /// The early press is held back rather than dropped. After 30 units nothing has been heard;
    /// after 50 the down is delivered together with the drag, and the up brings no click.
    /// </summary>
    [Theory]
    [InlineData(30, "")]
    [InlineData(50, "below.down below.begin below.drag below.up below.end")]
    public void A_press_that_came_too_soon_clicks_nothing_but_can_pull(float way, string expected)
    {
        Listen<Drags>(Listen<Presses>(Box("below")));
        var above = Box("above");
        above.Add<Button>().OnClick.Add(() => above.Active = false);
        Tap();
        Press();
        Move(way, 0);
        Release(way, 0);
        Assert.Equal(expected, Story);
    }

    [Fact]
    public void An_answer_for_good_counts_only_once_the_hand_has_rested()
    {
        var answer = Listen<Presses>(Box("answer"));
        answer.Add<Deliberate>();
        answer.Add<Shortcut>().Keys = [Key.Enter];
        Action byPointer = () => Tap();
        Action byKey = () =>
        {
            Input.PressKey(Key.Enter);
            Input.ReleaseKey(Key.Enter);
            Frame();
        };

        // The tap elsewhere sets the hand in motion. The next four acts come after pauses of 0.4
        // s, 1.6 s in all, and still count for nothing, so an act that came too soon starts the
        // wait again.
        Tap(900, 400);
        foreach (var act in new[] { byPointer, byKey, byPointer, byKey })
        {
            Stage.Run(0.4);
            act();
        }
        Assert.Equal("", Story);

        // A pause of 0.5 s is enough for both ways. The key gives a click without down and up.
        foreach (var act in new[] { byPointer, byKey })
        {
            Stage.Run(0.5);
            act();
        }
        Assert.Equal("answer.down answer.up answer.click answer.click", Story);
    }

    [Fact]
    public void An_answer_for_good_does_not_count_when_it_comes_up_just_before_the_click()
    {
        var answer = Listen<Presses>(Box("answer"));
        answer.Add<Deliberate>();
        answer.Active = false;
        Stage.Run(1);
        // The hand has rested for a second by now, so it is the 0.3 s since the answer appeared
        // that are too short.
        answer.Active = true;
        Stage.Run(0.3);
        Tap();
        Assert.Equal("", Story);
    }

    [Fact]
    public void An_object_destroyed_while_pressed_hears_no_more()
    {
        var node = Listen<Drags>(Listen<Presses>(Box("gone")));
        Press();
        // Neither the up nor the begin of a drag may reach the node after this, though the release
        // lies 50 units from the press.
        node.Destroy();
        Release(50, 0);
        Assert.Equal("gone.down", Story);
    }

    [Fact]
    public void A_held_key_goes_down_once()
    {
        for (var i = 0; i < 2; i++)
        {
            // No release comes between the rounds, as with a key that repeats while it is held.
            Input.PressKey(Key.Escape);
            Frame();
            Heard.Add($"{Input.KeyWentDown(Key.Escape)}");
        }
        Assert.Equal("True False", Story);
    }

    /// <summary>
    /// Returns the node so that calls can be nested and one node can carry several recorders. They
    /// share one list, which is what shows the order between objects.
    /// </summary>
    Node Listen<T>(Node node) where T : Ear, new() => node.Add<T>(ear => ear.Heard = Heard).Node;

    abstract class Ear : Component
    {
        public List<string> Heard = [];

        protected void Note(string what) => Heard.Add($"{Node.Name}.{what}");
    }

    sealed class Presses : Ear, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler
    {
        public void OnPointerDown(PointerEvent e) => Note("down");

        public void OnPointerUp(PointerEvent e) => Note("up");

        public void OnPointerClick(PointerEvent e) => Note("click");
    }

    /// <summary>
    /// Kept apart from Presses, so that a parent or a list can take drags without hearing the
    /// presses on its children.
    /// </summary>
    sealed class Drags : Ear, IBeginDragHandler, IDragHandler, IEndDragHandler
    {
        public void OnBeginDrag(PointerEvent e) => Note("begin");

        public void OnDrag(PointerEvent e) => Note("drag");

        public void OnEndDrag(PointerEvent e) => Note("end");
    }

    sealed class Hovers : Ear, IPointerEnterHandler, IPointerExitHandler
    {
        public void OnPointerEnter(PointerEvent e) => Note("enter");

        public void OnPointerExit(PointerEvent e) => Note("exit");
    }
}
