using System.Numerics;

namespace Vesk.Drive;

// Points are pixels of a picture of the screen, from its upper left corner.
public sealed partial class Driver
{
    const double PressSeconds = 0.05;
    const double LongestSettling = 1;

    /// <summary>What taps and drags are made with: <see cref="Input.Mouse"/>, or 1 for the first finger.</summary>
    public int Hand { get; set; } = Input.Mouse;

    Input Input => Stage.Shared<Input>();

    /// <summary>Taps through the pointer, once the target is in reach: not covered, masked or off the screen.</summary>
    public void Tap(string target, double seconds = Patience)
    {
        Vector2? aim = null;
        while (aim is null)
        {
            if (!RunUntil(() => Sight.Aim(target) is not null, seconds))
                throw Failure($"{target} can't be tapped: {Sight.WhyOutOfReach(target)}.");
            // Like a person, it lets a thing arrive first, but doesn't wait for one that never rests.
            // A request may cover it meanwhile.
            RunUntil(() => aim == (aim = Sight.Aim(target)) && !IsHasty(aim), LongestSettling);
        }
        Tap(aim.Value);
    }

    int FramesIn(double seconds) => Math.Max(1, (int)Math.Round(seconds * Stage.TargetFrameRate));

    // All go down in turn, move together, and leave in the order in which they came.
    void Move(double seconds, params (int Id, Vector2 From, Vector2 To)[] touches)
    {
        var frames = FramesIn(seconds);
        foreach (var (id, from, _) in touches)
            Act(() => Input.Press(id, Sight.Flip(from)));
        for (var frame = 1; frame <= frames && IsRunning; frame++)
        {
            Act(() =>
            {
                foreach (var (id, from, to) in touches)
                    Input.Move(id, Sight.Flip(Vector2.Lerp(from, to, (float)frame / frames)));
            });
        }
        foreach (var (id, _, to) in touches)
        {
            if (IsRunning)
                Act(() => Input.Release(id, Sight.Flip(to)));
        }
    }

    bool IsHasty(Vector2? point) =>
        point is { } aim && Stage.Shared<PointerDispatcher>().IsHasty(Sight.Flip(aim));

    public void Tap(Vector2 point) => Drag(point, point, PressSeconds);

    public void Drag(Vector2 from, Vector2 to, double seconds) => Move(seconds, (Hand, from, to));

    /// <summary>Two fingers, side by side about a point, part or close from one distance to another.</summary>
    public void Pinch(Vector2 point, float from, float to, double seconds)
    {
        var side = Vector2.UnitX / 2;
        Move(seconds, (1, point - side * from, point - side * to), (2, point + side * from, point + side * to));
    }

    /// <summary>Turns the mouse wheel over a point; positive notches are away from the person.</summary>
    /// <param name="seconds">Spreads them over that time in small steps, as a touchpad does.</param>
    public void Wheel(Vector2 point, float notches, double seconds = 0)
    {
        var frames = FramesIn(seconds);
        for (var frame = 1; frame <= frames && IsRunning; frame++)
        {
            Act(() =>
            {
                Input.Move(Input.Mouse, Sight.Flip(point));
                Input.Scroll(new Vector2(0, notches / frames));
            });
        }
    }

    /// <summary>Types into the field that was tapped.</summary>
    public void Type(string text)
    {
        if (Stage.Shared<PointerDispatcher>().Selected?.Get<InputField>() is not { IsFocused: true })
            throw Failure("No input field is being edited.");
        Act(() => Input.Type(text));
    }

    public void Press(Key key, KeyModifiers modifiers = KeyModifiers.None)
    {
        Act(() => Input.PressKey(key, modifiers));
        if (IsRunning)
            Act(() => Input.ReleaseKey(key));
    }

    public void Resize(int width, int height) => Act(() => Stage.Screen.Resize(width, height));

    /// <summary>For developers: pushes a panel, whether or not a way leads there.</summary>
    public void Open(VeskPanel panel)
    {
        WaitUntil(() => Stage.Live<CanvasManager>() is not null, "the application root");
        Frame();
        Act(() => CanvasManager.instance.PushPanel(panel));
        Wait(panel.ToString());
    }

    /// <summary>For developers: lays a template over everything, such as "base/prefabs/ui/widget/avatarwidget".</summary>
    public void Show(string template) => Act(() =>
    {
        var found = ResLoader.LoadSync(template) as Template
            ?? throw new FileNotFoundException($"There is no template {template}.");
        found.Instantiate(Stage.Root.SearchTag("Canvas") ?? Stage.Root);
    });
}
