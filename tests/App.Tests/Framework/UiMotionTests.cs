using System.Globalization;
using System.Numerics;
using Vesk.App.Framework;
using Vesk.App.Guidance;
using Vesk.Scene;

namespace Vesk.App.Tests.Framework;

public sealed class UiMotionTests : BareRun
{
    Input Input => Stage.Shared<Input>();

    [Theory]
    [InlineData("released")]
    [InlineData("disabled")]
    [InlineData("hidden")]
    public void A_pressed_button_shrinks_and_always_grows_back(string ending)
    {
        var button = Box(200).Add<Button>();
        button.Node.SetScale(2);
        button.Node.Add<ButtonScaleWhenPressed>();
        Pull(0);
        Assert.Equal(1.9, button.Node.Scale.X, 0.001);

        button.Interactable = ending != "disabled";
        button.Node.Active = ending != "hidden";
        LetGo(0.15);
        Assert.Equal(new Vector2(2), button.Node.Scale);
    }

    [Theory]
    [InlineData(3000, 100, 101)]
    [InlineData(3000, 300, 486.3)]
    [InlineData(3000, -300, 0)]
    [InlineData(1200, 110, 120)]
    [InlineData(500, 300, 0)]
    public void The_page_glides_and_ends_within_its_limits(float height, float pull, float expected)
    {
        // The window has another shape by the time the page is pulled.
        Stage.Screen.Resize(800, 600);
        var content = Box(height);
        Box(1080).Add<Tool_ScrollView>(page => page.contentRect = content);
        content.Y = 1;
        Pull(pull);
        LetGo(1);
        Assert.Equal(expected, content.Y, 0.1);
        Assert.False(Tool_ScrollView.stopCorDrag);
    }

    [Theory]
    [InlineData(1, -1)]
    [InlineData(20, -0.05f)]
    public void The_page_follows_a_touchpad_as_far_as_a_wheel(int reports, float notches)
    {
        var content = Box(3000);
        Box(1080).Add<Tool_ScrollView>(page => page.contentRect = content);
        Input.Move(Input.Mouse, Stage.Screen.ToPixels(Vector2.Zero));
        for (var report = 0; report < reports; report++)
        {
            Input.Scroll(new Vector2(0, notches));
            Stage.Run(0.02);
        }
        Stage.Run(1);
        Assert.Equal(160, content.Y, 0.1);
    }

    [Fact]
    public void A_page_that_is_held_before_it_is_let_go_stays_there()
    {
        var content = Box(3000);
        Box(1080).Add<Tool_ScrollView>(page => page.contentRect = content);
        content.Y = 1;
        Pull(300);
        Stage.Run(1);
        var held = content.Y;
        LetGo(1);
        Assert.Equal(held, content.Y);
    }

    [Theory]
    [InlineData(1, 1, 0)]
    [InlineData(3, 25, 140)]
    public void Of_a_hand_that_was_still_only_what_follows_counts(int frames, float step, float glide)
    {
        var content = Box(3000);
        Box(1080).Add<Tool_ScrollView>(page => page.contentRect = content);
        content.Y = 1;
        Pull(300);
        Stage.Run(0.5);
        var way = 300f;
        for (var frame = 0; frame < frames; frame++)
        {
            Input.Move(Input.Mouse, Stage.Screen.ToPixels(new Vector2(0, way += step)));
            Stage.Step(1 / 60.0);
        }
        var y = content.Y;
        LetGo(1);
        Assert.Equal(glide, content.Y - y, 15.0);
    }

    // By the milliseconds of their frames. The hand moves 1.5 units in each, and is lifted in the middle of the last frame.
    [Theory]
    [InlineData(16, 16, 16, 16, 16, 16, 16, 16)]
    [InlineData(16, 16, 16, 16, 16, 16, 16, 4)]
    [InlineData(33, 33, 33, 33, 33)]
    [InlineData(7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7)]
    [InlineData(16, 16, 16, 250, 16, 16, 16)]
    [InlineData(16, 16, 16, 16, 16, 16, 16, 250)]
    public void Equal_strokes_glide_equally_far_whatever_the_frames(params int[] frames)
    {
        var content = Box(3000);
        Box(1080).Add<Tool_ScrollView>(page => page.contentRect = content);
        content.Y = 1;
        Input.Press(Input.Mouse, Stage.Screen.ToPixels(Vector2.Zero));
        Stage.Step(1 / 60.0);
        var way = 0f;
        foreach (var (index, frame) in frames.Index())
        {
            way += 1.5f * frame / (index == frames.Length - 1 ? 2 : 1);
            Input.Move(Input.Mouse, Stage.Screen.ToPixels(new Vector2(0, way)));
            if (index == frames.Length - 1)
                Input.Release(Input.Mouse, Stage.Screen.ToPixels(new Vector2(0, way)));
            Stage.Step(frame / 1000.0);
        }
        Stage.Run(1);
        Assert.Equal(140, content.Y - way, 15.0);
    }

    // Words are notches, and how many seconds they take; between two there may be a pause.
    [Theory]
    [InlineData("-1 0 -1 0 -1 0", 3)]
    [InlineData("-2 0.15 -1.3 0.2 -0.7 0.2 -0.35 0.2 -0.2 0.2", 1)]
    [InlineData("-5 0.15 -4 0.2 -2 0.2 -1 0.2 -0.5 0.2 -0.25 0.2", 1)]
    [InlineData("-5 0.15 -2 0.1 -1 0.1 -0.5 0.1 0 0.05 -5 0.15 -2 0.1 -1 0.1", 2)]
    [InlineData("-5 0.15 -2 0.1 -1 0.1 0 0.05 5 0.15 2 0.1 1 0.1", 0)]
    [InlineData("-5 0.15 -2 0.15 -1 0.15 -0.5 0.15 -3 0.15 -1.2 0.15 -0.6 0.15 -0.3 0.15 -3 0.15", 3)]
    [InlineData("-8 2", 3)]
    public void A_swipe_is_one_step_with_its_run_on_and_a_notch_is_another(string hand, int expected)
    {
        var place = 0;
        var made = hand.Split(' ').Select(word => float.Parse(word, CultureInfo.InvariantCulture)).Chunk(2);
        Box(1080).Add<WheelSteps>().OnStep.Add(step => place += step);
        Input.Move(Input.Mouse, Stage.Screen.ToPixels(Vector2.Zero));
        foreach (var move in made)
        {
            var frames = Math.Max(1, (int)MathF.Round(move[1] * 60));
            for (var frame = 0; frame < frames; frame++)
            {
                Input.Scroll(new Vector2(0, move[0] / frames));
                Stage.Step(1 / 60.0);
            }
            Stage.Run(move[1] == 0 ? 0.13 : 0);
        }
        Assert.Equal(expected, place);
    }

    [Fact]
    public void Swipes_of_any_strength_are_one_step_each_however_late_their_reports_come()
    {
        var place = 0;
        var chance = new Random(1);
        var owed = 0f;
        var isLate = false;
        Box(1080).Add<WheelSteps>().OnStep.Add(step => place += step);
        Input.Move(Input.Mouse, Stage.Screen.ToPixels(Vector2.Zero));
        for (var swipe = 1; swipe <= 50; swipe++)
        {
            var strength = 0.25f + 0.25f * chance.NextSingle();
            var frames = chance.Next(30, 75);
            for (var frame = 0; frame < frames; frame++)
            {
                owed += strength * MathF.Exp(-Math.Max(0, frame - 6) / 20f);
                isLate = !isLate && chance.Next(2) == 0;
                if (!isLate)
                {
                    Input.Scroll(new Vector2(0, -owed));
                    owed = 0;
                }
                Stage.Step(1 / 60.0);
            }
            Assert.Equal(swipe, place);
        }
    }

    [Theory]
    [InlineData(0, true, 1)]
    [InlineData(100, true, 0)]
    [InlineData(100, false, 0)]
    public void A_dragged_item_scrolls_without_clicking_and_stays_as_usable_as_it_was(float pull, bool interactable, int clicks)
    {
        var page = Box(1080).Add<Tool_ScrollView>(page => page.contentRect = Box(3000));
        var item = Box(600).Add<Button>(button => button.Interactable = interactable);
        item.Node.Add<DragMsgSender>().setTarget(page);
        item.OnClick.Add(() => clicks--);
        Pull(pull);
        LetGo(0.1);
        Assert.Equal(0, clicks);
        Assert.Equal(interactable, item.Interactable);
        Assert.Equal(pull > 0, page.contentRect.Y > 0);
    }

    [Theory]
    [InlineData(150, "0:first")]
    [InlineData(250, "1:second")]
    [InlineData(-250, "0:first")]
    public void A_pager_settles_on_a_snap(float pull, string expected)
    {
        var pager = Box(1000).Add<DragAndSnap>();
        pager.snaps = [new() { callbackargs = "first" }, new() { pos = 400, callbackargs = "second" }];
        var heard = "";
        pager.SetOnSnap((index, text) => heard += $"{index}:{text}");
        Pull(pull);
        LetGo(1);
        Assert.Equal(expected, heard);
        Assert.Equal(expected[0] == '1' ? 400 : 0, pager.Node.Y);
    }

    [Theory]
    [InlineData(2, "--- *-- **- **- done")]
    [InlineData(4, "--- *-- **- *** done")]
    [InlineData(5, "--- --- --- ---")]
    public void Stars_light_up_in_turn(int count, string expected)
    {
        var row = Stage.Root.AddChild("row");
        var lit = new Sprite(new Texture(1, 1));
        var stars = Enumerable.Range(0, 3).Select(_ => row.AddChild("star").Add<Image>()).ToList();
        stars.ForEach(image => image.Node.Add<StarItem>(star =>
        {
            star.image = image;
            star.yellowStar = lit;
        }));
        var seen = new List<string>();
        row.Add<StarController>().SetViewWithAnim(0.5f, 1, count, () => seen.Add("done"));

        foreach (var seconds in new[] { 0.45, 0.1, 0.15, 1.2 })
        {
            Stage.Run(seconds);
            seen.Add(string.Concat(stars.Select(star => star.Sprite == lit ? '*' : '-')));
        }
        Stage.Run(0.15);
        Assert.Equal(expected, string.Join(' ', seen));
    }

    [Fact]
    public void A_shake_swings_six_units_and_ends_where_it_began()
    {
        var shake = Box(100).Add<Shake>();
        var places = new List<float>();
        for (var step = 0; step < 25; step++)
        {
            if (step < 10)
                shake.BeginShake();
            Stage.Step(Clock.FixedStep);
            places.Add(shake.Node.X);
        }
        Assert.Equal((-6, 6), (places.Min(), places.Max()));
        Assert.Equal(0, places[^1]);
        Assert.False(shake.isShaking);
    }

    [Fact]
    public void What_bobs_changes_at_most_thirty_times_a_second_by_whichever_frames()
    {
        var idle = Box(100).Add<Idle>(idle => idle.motion = Idle.Motion.Bob);
        var heights = new List<float>();
        for (var frame = 0; frame < 288; frame++)
        {
            Stage.Step(1 / 120.0);
            heights.Add(idle.Shift.Y);
        }
        Assert.Equal((-6, 6), (heights.Min(), heights.Max()));
        Assert.InRange(heights.Zip(heights.Skip(1)).Count(pair => pair.First != pair.Second), 60, 73);
    }

    [Fact]
    public void An_arrival_waits_unseen_then_ends_at_its_place_each_time_it_is_shown()
    {
        var card = Box(100).Add<Arrival>(arrival =>
        {
            arrival.from = new Vector2(0, -80);
            arrival.delay = 0.1f;
        });
        for (var showing = 0; showing < 2; showing++)
        {
            card.Node.Active = false;
            card.Node.Active = true;
            Stage.Step(0.09);
            Assert.Equal(-80, card.Shift.Y);
            Assert.Equal(0, card.Opacity);
            Stage.Run(0.25);
            Assert.InRange(card.Shift.Y, 0.1f, 10);
            Stage.Run(0.2);
            Assert.Equal(Vector2.Zero, card.Shift);
            Assert.Equal(1, card.Opacity);
        }
    }

    [Fact]
    public void Eyes_rest_on_their_first_sprite()
    {
        var eye = Box(100).Add<BlinkEye>();
        eye.eyeSptrites = [new Sprite("open", new Texture(1, 1)), new Sprite("half", new Texture(1, 1)), null];
        eye.StartEye();
        Stage.Run(5 / 60.0);
        var shown = Enumerable.Range(0, 78).Select(_ =>
        {
            Stage.Step(1 / 60.0);
            return eye.Node.Require<Image>().Sprite?.Name ?? "none";
        });
        Assert.Equal(
            ["open 66", "half 6", "none 6"], shown.CountBy(name => name).Select(run => $"{run.Key} {run.Value}").ToList());
    }

    [Fact]
    public void The_copy_button_fills_the_clipboard_and_says_so()
    {
        var button = Box(200).Add<Button>();
        var label = Stage.Root.AddChild("label").Add<Text>();
        button.Node.Add<CopyTxtBtn>().init("tavo_teacher", label, "已复制");
        button.Click();
        Assert.Equal("tavo_teacher", IClipboard.Current.Text);
        Assert.Equal("已复制", label.Value);
    }

    Node Box(float height)
    {
        var node = Stage.Root.AddChild("box");
        node.Size = new Vector2(400, height);
        return node.Add<Image>().Node;
    }

    /// <summary>Presses in the middle and moves upward in ten even steps, in a window of half the canvas's size.</summary>
    void Pull(float units)
    {
        Stage.Screen.Resize(960, 540);
        Input.Press(Input.Mouse, Stage.Screen.ToPixels(Vector2.Zero));
        for (var step = 0; step <= 10; step++)
        {
            Input.Move(Input.Mouse, Stage.Screen.ToPixels(new Vector2(0, units * step / 10)));
            Stage.Step(1 / 60.0);
        }
    }

    void LetGo(double andWait)
    {
        Input.Release(Input.Mouse, Input.PointerPosition);
        Stage.Run(andWait);
        Assert.Empty(Failures);
    }
}
