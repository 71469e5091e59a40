using System.Numerics;
using Vesk.App.Framework;
using Vesk.Scene;

namespace Vesk.App.Tests.Framework;

/// <summary>The small components that turn the pointer into callbacks, or keep an object in shape.</summary>
public sealed class UiHelperTests : BareRun
{
    readonly List<string> heard = [];

    Input Input => Stage.Shared<Input>();

    [Theory]
    [InlineData(0, "down up")]
    [InlineData(100, "down begin drag up end")]
    public void Presses_and_drags_reach_their_callbacks(float pull, string expected)
    {
        var events = Box().Add<UIDragEvent>();
        events.SetPressDownEvent(Note("down"));
        events.SetBeginDragEvent(Note("begin"));
        events.SetDragEvent(Note("drag"));
        events.SetPressUpEvent(Note("up"));
        events.SetEndDragEvent(Note("end"));
        Pull(pull);
        LetGo();
        Assert.Equal(expected, string.Join(' ', heard.Distinct()));
    }

    [Fact]
    public void A_slider_and_a_field_report_the_touch_beside_their_own_work()
    {
        var slider = Box().Add<Slider>();
        slider.Node.Add<MySlider>(touch =>
        {
            touch.downEvent = Note("down");
            touch.upEvent = Note("up");
        });
        Pull(0);
        LetGo();
        var field = Box().Add<InputField>();
        EventTriggerListener.Get(field.Node).OnSelectEvent = Note("selected");
        Pull(0);
        LetGo();
        Assert.Equal("down up selected", string.Join(' ', heard));
        Assert.Equal(0.5f, slider.Value);
        Assert.True(field.IsFocused);
    }

    [Theory]
    [InlineData(0, "second")]
    [InlineData(100, "")]
    public void A_draggable_button_runs_its_latest_action_unless_it_was_dragged(float pull, string expected)
    {
        var button = Box().Add<Button>().Node.Add<DraggableButton>();
        button.SetOnClick(Note("first"));
        button.SetOnClick(Note("second"));
        Pull(pull);
        LetGo();
        Assert.Equal(expected, string.Concat(heard));
        Assert.True(button.Node.Require<Button>().Interactable);
    }

    [Theory]
    [InlineData("1v 2v 1m 2m 1^ 2^")]
    [InlineData("1v 2v 2m 2^ 1^")]
    [InlineData("1v 2v 1m 2m 2^ 2v 1^ 2^")]
    [InlineData("1v 2v 3v 3m 1m 1^ 0v 3^ 0^ 2^")]
    public void A_button_that_fingers_drag_is_tapped_by_none_of_them_but_by_the_next(string steps)
    {
        Box().Add<Button>().Node.Add<DraggableButton>().SetOnClick(Note("tap"));
        foreach (var step in steps.Split(' '))
        {
            var finger = step[0] - '0';
            Vector2 At(float height) => Stage.Screen.ToPixels(new Vector2(finger * 40, height));
            if (step[1] == 'v')
                Input.Press(finger, At(0));
            else if (step[1] == 'm')
                Input.Move(finger, At(40));
            else
                Input.Release(finger, Input.Touches.First(touch => touch.Id == finger).Position);
            Stage.Step(1 / 60.0);
        }
        Assert.Empty(heard);

        Pull(0);
        LetGo();
        Assert.Equal("tap", Assert.Single(heard));
    }

    [Fact]
    public void A_rhythm_button_shrinks_at_once_and_grows_back_softly()
    {
        var button = Box().Add<Button>().Node.Add<RhythmScaleWithSize>(scale => scale.scaleFactor = 0.5f).Node;
        Input.Press(Input.Mouse, Stage.Screen.ToPixels(Vector2.Zero));
        Stage.Step(1 / 60.0);
        Assert.Equal(0.5f, button.Scale.X);

        LetGo(0.05);
        Assert.InRange(button.Scale.X, 0.6f, 0.99f);
        Stage.Run(0.1);
        Assert.Equal(Vector2.One, button.Scale);
    }

    [Fact]
    public void A_toggle_swaps_its_pictures_and_a_list_shows_its_shadow_once_it_has_left_the_top()
    {
        var on = Box();
        var off = Box();
        var toggle = Box().Add<Toggle>();
        toggle.Node.Add<ToggleEffect>(effect =>
        {
            effect.trueRect = on;
            effect.falseRect = off;
        });
        toggle.IsOn = true;
        Assert.True(on.Active);
        Assert.False(off.Active);

        var list = Box().Add<ScrollView>();
        var shadow = Box();
        list.Content = list.Node.AddChild("content");
        list.Content.Size = new Vector2(400, 2000);
        list.Node.Add<ScrollViewShadow>(effect => effect.shadowImg = shadow.Require<Image>());
        foreach (var place in new[] { 0.9f, 1 })
        {
            list.VerticalPosition = place;
            Stage.Run(0.1);
            Assert.Equal(place < 1, shadow.Active);
        }
    }

    [Fact]
    public void A_pinned_object_stays_where_it_started_while_its_parent_moves()
    {
        var pinned = Box().AddChild("pinned");
        pinned.Add<InitRectTransform>(start => start.originAnchoredPosition = new Vector2(30, 40));
        pinned.Add<FixPosition>();
        Stage.Run(0.1);
        pinned.Parent!.X = 500;
        Stage.Run(0.1);
        Assert.Equal(new Vector2(30, 40), pinned.Position);
    }

    [Theory]
    [InlineData(1700, 1000, 1836, 1080, ScreenUtils.Tablet)]
    [InlineData(2000, 1000, 1920, 960, ScreenUtils.Normal)]
    [InlineData(2400, 1000, 1920, 800, ScreenUtils.Long)]
    public void A_shape_is_fitted_and_classed(int width, int height, float fittedWidth, float fittedHeight, int type)
    {
        var picture = Box();
        picture.Size = new Vector2(width, height);
        picture.Add<ScreenFitter>();
        Stage.Screen.Resize(width, height);
        Stage.Run(0.1);
        Assert.InRange(Vector2.Distance(new Vector2(fittedWidth, fittedHeight), picture.Size), 0, 0.01f);
        Assert.Equal(type, ScreenUtils.GetScreenType());
    }

    [Fact]
    public void Balls_appear_within_a_second_in_places_and_colours_of_their_own()
    {
        var sky = Box();
        sky.AddChild("ball").AddChild("pt").AddChild("fk").Add<Image>();
        sky.Add<EffectBalls>();
        Assert.DoesNotContain(sky.Children, ball => ball.Active);

        Stage.Run(0.9);
        Assert.InRange(sky.ChildCount, 11, 12);
        Assert.All(sky.Children, ball => Assert.True(ball.Active));
        Assert.All(sky.Children, ball => Assert.InRange(ball.Y, 150, 250));
        Assert.Equal(sky.ChildCount, sky.GetAllBelow<Image>().Skip(1).DistinctBy(image => image.Color).Count());
    }

    [Theory]
    [InlineData(1, 3, "+++", 3)]
    [InlineData(5, 3, "+++", 3)]
    [InlineData(3, 0, "-", 0)]
    [InlineData(2, -1, "+-", 0)]
    [InlineData(0, 2, "", 0)]
    public void A_list_is_filled_with_copies_of_its_first_row(int before, int count, string expected, int rows)
    {
        var list = Box();
        for (var row = 0; row < before; row++)
            list.AddChild("row").Active = row % 2 == 0;
        Assert.Equal(rows, list.CopyFirstChild(count).Length);
        Assert.Equal(expected, string.Concat(list.Children.Select(row => row.Active ? '+' : '-')));
    }

    [Theory]
    [InlineData("+-", false)]
    [InlineData("++-", true)]
    [InlineData("-+", false)]
    public void The_mask_counts_its_raises(string calls, bool covers)
    {
        Box().Add<Button>().OnClick.Add(Note("click"));
        var mask = Box().Add<UIMask>();
        foreach (var call in calls)
            mask.SetStatus(call == '+');
        Pull(0);
        LetGo();
        Assert.Equal(covers, mask.IsActive());
        Assert.Equal(covers ? 0 : 1, heard.Count);
    }

    [Fact]
    public void A_script_hears_an_objects_life_and_exactly_two_fingers()
    {
        var node = Box();
        var lua = LuaUtils.GetLuaEnv();
        lua.Global["node"] = lua.ToLua(node);
        lua.DoString("""
            local listener, seen = node:Add(LuaEventListener), {}
            trace = ''
            for slot in ('start fixedUpdate update lateUpdate onPreRender onDownTwoFingers onTwoFingers '
                .. 'onApplicationPause onDestroy'):gmatch('%a+') do
              listener[slot] = function(first, second)
                if not seen[slot] then trace = trace .. slot .. (second and second.Position.X or '') .. ' ' end
                seen[slot] = true
              end
            end
            """);

        Stage.Step(Clock.FixedStep * 1.5);
        Pull(0);
        Input.Press(1, Stage.Screen.ToPixels(new Vector2(40, 0)));
        Stage.Run(0.1);
        Stage.IsPaused = true;
        node.Destroy();
        Assert.Equal(
            "start fixedUpdate update lateUpdate onPreRender onDownTwoFingers1000 onTwoFingers1000 onApplicationPause onDestroy ",
            lua.Global["trace"].ToString());
        Assert.Empty(Failures);
    }

    Action Note(string what) => () => heard.Add(what);

    Node Box()
    {
        var node = Stage.Root.AddChild("box");
        node.Size = new Vector2(400);
        return node.Add<Image>().Node;
    }

    void Pull(float units)
    {
        Input.Press(Input.Mouse, Stage.Screen.ToPixels(Vector2.Zero));
        for (var step = 0; step <= 4; step++)
        {
            Input.Move(Input.Mouse, Stage.Screen.ToPixels(new Vector2(0, units * step / 4)));
            Stage.Step(1 / 60.0);
        }
    }

    void LetGo(double andWait = 0.1)
    {
        Input.Release(Input.Mouse, Input.PointerPosition);
        Stage.Run(andWait);
        Assert.Empty(Failures);
    }
}
