/*
 * Checks the driver that steers the app in the journeys: how its taps find their target, how it
 * fails, and how it keeps the date and feeds the microphone. The constructor starts a bare app and
 * builds a masked list with one button, whose clicks are counted in a field that the tap tests
 * read. Steps go through Do as script lines, and a failing step surfaces as a DriveException whose
 * message the tests examine.
 */
using System.Numerics;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>Journeys prove something only as long as the driver fails where a person would.</summary>
public sealed class DriverTests : Journey
{
    readonly Node list;
    int clicks;

    public DriverTests()
    {
        Do("start --bare");
        list = App.Stage.Root.AddChild("List");
        list.Size = new Vector2(400);
        list.Add<Mask>();
        list.Add<Image>();
        var button = list.AddChild("Big button");
        button.Add<Image>();
        button.Add<Button>().OnClick.Add(() => clicks++);
        button.AddChild("Label").Add<Text>().Value = "<b>好</b>的";
    }

    [Fact]
    public void The_content_has_no_mistakes() => Assert.Empty(ContentErrors);

    [Fact]
    public void Taps_reach_a_button_by_name_path_text_and_point()
    {
        // Five taps make four clicks, because the last point lies 100 above the one before it and
        // misses the button.
        Do("""
            tap 'Big button'
            tap 'List/Big button/Label'  # through the button below it
            tap "好的"
            tap 960,540
            tap 960,440
            """);

        Assert.Equal(4, clicks);
    }

    [Theory]
    [InlineData("covered", "the pointer meets Cover")]
    [InlineData("masked", "hidden, masked or off the screen")]
    [InlineData("faded", "hidden, masked or off the screen")]
    public void What_a_person_cannot_reach_is_not_tapped(string state, string reason)
    {
        // For "masked", a shift of 300 exceeds half of the list's width of 400, so the button's
        // middle passes the mask's edge.
        if (state == "covered")
            App.Stage.Root.AddChild("Cover").Add<Image>();
        else if (state == "masked")
            list[0].X = 300;
        else
            list.Add<CanvasGroup>().Alpha = 0;

        var failure = Assert.Throws<DriveException>(() => Do("run 1", "tap 'Big button' 1"));

        Assert.StartsWith("script:2: tap 'Big button' 1", failure.Message);
        Assert.Contains(reason, failure.Message);
        Assert.True(File.Exists(App.FailurePicture));
        Assert.Equal(0, clicks);
    }

    [Fact]
    public void An_exception_or_logged_error_fails_the_step_unless_it_is_expected()
    {
        list.Require<Button>("Big button").OnClick.Add(() => throw new InvalidOperationException("broken button"));

        Assert.Contains("broken button", Assert.Throws<DriveException>(() => Do("tap \"好\"")).Message);
        Assert.Contains("bad reply", Assert.Throws<DriveException>(() => App.Act(() => AppLog.Error("bad reply"))).Message);
        // Do would throw if the error still counted, so this line needs no assertion.
        Do("expect \"broken button\"", "tap \"好\"");
    }

    [Fact]
    public void App_and_server_share_a_date_that_outlasts_a_restart()
    {
        var before = App.Stage.Clock.Now;

        Do("date +1", "run 60", "stop", "start --bare");

        // One day and 60 seconds make 86460. App.Stage is read anew because "start" has replaced
        // the stage that gave the first time.
        Assert.Equal(24 * 3600 + 60, (App.Stage.Clock.Now - before).TotalSeconds, tolerance: 0.1);
        Assert.Equal(App.Stage.Clock.Now, App.Server.Now);
    }

    [Fact]
    public void A_recording_is_heard_through_the_microphone()
    {
        var file = Path.Combine(UConfig.DataFolder, "a.wav");
        // One second of 220 Hz at 48000 samples a second. That is an octave below the A of 440 Hz,
        // which is MIDI 69, hence the 57 expected below.
        float[] tone = [.. Enumerable.Range(0, 48000).Select(i => 0.3f * MathF.Sin(i * MathF.Tau * 220 / 48000))];
        SoundFile.Write(file, new Sound(tone, 1, 48000));
        var engine = App.Stage.Get<MusicEngine>();
        var heard = new List<double>();
        engine.TunerRead += reading => heard.Add(reading.Midi);
        engine.TunerOn = true;
        App.Stage.InputPhase += engine.Dispatch;

        Do($"hear '{file}'");

        // The last reading counts, so earlier ones may be off, while no reading at all fails the
        // test here.
        Assert.Equal(57, heard[^1], tolerance: 0.1);
    }
}
