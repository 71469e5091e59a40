using System.Numerics;

namespace Vesk.Drive;

// A target is an object's name, the end of its path ("Main/Buttons/Ok"), or a text in double quotes that a label contains.
public sealed partial class Driver
{
    /// <summary>Seconds of the app's time that a step waits for what it needs.</summary>
    public const double Patience = 20;

    internal Sight Sight => new(Stage);

    /// <summary>The target that a text stands for.</summary>
    public static string Quoted(string text) => $"\"{text}\"";

    /// <summary>Waits until the target can be seen; a panel must also be on top.</summary>
    public Node Wait(string target, double seconds = Patience)
    {
        WaitUntil(() => Shows(target) && Sight.IsOnTopIfPanel(target), target, seconds);
        return Sight.Find(target).First();
    }

    public void Gone(string target, double seconds = Patience) =>
        WaitUntil(() => !IsRunning || !Shows(target), $"{target} to go", seconds);

    /// <summary>The text must be on the screen now.</summary>
    public void See(string text)
    {
        if (!Shows(Quoted(text)))
            throw Failure($"{Quoted(text)} is not on the screen.");
    }

    public bool Shows(string target) => Sight.Find(target).Any();

    /// <summary>What the first label in the target says.</summary>
    public string TextOf(string target) =>
        Wait(target).GetBelow<Text>() is { } label ? Sight.Reading(label) : throw Failure($"{target} has no text.");

    /// <summary>Saves a picture of the screen, or only of a part and that many pixels around it.</summary>
    public void Shot(string file, Node? part = null, float around = 0)
    {
        var screen = new Rect(default, Stage.Screen.Size);
        var area = part is null ? screen : Stage.Screen.ToPixels(part.WorldRect).Grow(around).Intersect(screen);
        using var picture = Stage.Shared<Renderer>().Capture(Rect.Between(Vector2.Round(area.Min), Vector2.Round(area.Max)));
        AtomicFile.Write(file, picture.ToPng());
    }

    /// <summary>The objects below the path, or all, with their rectangles in the picture and their texts.</summary>
    public string Tree(string? path = null) => Sight.Outline(path is null
        ? Stage.Root
        : Sight.Find(path).FirstOrDefault() ?? Stage.Root.Search(path) ?? throw Failure($"Nothing is named {path}."));
}
