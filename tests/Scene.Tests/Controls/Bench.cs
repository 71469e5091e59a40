using System.Numerics;

namespace Vesk.Scene.Tests.Controls;

/// <summary>A stage with a person's hands: positions are world units, and any caught exception fails the test.</summary>
public abstract class Bench : IDisposable
{
    readonly List<Exception> failures = [];

    protected Bench()
    {
        Stage.Failed += (_, failure) => failures.Add(failure);
        Input = Stage.Shared<Input>();
    }

    protected Stage Stage { get; } = new();

    protected Input Input { get; }

    protected List<string> Heard { get; } = [];

    protected string Story => string.Join(" ", Heard);

    public void Dispose()
    {
        Stage.Dispose();
        GC.SuppressFinalize(this);
        Assert.Empty(failures);
    }

    /// <summary>An object that catches the pointer.</summary>
    protected Node Box(string name, float width = 200, float height = 200, Node? parent = null)
    {
        var node = (parent ?? Stage.Root).AddChild(name);
        node.Size = new Vector2(width, height);
        node.Add<Image>();
        return node;
    }

    protected void Frame() => Stage.Step(1 / 60.0);

    protected void Press(float x = 0, float y = 0, int id = Input.Mouse) => Feed(Input.Press, id, x, y);

    protected void Move(float x, float y, int id = Input.Mouse) => Feed(Input.Move, id, x, y);

    protected void Release(float x = 0, float y = 0, int id = Input.Mouse) => Feed(Input.Release, id, x, y);

    protected void Tap(float x = 0, float y = 0)
    {
        Press(x, y);
        Release(x, y);
    }

    /// <summary>Presses in the middle and moves in ten even steps, without letting go.</summary>
    protected void Pull(float x, float y)
    {
        Press();
        for (var step = 1; step <= 10; step++)
            Move(x * step / 10, y * step / 10);
    }

    void Feed(Action<int, Vector2> report, int id, float x, float y)
    {
        report(id, Stage.Screen.ToPixels(new Vector2(x, y)));
        Frame();
    }
}
