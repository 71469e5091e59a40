/*
 * Taps its way through gallery scenes with a simulated mouse and checks what answers. xunit builds
 * a new instance for each case, so each gets its own temporary folder and stage, which Dispose
 * tears down. What the stage reports through Failed or Warned gathers in complaints and fails the
 * case at the end. Tap lets 0.2 seconds of stage time pass after the release, before its caller
 * asserts.
 */
namespace Vesk.Gallery.Tests;

public sealed class SceneTests : IDisposable
{
    internal static readonly Exhibits Exhibits = new();
    /// <summary>
    /// Packing runs once, when the first instance asks for the value; later cases read the same
    /// list.
    /// </summary>
    internal static readonly Lazy<IReadOnlyList<string>> Mistakes = new(Exhibits.Pack);

    readonly DirectoryInfo data = Directory.CreateTempSubdirectory("vesk-");
    readonly List<string> complaints = [];
    readonly Stage stage;

    public SceneTests()
    {
        Assert.DoesNotContain(Mistakes.Value, mistake => mistake.Contains("Gallery") || mistake.Contains("parts/"));
        stage = Exhibits.OpenStage(data.FullName);
        stage.Failed += (path, failure) => complaints.Add($"{path}: {failure}");
        stage.Warned += complaints.Add;
        stage.Screen.Resize(960, 540);
    }

    public static TheoryData<string> Scenes => [.. Exhibits.Scenes];

    public void Dispose()
    {
        stage.Dispose();
        data.Delete(recursive: true);
        // Comes last, so that a complaint fails the case only once the stage and the folder are
        // gone.
        Assert.Empty(complaints);
    }

    [Theory]
    [MemberData(nameof(Scenes))]
    public void A_scene_survives_a_tap_on_each_of_its_controls_and_every_button_in_view_answers(string name)
    {
        var scene = Exhibits.Show(name, stage.Root);
        stage.Run(1);
        foreach (var control in scene.GetAllBelow<Control>())
        {
            // Looked up before the tap, which may change the scene. A button that is disabled or
            // covered by another control must answer 0 times.
            var top = stage.Shared<Renderer>().HitTest(control.Node.WorldRect.Center)?.Node.GetAbove<Control>();
            var answers = 0;
            var expected = control is Button { IsInteractable: true } && top == control ? 1 : 0;
            (control as Button)?.OnClick.Add(() => answers++);
            Tap(control.Node);
            Assert.True(answers == expected, $"{control.Node.Name} answered {answers} times, not {expected}");
        }
        stage.Shared<Renderer>().Capture();
    }

    [Fact]
    public void The_shelf_opens_the_chosen_scene_whose_knobs_work()
    {
        var shelf = Exhibits.Find("base/shelf")!.Instantiate(stage.Root).Require<Shelf>();
        stage.Run(0.1);
        Tap(shelf.Choices["Keys"]);
        Tap(shelf.Showcase["yellow"]);
        Assert.Equal("yellow: clicked", shelf.Showcase.Require<Text>("Log").Value);

        // The knob logs that the button is off; if the next tap on yellow still counted, its click
        // would replace that line.
        Tap(shelf.Showcase["Button.Interactable"]);
        Tap(shelf.Showcase["yellow"]);
        Assert.Equal("Button.Interactable: off", shelf.Showcase.Require<Text>("Log").Value);
    }

    [Fact]
    public void A_tap_on_the_shade_runs_the_popups_close_button_and_one_on_the_board_does_not()
    {
        var scene = Exhibits.Show("Popup", stage.Root);
        var closed = 0;
        scene.Require<Button>("CloseButton").OnClick.Add(() => closed++);
        stage.Run(0.5);
        Tap(scene["Hint"]);
        Assert.Equal(0, closed);
        Tap(scene["Heading"]);
        Assert.Equal(1, closed);
    }

    void Tap(Node node)
    {
        var input = stage.Shared<Input>();
        var place = stage.Screen.ToPixels(node.WorldRect.Center);
        input.Press(Input.Mouse, place);
        input.Release(Input.Mouse, place);
        stage.Run(0.2);
    }
}
